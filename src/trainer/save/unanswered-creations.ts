import type { Test } from '../../api/models/index.ts';
import { type Flow, factsOfFlow } from '../../model/steps/index.ts';
import { trainerPorts } from '../host/ports.ts';
import { type Place, queryAllFlows, queryAllTests } from '../host/service-data.ts';
import { type FlowUpdateRecord, isRefusal } from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { entityExistsOnBranch } from '../store/entity-versions.ts';
import { getFlowSteps, getTrainingSessionState } from '../store/selectors.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';

type Settle = (error: unknown, isAnswered?: (key: string) => boolean) => void;

/**
 * The service may have made what it gave no answer for. Before the next save creates a test or a flow again, it
 * looks for what the one before has sent. Asked for beforehand, since the application may end before the answer
 * comes; gives what is to be called when the request has failed.
 */
export const rememberCreations =
  (sent: Record<string, object>, isSessionOpen: () => boolean): Thunk<Settle> =>
  (dispatch, getState) => {
    const before = unansweredOf(getState());
    const remember = (creations: [string, object][]) => {
      if (!isSessionOpen()) return;
      const unansweredCreations = { ...before, ...Object.fromEntries(creations) };
      dispatch(updateTrainingSession({ unansweredCreations }));
    };
    const all = Object.entries(sent);
    if (all.length) remember(all);
    return (error, isAnswered = () => false) =>
      remember(isRefusal(error) ? [] : all.filter(([key]) => !isAnswered(key)));
  };

const unansweredOf = (state: RootState): Record<string, object> =>
  getTrainingSessionState(state).unansweredCreations ?? {};

const contentOf = ({ script, json_steps }: Flow): string => JSON.stringify([script, json_steps]);
const isAlike = (one: Flow, other: Flow): boolean =>
  contentOf(one) === contentOf(other) && factsOfFlow(one) === factsOfFlow(other);

/** The creation of a flow becomes an update where the service has made the flow already. */
export async function findFlowsMadeBefore(
  state: RootState,
  updates: FlowUpdateRecord[],
  place: Place,
): Promise<FlowUpdateRecord[]> {
  const unanswered = unansweredOf(state);
  const wanted = updates.filter(
    ({ update_type, tracking_id }) => update_type === 'create' && Object.hasOwn(unanswered, tracking_id),
  );
  if (!wanted.length) return updates;
  const kinds = new Set(wanted.map(({ flow }) => Boolean(flow.reusable)));
  const unclaimed = (await Promise.all([...kinds].map(kind => queryUnclaimed(state, place, kind)))).flat();
  return updates.map(update => {
    const sent = wanted.includes(update) ? (unanswered[update.tracking_id] as Flow) : undefined;
    const at = unclaimed.findLastIndex(
      flow => sent && Boolean(flow.reusable) === Boolean(sent.reusable) && isAlike(flow, sent),
    );
    // Each is one flow, also where several are alike.
    const [made] = at < 0 ? [] : unclaimed.splice(at, 1);
    return made ? { ...update, update_type: 'update', flow: { ...update.flow, id: made.id! } } : update;
  });
}

/** Shared flows that this test does not have, or flows of single tests that no test has. */
async function queryUnclaimed(state: RootState, place: Place, reusable: boolean): Promise<Flow[]> {
  const api = await trainerPorts().service.api();
  const flows = (await queryAllFlows(place, { reusable })(api)) as Flow[];
  const ofTests = reusable ? [] : (await queryAllTests(place)(api)).flatMap(({ flows }) => flows ?? []);
  const { journeyFlows = [] } = getTrainingSessionState(state).journey ?? {};
  const imported = Object.values(getFlowSteps(state).importedFlowInfo).map(({ flow }) => flow);
  const claimed = new Set([...ofTests, ...[...journeyFlows, ...imported].map(({ id }) => id)]);
  const isOnBranch = (flow: Flow) => reusable || entityExistsOnBranch(flow, { name: place.branchName });
  return flows.filter(flow => isOnBranch(flow) && !claimed.has(flow.id) && !claimed.has(flow.invariant_id));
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
