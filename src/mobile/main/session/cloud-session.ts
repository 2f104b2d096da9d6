import type {
  MobileTrainingSession,
  MobileTrainingSessionTerminationReason,
} from '../../../api/models/index.ts';
import { messageOf, ToldError } from '../../../model/page/index.ts';
import { sleep } from '../../../shell/config/retries.ts';
import { getCurrentApiClient } from '../../../shell/http/service-client.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import {
  setMobileInitializationInfo,
  setMobileInitializationStatus,
  updateMobileCloudTrainingSession,
} from '../../shared/actions.ts';

/** A device of the service, and the app on it. */
interface CloudStartPayload {
  workspaceId: string;
  mobileAppFileId: string;
  mobileDeviceConfiguration: { id: string };
}

const pollPeriodMs = 1_000;
const mostRetries = 600;
const longestWaitMs = 600_000;

/** Ends that the service has not confirmed yet. */
const endings = new Set<Promise<void>>();

/** Whoever leaves the application waits for it: a device that nobody has let go runs on. */
export const devicesAreLetGo = (): Promise<unknown> => Promise.all(endings);

/** From the session's creation until its end has been asked for. */
let held: MobileTrainingSession | undefined;

export const isCloudSessionHeld = (): boolean => held !== undefined;

const allocating = 'trainer.mobile.initialize.allocating.device';

/** How far a device is, by its status. */
const stages: Record<string, [percentage: number, textKey: string]> = {
  queued: [10, allocating],
  provisioning: [20, allocating],
  scheduling: [40, allocating],
  initializing: [70, 'trainer.mobile.initialize.installing.app'],
  ready: [95, 'trainer.mobile.initialize.connecting.to.device'],
};

function reportCloudSessionProgress({ status }: MobileTrainingSession): void {
  const [percentage, textKey] = stages[status ?? ''] ?? [0, allocating];
  dispatch(setMobileInitializationStatus(status ?? undefined));
  dispatch(setMobileInitializationInfo(textKey, percentage));
}

/** Ends the waiting: no later answer would be another one. */
class SessionEnded extends ToldError {}

/** What the user is told to do, by why there is no device. */
const advice: Partial<Record<MobileTrainingSessionTerminationReason, string>> = {
  insufficient_quota: 'quota',
  no_gpus_available: 'none.free',
  scheduling_timeout: 'none.free',
  startup_timeout: 'slow',
  startup_failed: 'failed',
  session_expired: 'expired',
};

function endOf(
  message: string,
  { termination_reason: reason, status_cause: cause }: MobileTrainingSession,
): SessionEnded {
  const name = (reason && advice[reason]) ?? 'ended';
  // Only where it is not known by itself what went wrong.
  const because = cause && ['failed', 'ended'].includes(name);
  return new SessionEnded(message, `trainer:device.cloud.${name}${because ? '.because' : ''}`, {
    reason: cause,
  });
}

/**
 * Asks the service for a device and waits until it can be used. Also gives a session that was closed meanwhile: such a
 * record is "terminated", and there is nothing to connect to.
 */
export async function createCloudMobileTrainingSession(
  payload: CloudStartPayload,
): Promise<MobileTrainingSession> {
  // A start that failed half-way may have left one, which would run on.
  terminateHeldSession();
  const client = getCurrentApiClient();
  const created = await client.createMobileTrainingSession({
    mobile_app_file_id: payload.mobileAppFileId,
    mobile_device_configuration_id: payload.mobileDeviceConfiguration.id,
    workspace_id: payload.workspaceId,
  });
  if (created.status === 'terminated') {
    throw endOf(`Session terminated due to ${created.termination_reason}`, created);
  }
  held = created;
  const id = created.id ?? '';
  console.info(`Mobile cloud training session created: ${id}`);
  reportCloudSessionProgress(created);
  const session = await pollUntilReady(id, () => client.getMobileTrainingSession(id));
  // Closed, or taken over by another start, while this one waited.
  if (held !== created) return { ...session, status: 'terminated' };
  held = session;
  dispatch(updateMobileCloudTrainingSession(id, session.expiration_time ?? undefined, true));
  return session;
}

async function pollUntilReady(
  id: string,
  read: () => Promise<MobileTrainingSession>,
): Promise<MobileTrainingSession> {
  const started = performance.now();
  const failures = new Map<string, { count: number; error: unknown }>();
  for (let retries = 0; ; retries++) {
    try {
      const session = await read();
      reportCloudSessionProgress(session);
      if (isOver(session)) return session;
      throw new ToldError(`Timeout waiting for the session (${id}) to be ready`, 'trainer:device.cloud.slow');
    } catch (error) {
      if (error instanceof SessionEnded) throw error;
      const key = messageOf(error);
      failures.set(key, { count: (failures.get(key)?.count ?? 0) + 1, error });
    }
    if (retries < mostRetries) await sleep(pollPeriodMs);
    if (retries >= mostRetries || performance.now() - started > longestWaitMs) throw mostFrequent(failures);
  }
}

const mostFrequent = (failures: ReadonlyMap<string, { count: number; error: unknown }>): unknown =>
  [...failures.values()].reduce((most, each) => (each.count > most.count ? each : most)).error;

/** Whether the waiting is over; fails where it can only end badly. */
function isOver(session: MobileTrainingSession): boolean {
  const { id, status, termination_reason: reason, status_cause: cause } = session;
  if (status === 'ready') return true;
  if (status !== 'terminated') return false;
  switch (reason) {
    case 'session_closed':
      return true;
    case 'scheduling_timeout':
      throw endOf(`Session ${id} scheduling timed out`, session);
    case 'startup_timeout':
      throw endOf(`Session ${id} timed out waiting for startup`, session);
    case 'startup_failed':
      throw endOf(`Session ${id} failed to start: ${cause ?? 'Unknown error'}`, session);
    default:
      throw endOf(`Session ${id} terminated: ${cause ?? 'unknown'}`, session);
  }
}

/** Where the automation server of the session's device answers. */
export async function readDeviceAddress(sessionId: string): Promise<string> {
  const { mobileTrainingSessions } = getCurrentApiClient().api;
  const response = await mobileTrainingSessions.getMobileTrainingSessionBackend(sessionId);
  const { url } = (await response.json()) as { url?: string };
  if (!url) {
    throw new ToldError('The service does not say where the device answers.', 'trainer:device.cloud.lost');
  }
  return url;
}

/** Asks for the end of the session that is held, without waiting for it, and forgets the session in every case. */
export function terminateHeldSession(
  reason: MobileTrainingSessionTerminationReason = 'session_closed',
): void {
  const session = held;
  held = undefined;
  if (!session || session.status === 'terminated') {
    console.debug('No cloudTrainingSession, skipping call to terminate cloud session');
    return;
  }
  const started = performance.now();
  try {
    const ending = getCurrentApiClient()
      .terminateMobileTrainingSession(session.id ?? '', reason)
      .then(
        () => {
          const seconds = (performance.now() - started) / 1000;
          console.info(`Cloud training session termination has completed after ${seconds} seconds`);
        },
        error => console.error('Error termination mobile training session', error),
      )
      .finally(() => endings.delete(ending));
    endings.add(ending);
  } catch (error) {
    console.error('Unexpected error shutting down cloud training session', error);
  }
}
