import { RollbarUtil } from '../../model/page/index.ts';
import { CREDENTIALS_PLACEHOLDER, loadFakeData } from '../../model/page/template/index.ts';
import type { Snippet } from '../../model/steps/index.ts';
import { updateTabSelectorsInTrainingContext } from '../host/tab-selectors.ts';
import {
  INITIALIZE_TRAINING_SESSION,
  resetTrainingSessionRecording,
  type StoreAction,
  type Thunk,
} from '../store/action.ts';
import { refreshCurrentTab } from '../store/apis/browser-window.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { getCurrentBranch } from '../store/entity-versions.ts';
import { historyActions } from '../store/history.ts';
import { fetchAccount, receiveTrainingSessionStart } from '../store/requests/workspace-data.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import { startTrainingSession } from '../store/slices/main.ts';
import { loadJourney, loadJourneyFailed } from '../store/slices/recording-state/actions.ts';
import type { TrainingSessionPayload } from '../store/slices/training.ts';
import { requestSelf } from '../store/slices/user.ts';
import { setVariablesAsPristine } from '../store/slices/variables.ts';
import { dispatch } from '../store/store.ts';
import { beginActiveEditing, startTrainingSessionRecording } from './active-training.ts';
import { fetchSupplementalData } from './supplemental-data.ts';
import { fetchDatabaseConnections, fetchSnippetsInWorkspace } from './workspace-data.ts';

/** In place of whatever session there was. */
export async function createNewTrainingSession(payload: TrainingSessionPayload): Promise<void> {
  dispatch(resetTrainingSessionRecording());
  try {
    await initializeTrainingSessionState(payload);
    const { trainFromApp, createTab, url } = payload.trainingSession;
    if (trainFromApp || createTab) await createTrainingSessionTab(url);
  } catch (error) {
    RollbarUtil.critical('Error creating new training session', error);
    throw error;
  }
}

/** Sets a session up in the store, with its test and what the service has around it. */
async function initializeTrainingSessionState(given: TrainingSessionPayload): Promise<void> {
  const session = { ...given.trainingSession };
  session.credentials ??= structuredClone(CREDENTIALS_PLACEHOLDER);
  const payload = { ...given, trainingSession: session };
  const { accountId, organizationId = '' } = session;
  // The values of variables may be made up.
  await loadFakeData();
  if (accountId) dispatch(fetchAccount(accountId));
  dispatch(requestSelf());
  dispatch({ type: INITIALIZE_TRAINING_SESSION, trainingSessionState: payload });
  await Promise.all([
    dispatch(fetchSnippetsInWorkspace(organizationId)),
    dispatch(fetchDatabaseConnections(organizationId)),
  ]);
  dispatch(loadInitialTrainingSession());
  dispatch(historyActions.clearHistory() as StoreAction);
  dispatch(fetchSupplementalData(session));
  dispatch(startTrainingSession());
  dispatch(receiveTrainingSessionStart());

  if (session.editInApp) {
    if (!session.appTab) return;
    dispatch(startTrainingSessionRecording());
  }
  dispatch(setVariablesAsPristine());
  dispatch(updateTabSelectorsInTrainingContext());
  if (session.editInApp && session.appTab) await beginActiveEditing(session.appTab);
  else if (!session.trainFromApp && !session.trainFromCli) refreshCurrentTab();
}

/** The test as the session received it. One that cannot be read ends the start, and the trainer window can tell. */
const loadInitialTrainingSession = (): Thunk => (dispatch, getState) => {
  const state = getState();
  const session = { ...getTrainingSessionState(state), branch: getCurrentBranch(state) };
  try {
    dispatch(loadJourney(session, state.snippets.latestByInvariantId as Record<string, Snippet>));
  } catch (error) {
    dispatch(loadJourneyFailed());
    throw error;
  }
};

/** The session's first tab, where the browser facade has tabs; the test browser opens its own. */
const createTrainingSessionTab = (url: string | undefined): Promise<unknown> =>
  new Promise(resolve => CoreTrainerApis.tabs.create({ url }, resolve));
