import type { Test } from '../../api/models/index.ts';
import { say } from '../../model/page/index.ts';
import { OpenSecondaryWindowMessageEnum } from '../../shell/channels/local-pages.ts';
import { getPathForSavedTest } from '../../shell/main/web-app-messages.ts';
import { translate } from '../../shell/texts/translate.ts';
import { postSavedTestEventToCli } from '../host/cli.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import {
  type BackgroundRequest,
  type StoreAction,
  segmentEventPayload,
  segmentEventPayloadForMarketo,
  type Thunk,
} from '../store/action.ts';
import {
  sendUserToVornApp,
  triggerRefreshOfJourneyDataInVornAppAction,
} from '../store/actions/web-application.ts';
import { TEARDOWN_WALKTHROUGH_MESSAGE } from '../store/apis/content-actions.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { trainerConfiguration } from '../store/configuration.ts';
import { told } from '../store/replay-response.ts';
import { SAVE_AND_CLOSE, type TrainingSave } from '../store/requests/saving.ts';
import { refusalToSave } from '../store/save-check.ts';
import {
  getPresentRecordingState,
  getPresentVariableState,
  getRecordedSteps,
  getTrainingSessionState,
  watchSession,
} from '../store/selectors.ts';
import { type Branch, MASTER_BRANCH } from '../store/slices/branches.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import { isEditedSinceSave } from '../store/slices/recording-state/saving.ts';
import { resetReplayResponse, setReplayResponse } from '../store/slices/replay.ts';
import { updateTrainingSession } from '../store/slices/training.ts';
import type { RootState } from '../store/state.ts';
import { WalkthroughMessage } from '../store/walkthrough-messages.ts';
import { finishTraining } from './close-training.ts';
import { takeOthersChanges } from './others-changes.ts';
import type { SaveFailure } from './save-failures.ts';
import { type SaveResult, trySaving } from './save-training.ts';

const CREATED_FIRST_TEST = 'CREATED_FIRST_TEST';

export { sendUserToVornApp as sendUserToVornAppAction, triggerRefreshOfJourneyDataInVornAppAction };

/** Where the web application shows the test. */
function createSavedJourneyURL(
  { organization_id, invariant_id, id }: Test,
  { name }: Partial<Branch>,
): string {
  const test = { organization_id: organization_id ?? '', invariant_id: invariant_id ?? id ?? '' };
  const path = getPathForSavedTest(test, name === MASTER_BRANCH.name ? undefined : name);
  return trainerConfiguration.BASE_URL + path;
}

/** The save buttons. Resolves when the save is over. */
export const saveTraining =
  (save: TrainingSave, isToOverwrite = false): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { organizationId, actionAfterSave, currentBranch } = save;
    const isLast = actionAfterSave === SAVE_AND_CLOSE;
    const isSessionOpen = watchSession(getState);
    // Buttons do not offer it; a guided tour saves by itself.
    if (!getRecordedSteps(getState()).length) return;
    const refused = refusalToSave(getState());
    if (refused) {
      dispatch(setReplayResponse({ level: 'error', ...told(refused) }));
      return;
    }
    const before = getPresentRecordingState(getState());
    dispatch({
      type: RecordingActionTypes.TRAINING_SAVE_REQUESTED,
      organizationId,
      actionAfterSave,
      currentBranch,
    });
    try {
      dispatch(setReplayResponse({ level: 'warning', ...told(say`Saving flows and test...`) }));
      const outcome = await dispatch(trySaving(organizationId, isToOverwrite));
      const goesOn = 'saved' in outcome && !isLast && isSessionOpen();
      const news = goesOn && (await dispatch(takeOthersChanges(outcome.saved.journey, before)));
      // What the user does by now has nothing to do with this test, but the web application may show it.
      if (!isSessionOpen()) {
        if ('saved' in outcome) dispatch(refreshTest(outcome.saved, currentBranch));
        return;
      }
      if ('failure' in outcome) {
        dispatch(tellFailure(outcome.failure));
        if (!isLast) dispatch(savePerformed(false, isLast));
        return;
      }
      const isEdited = isLast && isEditedDuringSave(getState());
      const message = isEdited ? translate('trainer:save.edited') : news;
      dispatch(message ? setReplayResponse({ level: 'warning', message }) : resetReplayResponse());
      // The end of the session would take them away.
      const { isFirstTest } = getTrainingSessionState(getState());
      const { isInProgress } = getState().walkthrough;
      if (isLast && !isEdited) await dispatch(finishTraining());
      dispatch(savePerformed(true, isLast));
      if (isFirstTest) dispatch(createdFirstTest());
      if (isInProgress) endWalkthrough();
      dispatch(showSavedTest(outcome.saved, currentBranch));
    } finally {
      dispatch({
        type: RecordingActionTypes.TRAINING_SAVE_REQUESTED_EVENT,
        meta: segmentEventPayload('Razarevo Training Saved'),
      });
    }
  };

/** A service can take its time, and who goes on meanwhile has steps that no save holds. */
function isEditedDuringSave(state: RootState): boolean {
  const { savingVariablesHash, currentVariablesHash = savingVariablesHash } = getPresentVariableState(state);
  return isEditedSinceSave(getPresentRecordingState(state)) || currentVariablesHash !== savingVariablesHash;
}

const savePerformed = (success: boolean, isLast: boolean): StoreAction => ({
  type: RecordingActionTypes.TRAINING_SAVE_PERFORMED,
  success,
  meta: segmentEventPayload(`Razarevo Training Save and ${isLast ? 'close' : 'continue'} performed`),
});

const createdFirstTest = (): StoreAction => ({
  type: CREATED_FIRST_TEST,
  meta: segmentEventPayloadForMarketo('Created first test', {
    created_first_test: 'true',
    first_test_created: true,
  }),
});

const tellFailure =
  ({ message, obstacle }: SaveFailure): Thunk =>
  dispatch => {
    dispatch(setReplayResponse({ level: 'error', message }));
    if (!obstacle) return;
    dispatch(updateTrainingSession({ saveObstacle: obstacle }));
    trainerPorts().trainerWindow.openSecondaryWindow(
      OpenSecondaryWindowMessageEnum.OPEN_SAVE_CONFLICT_MESSAGE,
    );
  };

/** The tour ends itself, and so does what it has put into the pages. */
function endWalkthrough(): void {
  CoreTrainerApis.runtime.onMessage.dispatchEvent({ action: WalkthroughMessage.TEARDOWN_WALKTHROUGH });
  void trainingContext.sendMessageToAllFramesOfCurrentTab({ action: TEARDOWN_WALKTHROUGH_MESSAGE });
}

const refreshTest = ({ journey, plan, snippets }: SaveResult, branch: Partial<Branch>): BackgroundRequest =>
  triggerRefreshOfJourneyDataInVornAppAction(journey, plan, snippets, branch);

const showSavedTest =
  (saved: SaveResult, branch: Partial<Branch>): Thunk =>
  dispatch => {
    const { journey, plan } = saved;
    if (!journey) return;
    const address = createSavedJourneyURL(journey, branch);
    dispatch(refreshTest(saved, branch));
    dispatch(sendUserToVornApp(address, false, false));
    postSavedTestEventToCli(journey, address, branch, plan?.id);
  };

/** The user has seen that the service has another version, and wants their own. */
export const saveOverOther = (): Thunk<Promise<void>> => (dispatch, getState) => {
  const { saveRequestParams } = getPresentRecordingState(getState());
  return dispatch(saveTraining(saveRequestParams as unknown as TrainingSave, true));
};
