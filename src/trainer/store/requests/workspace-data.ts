import { type StoreAction, segmentEventPayload } from '../action.ts';
import { request } from '../background-requests.ts';
import { RECEIVE_ACCOUNT, type WorkspaceAccount } from '../slices/billing.ts';

/** What the service has around the test of a session; the main store fetches it. */

export const fetchAccount = request('B_FETCH_ACCOUNT', (accountId: string) => ({
  accountId,
  meta: segmentEventPayload('Razarevo Workspace Requested'),
}));
export const receiveAccount = (account: WorkspaceAccount) => ({
  type: RECEIVE_ACCOUNT,
  account,
  meta: segmentEventPayload('Razarevo Workspace Received'),
});

export const fetchBranches = request('B_FETCH_BRANCHES', (workspaceId: string) => ({ workspaceId }));

/** With the number of other tests that use each flow. */
export const fetchReusableFlowsAndTheirJourneys = request(
  'B_FETCH_REUSABLE_FLOWS_AND_JOURNEYS',
  (workspaceId: string, branchName: string) => ({ branchName, workspaceId }),
);

const ofTest = (testId: string, environmentId: string) => ({ testId, environmentId });
export const fetchSelectorOverrides = request('B_FETCH_SELECTOR_OVERRIDES', ofTest);
export const fetchFindSummaries = request('B_FETCH_FIND_SUMMARIES', ofTest);

const event = (type: string, name: string) => (): StoreAction => ({ type, meta: segmentEventPayload(name) });

export const receiveTrainingSessionStart = event(
  'RECEIVE_TRAINING_SESSION_START',
  'Razarevo Training Started',
);
export const receiveTrainingSessionStop = event('RECEIVE_TRAINING_SESSION_STOP', 'Razarevo Training Stopped');
/** For hosts that save and update by themselves, like the next one. */
export const receiveTrainingSessionSave = event('RECEIVE_TRAINING_SESSION_SAVE', 'Razarevo Training Saved');
export const receiveExtensionUpdate = event('RECEIVE_UPDATE_EXTENSION', 'Razarevo Updated');
