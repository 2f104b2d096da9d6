/*
 * Thunks for editing, saving and cancelling the step of a download. Each one navigates first and
 * then sends an action whose meta carries the analytics event. Saving puts the recording before
 * both, and the form's content travels in the recorded item.
 */
import type { StepIndex } from '../../../model/steps/index.ts';
import { segmentEventPayload, type Thunk } from '../action.ts';
import { getDownloadEditPath, getRootPath, trainerNavigation } from '../navigation.ts';
import { recordFlowItem } from '../requests/recording.ts';

export const EDIT_DOWNLOAD_STEP = 'EDIT_DOWNLOAD_STEP';
export const SAVE_DOWNLOAD_STEP = 'SAVE_DOWNLOAD_STEP';
export const CANCEL_DOWNLOAD_STEP = 'CANCEL_DOWNLOAD_STEP';

/** For hosts that list the steps themselves. */
export const editDownloadStep =
  (flowStepIndex: StepIndex): Thunk =>
  dispatch => {
    // The index becomes part of the path: [2, 0] gives /trainer/download/edit/2.0.
    dispatch(trainerNavigation(getDownloadEditPath(flowStepIndex)));
    const meta = segmentEventPayload('Razarevo Download Step Edited', { flowStepIndex });
    dispatch({ type: EDIT_DOWNLOAD_STEP, meta });
  };

/** The listener tells a download from a PDF. */
export const saveDownloadStep =
  (downloadForm: object, stepIndex: StepIndex | undefined, listener: string): Thunk<Promise<void>> =>
  async dispatch => {
    // If recording rejects, neither the navigation nor the saved event follows, so the user stays
    // on the form. The listener is passed through unchanged, while the action is 'save' for either
    // kind.
    await dispatch(recordFlowItem({ action: 'save', listener, downloadForm }, stepIndex));
    dispatch(trainerNavigation(getRootPath()));
    dispatch({ type: SAVE_DOWNLOAD_STEP, meta: segmentEventPayload('Razarevo Download Step Saved') });
  };

export const cancelDownloadStep = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getRootPath()));
  dispatch({ type: CANCEL_DOWNLOAD_STEP, meta: segmentEventPayload('Razarevo Download Step Cancelled') });
};
