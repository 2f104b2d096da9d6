import { isRefusal } from '../../api/client/failure-status.ts';
import type { Test } from '../../api/models/index.ts';
import { isHeldBy } from '../../api/models/own-write.ts';
import { type Flow, factsOfFlow } from '../../model/steps/index.ts';
import { unsavedWorkIsKept } from '../../shell/main/unsaved-work.ts';
import { trainerPorts } from '../host/ports.ts';
import { type Place, queryAllFlows, queryAllTests } from '../host/service-data.ts';
import { type FlowUpdateRecord, readJourney } from '../host/service-requests.ts';
import type { Thunk } from '../store/action.ts';
import { entityExistsOnBranch } from '../store/entity-versions.ts';
import { getFlowSteps, getTrainingSessionState } from '../store/selectors.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';

type Settle = (error: unknown, isAnswered?: (key: string) => boolean) => void;

/**
 * The service may have carried out what it gave no answer for. Before the next save writes a test or a flow again, it
 * looks for what the one before has sent. Kept on the disk beforehand, since the application may end before the
 * answer comes; gives what is to be called when the request has failed.
 */
export const rememberWrites =
  (sent: Record<string, object>, isSessionOpen: () => boolean): Thunk<Promise<Settle>> =>
  async (dispatch, getState) => {
    const before = unansweredOf(getState());
    const remember = (writes: [string, object][]) => {
      if (!isSessionOpen()) return;
      dispatch(updateTrainingSession({ unansweredWrites: { ...before, ...Object.fromEntries(writes) } }));
    };
    const all = Object.entries(sent);
    if (all.length) remember(all);
    await unsavedWorkIsKept(getTrainingSessionState(getState()).id);
    return (error, isAnswered = () => false) =>
      remember(isRefusal(error) ? [] : all.filter(([key]) => !isAnswered(key)));
  };

const unansweredOf = (state: RootState): Record<string, object> =>
  getTrainingSessionState(state).unansweredWrites ?? {};

/**
 * What an earlier save has changed without an answer is no change of somebody else: its versions are known from now on.
 * Gives the state as it was, with them.
 */
export const learnOwnVersions =
  (state: RootState, branchName: string, isSessionOpen: () => boolean): Thunk<Promise<RootState>> =>
  async dispatch => {
    const session = getTrainingSessionState(state);
    const { [TEST]: test, ...flows } = unansweredOf(state);
    const flowEntityVersions = { ...session.flowEntityVersions };
    let { journeyEntityVersion } = session;
    const lookForFlow = async (sent: Flow) => {
      if (!sent.id) return;
      const api = await trainerPorts().service.api();
      const found = await api.flows.getFlow(sent.id, branchName);
      if (found.invariant_id && isHeldBy(found, sent)) flowEntityVersions[found.invariant_id] = found.version;
    };
    const lookForTest = async ({ id }: Partial<Test>) => {
      if (!id) return;
      const { journey, entityVersion } = await readJourney(id, branchName);
      if (isHeldBy(journey, test!)) journeyEntityVersion = entityVersion;
    };
    // What cannot be read is told of by the save itself.
    const searches = Object.values(flows as Record<string, Flow>).map(lookForFlow);
    await Promise.allSettled([...searches, test && lookForTest(test)]);
    const versions = { flowEntityVersions, journeyEntityVersion };
    // The next write without an answer is remembered in the place of this one.
    if (isSessionOpen() && (test || searches.length)) dispatch(updateTrainingSession(versions));
    return { ...state, training: { ...state.training, trainingSession: { ...session, ...versions } } };
  };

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
      // One that has been found before may have been sent again in vain.
      flow =>
        sent &&
        (sent.id
          ? flow.id === sent.id
          : Boolean(flow.reusable) === Boolean(sent.reusable) && isAlike(flow, sent)),
    );
    // Each is one flow, also where several are alike.
    const [made] = at < 0 ? [] : unclaimed.splice(at, 1);
    if (!made) return update;
    // The record's version: nobody else has changed it unless there is another one by now.
    return {
      ...update,
      update_type: 'update',
      flow: { ...update.flow, id: made.id! },
      ...(made.version !== undefined && { e_tag: String(made.version) }),
    };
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

/** A test is known by a flow of its own, or by consisting of what was sent, which may be shared flows alone. */
export async function findTestMadeBefore(
  state: RootState,
  flows: readonly Flow[],
  place: Place,
): Promise<Test | undefined> {
  const sent = unansweredOf(state)[TEST] as Partial<Test> | undefined;
  if (!sent) return undefined;
  const own = flows.flatMap(({ id, reusable }) => (id && !reusable ? id : []));
  const isMade = ({ name, flows: used }: Test) =>
    own.some(id => used?.includes(id)) || (name === sent.name && String(used) === String(sent.flows));
  const api = await trainerPorts().service.api();
  const tests = await queryAllTests(place)(api);
  return tests.find(isMade);
}
