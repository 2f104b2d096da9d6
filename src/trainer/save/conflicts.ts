import { trainerPorts } from '../host/ports.ts';
import {
  type FlowUpdateRecord,
  PRECONDITION_FAILURE_ERROR_CODE,
  readJourney,
} from '../host/service-requests.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';

class SaveConflict extends Error {
  readonly statusCode = PRECONDITION_FAILURE_ERROR_CODE;
}

/** Asked before anything is written: a test of which only some flows are the user's would be nobody's. */
export async function refuseConflict(
  state: RootState,
  updates: readonly FlowUpdateRecord[],
  branchName: string,
): Promise<void> {
  const { journey, journeyEntityVersion } = getTrainingSessionState(state);
  const { flows } = await trainerPorts().service.api();
  const checks = updates.flatMap(({ flow: { id }, e_tag }) =>
    id && e_tag ? refuseOther(e_tag, async () => (await flows.getFlow(id, branchName)).version) : [],
  );
  const { id } = journey ?? {};
  if (id && journeyEntityVersion) {
    checks.push(
      refuseOther(journeyEntityVersion, async () => (await readJourney(id, branchName)).entityVersion),
    );
  }
  await Promise.all(checks);
}

async function refuseOther(known: unknown, readVersion: () => Promise<unknown>): Promise<void> {
  const version = await readVersion();
  if (version && bare(version) !== bare(known)) {
    throw new SaveConflict('The service has another version than the one that was changed');
  }
}

/** Versions stand in quotes or without them. */
const bare = (version: unknown): string => String(version).replaceAll('"', '');
