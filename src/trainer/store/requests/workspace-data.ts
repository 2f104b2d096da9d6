import { type BackgroundRequest, type StoreAction, segmentEventPayload } from '../action.ts';
import { RECEIVE_ACCOUNT, type WorkspaceAccount } from '../slices/billing.ts';

/** What the service has around the test of a session; the main store fetches it. */
export enum SupplementalDataRequest {
  B_FETCH_ACCOUNT = 'B_FETCH_ACCOUNT',
  B_FETCH_BRANCHES = 'B_FETCH_BRANCHES',
  B_FETCH_REUSABLE_FLOWS_AND_JOURNEYS = 'B_FETCH_REUSABLE_FLOWS_AND_JOURNEYS',
  B_FETCH_SELECTOR_OVERRIDES = 'B_FETCH_SELECTOR_OVERRIDES',
  B_FETCH_FIND_SUMMARIES = 'B_FETCH_FIND_SUMMARIES',
}
const Request = SupplementalDataRequest;

export const fetchAccount = (accountId: string): BackgroundRequest => ({
  type: Request.B_FETCH_ACCOUNT,
  accountId,
  meta: segmentEventPayload('Razarevo Workspace Requested'),
});
export const receiveAccount = (account: WorkspaceAccount): StoreAction => ({
  type: RECEIVE_ACCOUNT,
  account,
  meta: segmentEventPayload('Razarevo Workspace Received'),
});

export const fetchBranches = (workspaceId: string): BackgroundRequest => ({
  type: Request.B_FETCH_BRANCHES,
  workspaceId,
});
/** With the number of other tests that use each flow. */
export const fetchReusableFlowsAndTheirJourneys = (
  workspaceId: string,
  branchName: string,
): BackgroundRequest => ({ type: Request.B_FETCH_REUSABLE_FLOWS_AND_JOURNEYS, branchName, workspaceId });
export const fetchSelectorOverrides = (testId: string, environmentId: string): BackgroundRequest => ({
  type: Request.B_FETCH_SELECTOR_OVERRIDES,
  testId,
  environmentId,
});
export const fetchFindSummaries = (testId: string, environmentId: string): BackgroundRequest => ({
  type: Request.B_FETCH_FIND_SUMMARIES,
  testId,
  environmentId,
});

const event = (type: string, name: string) => (): StoreAction => ({ type, meta: segmentEventPayload(name) });

export const receiveTrainingSessionStart = event(
  'RECEIVE_TRAINING_SESSION_START',
  'Razarevo Training Started',
);
export const receiveTrainingSessionStop = event('RECEIVE_TRAINING_SESSION_STOP', 'Razarevo Training Stopped');
export const receiveTrainingSessionSave = event('RECEIVE_TRAINING_SESSION_SAVE', 'Razarevo Training Saved');
export const receiveExtensionUpdate = event('RECEIVE_UPDATE_EXTENSION', 'Razarevo Updated');
