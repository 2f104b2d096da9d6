/*
 * Loads what the trainer window shows around a test: branches, reusable flows with their use in
 * other tests, selector overrides, find summaries and the account. fetchSupplementalData only
 * dispatches requests; answerSupplementalDataRequests binds five request creators to the loaders
 * here, which query the service and dispatch what they get into the store's slices. The loaders of
 * lists first mark their list as requested. Late answers are held back in two ways: overrides and
 * summaries check that their session is still open, and flows check that no newer request has been
 * made since.
 */
import { allPages, type VornApiWrapper } from '../../api/client/index.ts';
import type { Branch, Flow, Test, ZerezuzezoOverride } from '../../api/models/index.ts';
import { RollbarUtil } from '../../model/page/index.ts';
import { populateAutoLoginFields } from '../../model/steps/index.ts';
import { fetchFileUploadsInWorkspace, fetchUploadFilesForReplay } from '../files/uploads.ts';
import { trainerPorts } from '../host/ports.ts';
import { fetchList, orNone, type Place, queryAllFlows, queryAllTests } from '../host/service-data.ts';
import type { Dispatch, GetState, Thunk } from '../store/action.ts';
import { answer } from '../store/background-requests.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import {
  fetchAccount,
  fetchBranches,
  fetchFindSummaries,
  fetchReusableFlowsAndTheirJourneys,
  fetchSelectorOverrides,
  receiveAccount,
} from '../store/requests/workspace-data.ts';
import { getTrainingSessionState, watchSession } from '../store/selectors.ts';
import type { WorkspaceAccount } from '../store/slices/billing.ts';
import { MASTER_BRANCH, receiveBranches, requestBranches } from '../store/slices/branches.ts';
import { receiveFindSummaries, requestFindSummaries } from '../store/slices/find-summaries.ts';
import { receiveFlows, requestFlows } from '../store/slices/flows.ts';
import {
  receiveSelectorOverrides,
  requestSelectorOverrides,
  type SelectorOverridesState,
} from '../store/slices/selector-overrides.ts';
import type { TrainingSession } from '../store/slices/training.ts';

/** Asks for all that the trainer window shows around the test. Nothing waits for it. */
export const fetchSupplementalData =
  (session: TrainingSession): Thunk =>
  dispatch => {
    const { organizationId = '', branch, journey, environment } = session;
    dispatch(fetchBranches(organizationId));
    // A session without a branch gets the flows of the master branch.
    dispatch(fetchReusableFlowsAndTheirJourneys(organizationId, branch?.name ?? MASTER_BRANCH.name));
    // Overrides and summaries are looked up by the pair of test and environment, so a session that
    // lacks either id asks for neither.
    if (journey?.id && environment?.id) {
      dispatch(fetchSelectorOverrides(journey.id, environment.id));
      dispatch(fetchFindSummaries(journey.id, environment.id));
    }
    dispatch(fetchFileUploadsInWorkspace(organizationId));
    if (journey?.journeyFlows) dispatch(fetchUploadFilesForReplay(journey.journeyFlows));
  };

const loadAccount =
  ({ accountId }: { accountId: string }): Thunk<Promise<void>> =>
  async dispatch => {
    // Getting the client stands inside the try as well, so its failure is reported in the same
    // way. Nothing is dispatched then: the account in the store stays as it was, and the promise
    // still resolves.
    try {
      const api = await trainerPorts().service.api();
      dispatch(receiveAccount((await api.accounts.getAccount(accountId)) as WorkspaceAccount));
    } catch (error) {
      RollbarUtil.error('The workspace account could not be fetched', error, { accountId });
    }
  };

const loadBranches =
  ({ workspaceId }: { workspaceId: string }): Thunk<Promise<void>> =>
  async dispatch => {
    dispatch(requestBranches());
    const query = (api: VornApiWrapper) =>
      allPages(
        cursor => api.branchs.queryBranches(workspaceId, undefined, undefined, cursor),
        page => page.branches,
      );
    // A branch without a name is dropped, since flatMap adds nothing for an empty array: of [{
    // name: 'a' }, {}] only the first is received. Taking the name out and putting it back also
    // tells the compiler that it is there.
    const receive = (branches: Branch[]) =>
      dispatch(receiveBranches(branches.flatMap(({ name, ...branch }) => (name ? { ...branch, name } : []))));
    // Asking again goes through the request and not through the query alone, so this loader runs
    // from its start and marks the list as requested once more.
    await dispatch(fetchList('branches', { query, receive, again: () => fetchBranches(workspaceId) }));
  };

const loadFindSummaries =
  ({ testId, environmentId }: { testId: string; environmentId: string }): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Taken before the first await, so that it speaks of the session that asked and not of one
    // opened in the meantime.
    const isSessionOpen = watchSession(getState);
    dispatch(requestFindSummaries());
    const found = await orNone('find summaries', api =>
      allPages(
        cursor => api.findSummarys.queryFindSummarys(testId, environmentId, undefined, cursor),
        page => page.findsummaries,
      ),
    );
    // Find summaries belong to one test in one environment; those of a session that has closed
    // must not land in the next one.
    if (!isSessionOpen()) return;
    dispatch(
      receiveFindSummaries(
        Object.fromEntries(found.map(({ selector_id, findsummaries }) => [selector_id, findsummaries])),
      ),
    );
  };

