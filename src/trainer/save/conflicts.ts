import { trainerPorts } from '../host/ports.ts';
import {
  type FlowUpdateRecord,
  PRECONDITION_FAILURE_ERROR_CODE,
  readJourney,
} from '../host/service-requests.ts';
import { entityExistsOnBranch, type VersionedEntity } from '../store/entity-versions.ts';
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
  const { journey, journeyEntityVersion, versionsByBranch } = getTrainingSessionState(state);
  const { flows, tests } = await trainerPorts().service.api();
  /** Steps that came along from another branch hold nothing of what somebody has saved on this one. */
  const refuseUnseen = async (read: () => Promise<object>) => {
    if (!versionsByBranch) return;
    if (entityExistsOnBranch((await read()) as VersionedEntity, { name: branchName })) throw conflict();
  };
  const checks = updates.map(async ({ flow: { id }, e_tag }) => {
    if (!id) return;
    if (e_tag) refuseOther(e_tag, (await flows.getFlow(id, branchName)).version);
    else await refuseUnseen(() => flows.getFlow(id));
  });
  const checkTest = async (id: string) => {
    if (journeyEntityVersion) {
      refuseOther(journeyEntityVersion, (await readJourney(id, branchName)).entityVersion);
    } else await refuseUnseen(() => tests.getTest(id));
  };
  await Promise.all([...checks, journey?.id && checkTest(journey.id)]);
}

const conflict = () => new SaveConflict('The service has another version than the one that was changed');

function refuseOther(known: unknown, version: unknown): void {
  if (version && bare(version) !== bare(known)) throw conflict();
}

/** Versions stand in quotes or without them. */
const bare = (version: unknown): string => String(version).replaceAll('"', '');
