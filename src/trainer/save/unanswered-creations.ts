import type { Test } from '../../api/models/index.ts';
import { type Flow, factsOfFlow } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { type Place, queryAllFlows, queryAllTests } from '../host/service-data.ts';
import { type FlowUpdateRecord, isRefusal } from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { getFlowSteps, getTrainingSessionState } from '../store/selectors.ts';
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

/** The creation of a shared flow becomes an update where the service has made the flow already. */
export async function findFlowsMadeBefore(
  state: RootState,
  updates: FlowUpdateRecord[],
  place: Place,
): Promise<FlowUpdateRecord[]> {
  const unanswered = unansweredOf(state);
  const isUnanswered = ({ update_type, tracking_id }: FlowUpdateRecord) =>
    update_type === 'create' && Object.hasOwn(unanswered, tracking_id);
  if (!updates.some(isUnanswered)) return updates;
  const api = await trainerPorts().service.api();
  const shared = (await queryAllFlows(place, { reusable: true })(api)) as Flow[];
  const known = new Set(Object.values(getFlowSteps(state).importedFlowInfo).map(({ flow }) => flow.id));
  return updates.map(update => {
    const sent: Flow | undefined = isUnanswered(update) ? unanswered[update.tracking_id] : undefined;
    const at = shared.findLastIndex(
      flow =>
        sent && !known.has(flow.id) && flow.script === sent.script && factsOfFlow(flow) === factsOfFlow(sent),
    );
    // Each is one flow, also where several are alike.
    const [made] = at < 0 ? [] : shared.splice(at, 1);
    return made ? { ...update, update_type: 'update', flow: { ...update.flow, id: made.id! } } : update;
  });
}

export const TEST = 'test';

/** A test is known by a flow of its own, or by consisting of the same shared ones. */
export async function findTestMadeBefore(
  state: RootState,
  flows: readonly Flow[],
  place: Place,
): Promise<Test | undefined> {
  const sent = unansweredOf(state)[TEST] as Partial<Test> | undefined;
  if (!sent) return undefined;
  const own = flows.flatMap(({ id, reusable }) => (id && !reusable ? id : []));
  const isMade = ({ name, flows: used }: Test) =>
    own.length
      ? own.some(id => used?.includes(id))
      : name === sent.name && String(used) === String(sent.flows);
  const api = await trainerPorts().service.api();
  const tests = await queryAllTests(place)(api);
  return tests.find(isMade);
}
