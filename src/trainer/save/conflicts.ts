import { trainerPorts } from '../host/ports.ts';
import {
  type FlowUpdateRecord,
  PRECONDITION_FAILURE_ERROR_CODE,
  readJourney,
} from '../host/service-requests.ts';
import { entityExistsOnBranch, type VersionedEntity } from '../store/entity-versions.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import type { SaveObstacle } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';
import type { TestFlow } from './flows-of-test.ts';

export class SaveConflict extends Error {
  readonly statusCode = PRECONDITION_FAILURE_ERROR_CODE;

  constructor(private readonly found: VersionedEntity) {
    super('The service has another version than the one that was changed');
  }

  /** Who has saved the other version, and when, as far as the service tells. */
  async facts(): Promise<Pick<SaveObstacle, 'person' | 'time'>> {
    const { last_updated_by_id: id, last_updated_time: time } = this.found;
    const { users } = await trainerPorts().service.api();
    const person = id ? await users.getUser(String(id)).catch(() => undefined) : undefined;
    const name = person?.name ?? person?.email;
    return { ...(name && { person: name }), ...(Number(time) > 0 && { time: Number(time) }) };
  }
}

/** Asked before anything is written: a test of which only some flows are the user's would be nobody's. */
export async function refuseConflict(
  state: RootState,
  updates: readonly FlowUpdateRecord[],
  branchName: string,
): Promise<void> {
  const { journey, journeyEntityVersion, versionsByBranch } = getTrainingSessionState(state);
  const { flows, tests } = await trainerPorts().service.api();
  /** Steps that came along from another branch hold nothing of what somebody has saved on this one. */
  const refuseUnseen = async (read: () => Promise<object>) => {
    if (!versionsByBranch) return;
    const found = (await read()) as VersionedEntity;
    if (entityExistsOnBranch(found, { name: branchName })) throw new SaveConflict(found);
  };
  const checks = updates.map(async ({ flow: { id }, e_tag }) => {
    if (!id) return;
    if (e_tag) {
      const found = await flows.getFlow(id, branchName);
      refuseOther(e_tag, found.version, found);
    } else await refuseUnseen(() => flows.getFlow(id));
  });
  const checkTest = async (id: string) => {
    if (journeyEntityVersion) {
      const found = await readJourney(id, branchName);
      refuseOther(journeyEntityVersion, found.entityVersion, found.journey);
    } else await refuseUnseen(() => tests.getTest(id));
  };
  await Promise.all([...checks, journey?.id && checkTest(journey.id)]);
}

/**
 * Whether others have only changed what the user has left alone. Otherwise steps may have gone from one flow to another, and
 * would be in the test twice, or not at all.
 */
export async function areChangesApart(
  { state, branchName, flows }: { state: RootState; branchName: string; flows: readonly TestFlow[] },
  changed: readonly FlowUpdateRecord[],
): Promise<boolean> {
  const { journey, knownTest } = getTrainingSessionState(state);
  if (!journey.id || !knownTest) return false;
  const { tests } = await trainerPorts().service.api();
  const [now, { flows: found }] = await Promise.all([
    readJourney(journey.id, branchName),
    tests.getFlowsInTest(journey.id, branchName),
  ]);
  const versions = new Map(found?.map(({ invariant_id, version }) => [invariant_id, version]));
  const isOnlyOurs = ({ trackingId, stored }: TestFlow) =>
    !stored?.invariant_id ||
    !changed.some(({ tracking_id }) => tracking_id === trackingId) ||
    versions.get(stored.invariant_id) === stored.version;
  return String(now.journey.flows) === String(knownTest.flows) && flows.every(isOnlyOurs);
}

function refuseOther(known: unknown, version: unknown, found: VersionedEntity): void {
  if (version && bare(version) !== bare(known)) throw new SaveConflict(found);
}

/** Versions stand in quotes or without them. */
const bare = (version: unknown): string => String(version).replaceAll('"', '');