const loadSelectorOverrides =
  ({ testId, environmentId }: { testId: string; environmentId: string }): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isSessionOpen = watchSession(getState);
    dispatch(requestSelectorOverrides());
    const found = await orNone('selector overrides', async api => {
      const { overrides } = await api.zerezuzezoOverrides.getTestScriptOverrides(testId, environmentId);
      return overrides ?? [];
    });
    // The same guard as for the find summaries: the check comes after the await, because the
    // session can close while the service answers.
    if (isSessionOpen()) dispatch(receiveSelectorOverrides(mapOverridesBySelectorId(found)));
  };

/** Only what somebody has accepted counts. */
export function mapOverridesBySelectorId(
  records: (Partial<ZerezuzezoOverride> & { selector_id: string })[],
): SelectorOverridesState['overrides'] {
  // Changes the given records themselves, so a caller that still needs the unaccepted overrides
  // must copy them first. A missing list becomes an empty one, and only a literal true counts: of
  // [{ accepted: true }, { accepted: false }, {}] one override stays.
  for (const record of records) {
    record.selector_overrides = (record.selector_overrides ?? []).filter(({ accepted }) => accepted === true);
  }
  // A record with nothing accepted keeps its key, with an empty list. If two records share a
  // selector_id, the later one wins.
  return Object.fromEntries(records.map(record => [record.selector_id, record]));
}

/** What is still on its way from a branch that the session has left must not take the place of the present flows. */
let lastAsked: Place | undefined;

const loadReusableFlows =
  (place: Place): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(requestFlows());
    // Places are compared by identity, not by their fields. If flows of one branch are asked for
    // and then those of another, the first answer finds a different object here and receive drops
    // it, whichever answer comes first.
    lastAsked = place;
    const { workspaceId } = place;
    // The session may be on another branch by then.
    const again = () => fetchReusableFlowsAndTheirJourneys(workspaceId, getCurrentBranch(getState()).name);
    // Filled by query and read by receive, so receive must run after query. They are no part of
    // what query returns, because fetchList handles the flows alone.
    let logins: Flow[] = [];
    let journeys: Test[] = [];
    const query = async (api: VornApiWrapper) => {
      const flows = await queryAllFlows(place, { reusable: true })(api);
      // Not before: a service that gives no flows is asked again, and need not count all tests each time.
      [logins, journeys] = await Promise.all([
        orNone('login flows', queryAllFlows(place, { flowType: 'login' })),
        orNone('tests', queryAllTests(place)),
      ]);
      return flows;
    };
    const receive = (flows: Flow[]) => {
      if (lastAsked !== place) return;
      handleFetchOfReusableFlowsAndTheirJourneys(
        getState,
        dispatch,
        { flows },
        { flows: logins },
        { journeys },
      );
    };
    await dispatch(fetchList('flows', { query, receive, again }));
  };

function handleFetchOfReusableFlowsAndTheirJourneys(
  getState: GetState,
  dispatch: Dispatch,
  reusable: { flows?: Flow[] },
  autoLogin: { flows?: Flow[] },
  tests: { journeys?: Test[] },
): void {
  // Only the first login flow counts. It goes behind the reusable flows, with its auto-login
  // fields filled in; without one the list holds the reusable flows alone.
  const [login] = autoLogin.flows ?? [];
  const flows = [...(reusable.flows ?? []), ...(login ? [populateAutoLoginFields(login)] : [])];
  // The test in training is left out of the counts, so they tell how many other tests a change to
  // a flow would touch.
  const own = getTrainingSessionState(getState()).journey?.id;
  const counts = new Map<string, number>();
  // Counts tests, not uses. With flows X and Y, the own test using X, a second test listing X
  // twice and a third listing X and Y, X gets 2 and Y gets 1.
  for (const { id, flows: used } of tests.journeys ?? []) {
    if (id === own || !used) continue;
    for (const { invariant_id } of flows) {
      if (invariant_id && used.includes(invariant_id)) {
        counts.set(invariant_id, (counts.get(invariant_id) ?? 0) + 1);
      }
    }
  }
  // Without an answer about the tests nobody knows who else uses a flow.
  const known = tests.journeys?.length ? flows.flatMap(({ invariant_id }) => invariant_id ?? []) : [];
  // A flow that no other test uses gets a count of 0, whereas a missing entry means that its use
  // is unknown. Keep the two apart when reading the usage.
  const usage = Object.fromEntries(known.map(id => [id, { count: counts.get(id) ?? 0 }]));
  dispatch(receiveFlows(flows, usage));
}

/**
 * The loaders are not exported, so this registration is the only way to them. A new loader needs
 * its line here, or its request has no handler from this module.
 */
export function answerSupplementalDataRequests(): void {
  answer(fetchAccount, loadAccount);
  answer(fetchBranches, loadBranches);
  answer(fetchReusableFlowsAndTheirJourneys, loadReusableFlows);
  answer(fetchSelectorOverrides, loadSelectorOverrides);
  answer(fetchFindSummaries, loadFindSummaries);
}
