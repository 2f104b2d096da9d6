import { RollbarUtil } from '../../model/page/index.ts';
import { activateBackgroundListeners, activateContentListeners } from '../host/listeners/groups.ts';
import { trainingContext } from '../host/training-context.ts';
import { switchRecording, unpauseRecording } from '../recording/recording-toggle.ts';
import type { StoreAction } from '../store/action.ts';
import { INVALIDATE_TRAINING_STATUS } from '../store/apis/content-actions.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { answer } from '../store/background-requests.ts';
import { initializeErrorReportingForUser } from '../store/error-reporting.ts';
import { closeInactiveSession, startActiveTraining, toggleRecording } from '../store/requests/session.ts';
import { getTrainingSessionState, isMobileTrainingSession } from '../store/selectors.ts';
import { floatWindowAction } from '../store/slices/main-ui.ts';
import { cancelSelection } from '../store/slices/selections.ts';
import type { TabId } from '../store/slices/training-context.ts';
import { dispatch, getState } from '../store/store.ts';

/** The session records from now on. */
export const startTrainingSessionRecording = unpauseRecording;

const RECORDING_ACTIVATED = 'RECORDING_ACTIVATED';
const recordingActivated = (): StoreAction => ({ type: RECORDING_ACTIVATED });

function reportAsUser(): void {
  const state = getState();
  initializeErrorReportingForUser(state.user.self, getTrainingSessionState(state));
}

/** Recording begins in the session's tab; another tab that asks for it is closed. */
export async function beginActiveTraining(tabId: TabId | undefined): Promise<void> {
  const isMobile = isMobileTrainingSession(getState());
  const currentTab = trainingContext.getCurrentTab();
  if (!isMobile && (currentTab === null || currentTab !== tabId)) {
    const detail = tabId === undefined ? 'active training session on tab undefined' : '';
    const { url } = getTrainingSessionState(getState());
    RollbarUtil.error(`Unable to start training session for currentTab: ${detail}`, undefined, {
      tabId,
      url,
    });
    closeAndRedirectToActiveTrainingTab(tabId);
    return;
  }
  reportAsUser();
  dispatch(startTrainingSessionRecording());
  if (!isMobile) {
    dispatch(floatWindowAction());
    dispatch(cancelSelection());
    await trainingContext.sendMessageToAllFramesOfCurrentTab(trainingContext.getRefreshMessage());
    await activateContentListeners(trainingContext, getState);
  }
  activateBackgroundListeners();
}

/** Recording begins in the web application's own tab. */
export async function beginActiveEditing(appTab: { id: TabId }): Promise<void> {
  reportAsUser();
  await trainingContext.sendMessageToRootFrame(appTab.id, { action: INVALIDATE_TRAINING_STATUS });
  dispatch(floatWindowAction());
  dispatch(cancelSelection());
  dispatch(startTrainingSessionRecording());
  dispatch(recordingActivated());
}

function closeAndRedirectToActiveTrainingTab(tabId: TabId | undefined): void {
  const { runtime, tabs } = CoreTrainerApis;
  const trainingTabId = trainingContext.getCurrentTab();
  if (trainingTabId !== null) {
    tabs.update(trainingTabId, { active: true }, () => {
      const { lastError } = runtime;
      if (!lastError || lastError.message.includes('No tab with id')) return;
      RollbarUtil.error('Unexpected error trying to switch to tab', lastError, { trainingTabId });
    });
  }
  if (tabId !== undefined) tabs.remove(tabId);
}

export function answerRecordingToggles(): void {
  answer(toggleRecording, switchRecording);
  answer(
    startActiveTraining,
    ({ activeTab }) =>
      () =>
        beginActiveTraining(activeTab),
  );
  answer(
    closeInactiveSession,
    ({ activeTab }) =>
      () =>
        closeAndRedirectToActiveTrainingTab(activeTab),
  );
}
