import { isHeldBy, replacedBy } from '../../api/models/own-write.ts';
import { type Flow, isOwnFlow } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import {
  type FlowUpdateRecord,
  NOT_FOUND_ERROR_CODE,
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

class DeletedFlow extends Error {
  readonly statusCode = NOT_FOUND_ERROR_CODE;
}

/**
 * Asked before anything is written: a test of which only some flows are the user's would be nobody's. Gives the updates
 * with the versions that they are made to.
 */
export async function refuseConflict(
  { state, flows, branchName }: { state: RootState; flows: readonly TestFlow[]; branchName: string },
  updates: readonly FlowUpdateRecord[],
  found: readonly (Flow | undefined)[],
): Promise<FlowUpdateRecord[]> {
  const { journey, journeyEntityVersion, versionsByBranch } = getTrainingSessionState(state);
  /** Steps that came along from another branch hold nothing of what somebody has saved on this one. */
  const isUnseen = (found: object) =>
    versionsByBranch !== undefined && entityExistsOnBranch(found as VersionedEntity, { name: branchName });
  const checked = updates.map((update, at) => {
    const { flow, e_tag, tracking_id } = update;
    const theirs = found[at];
    if (flow.id && !theirs) throw new DeletedFlow();
    if (!theirs || !(e_tag ? isOther(e_tag, theirs.version) : isUnseen(theirs))) return update;
    // A save that was taken back leaves another version that says the same.
    const { stored } = flows.find(({ trackingId }) => trackingId === tracking_id) ?? {};
    if (!stored || !isHeldBy(theirs, replacedBy(stored, flow))) throw new SaveConflict(theirs as never);
    return { ...update, e_tag: String(theirs.version) };
  });
  const checkTest = async (id: string) => {
    if (journeyEntityVersion) {
      const { journey: found, entityVersion } = await readJourney(id, branchName);
      if (isOther(journeyEntityVersion, entityVersion)) throw new SaveConflict(found as VersionedEntity);
    } else if (versionsByBranch) {
      const { tests } = await trainerPorts().service.api();
      const found = await tests.getTest(id);
      if (isUnseen(found)) throw new SaveConflict(found as VersionedEntity);
    }
  };
  /** Steps that the user has deleted may have become others since. */
  const checkDeleted = async (id: string) => {
    const isLeft = ({ invariant_id: own }: Flow) => flows.some(({ stored }) => stored?.invariant_id === own);
    const deleted = (journey.journeyFlows ?? []).filter(flow => isOwnFlow(flow) && !isLeft(flow));
    if (!deleted.length) return;
    const { tests } = await trainerPorts().service.api();
    const { flows: found } = await tests.getFlowsInTest(id, branchName);
    const isChanged = ({ invariant_id, version }: VersionedEntity) =>
      deleted.some(flow => flow.invariant_id === invariant_id && isOther(flow.version, version));
    const changed = (found as VersionedEntity[] | undefined)?.find(isChanged);
    if (changed) throw new SaveConflict(changed);
  };
  if (journey?.id) {
    await checkTest(journey.id);
    if (journeyEntityVersion) await checkDeleted(journey.id);
  }
  return checked;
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

const isOther = (known: unknown, version: unknown): boolean =>
  Boolean(version) && bare(version) !== bare(known);

/** Versions stand in quotes or without them. */
const bare = (version: unknown): string => String(version).replaceAll('"', '');
