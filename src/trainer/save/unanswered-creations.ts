import { allPages } from '../../api/client/index.ts';
import type { Test } from '../../api/models/index.ts';
import { type Flow, factsOfFlow } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { type FlowUpdateRecord, isRefusal } from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';

/**
 * The service may have made what it gave no answer for. Before the next save creates a test or a shared flow again,
 * it looks for what the one before has sent.
 */
export const rememberUnanswered =
  (error: unknown, sent: Record<string, object>): Thunk =>
  (dispatch, getState) => {
    if (isRefusal(error) || !Object.keys(sent).length) return;
    const unansweredCreations = { ...unansweredOf(getState()), ...sent };
    dispatch(updateTrainingSession({ unansweredCreations }));
  };

const unansweredOf = (state: RootState): Record<string, object> =>
  getTrainingSessionState(state).unansweredCreations ?? {};

/** The flow becomes an update where the service has made it already. */
export async function findFlowMadeBefore(
  state: RootState,
  update: FlowUpdateRecord,
  workspaceId: string,
  branchName: string,
): Promise<FlowUpdateRecord> {
  const sent = unansweredOf(state)[update.tracking_id] as Flow | undefined;
  if (!sent || update.update_type !== 'create') return update;
  const api = await trainerPorts().service.api();
  const shared = await allPages(
    cursor =>
      api.flows.queryFlows(
        workspaceId,
        undefined,
        true,
        undefined,
        undefined,
        branchName,
        undefined,
        undefined,
        cursor,
      ),
    page => page.flows,
  );
  const made = (shared as Flow[]).find(
    flow => flow.script === sent.script && factsOfFlow(flow) === factsOfFlow(sent),
  );
  return made ? { ...update, update_type: 'update', flow: { ...update.flow, id: made.id! } } : update;
}

export const TEST = 'test';

/** A test is known by a flow of its own, or by consisting of the same shared ones. */
export async function findTestMadeBefore(
  state: RootState,
  flows: readonly Flow[],
  workspaceId: string,
  branchName: string,
): Promise<Test | undefined> {
  const sent = unansweredOf(state)[TEST] as Partial<Test> | undefined;
  if (!sent) return undefined;
  const own = flows.flatMap(({ id, reusable }) => (id && !reusable ? id : []));
  const isMade = ({ name, flows: used }: Test) =>
    own.length
      ? own.some(id => used?.includes(id))
      : name === sent.name && String(used) === String(sent.flows);
  const api = await trainerPorts().service.api();
  const tests = await allPages(
    cursor =>
      api.tests.queryTests(
        workspaceId,
        undefined,
        undefined,
        undefined,
        branchName,
        undefined,
        undefined,
        cursor,
      ),
    page => page.journeys,
  );
  return tests.find(isMade);
}
