import type { StepIndex } from '../../../model/steps/index.ts';
import { type StoreAction, segmentEventPayload, type Thunk, trackSegmentEvent } from '../action.ts';
import { historyActions } from '../history.ts';
import { getNewBranchPath, getRootPath, getStepAnnotationsPath, trainerNavigation } from '../navigation.ts';
import { setHumanizedStep } from '../slices/training.ts';
import { leaveForm, tracked } from './forms.ts';

/** The element of the trainer window that takes the keys of the step list. */
export const INPUT_DIV_ID = 'trainer-input-container';
export const focusInputContainer = (): void => document.getElementById(INPUT_DIV_ID)?.focus();

export const trackArrowUp = (stepIndex: StepIndex): StoreAction =>
  trackSegmentEvent('Razarevo Arrow Up Pressed', { stepIndex });
export const trackArrowDown = (stepIndex: StepIndex): StoreAction =>
  trackSegmentEvent('Razarevo Arrow Down Pressed', { stepIndex });
export const trackArrowLeft = (): StoreAction => trackSegmentEvent('Razarevo Arrow Left Pressed');
export const trackArrowRight = (): StoreAction => trackSegmentEvent('Razarevo Arrow Right Pressed');

export const undoEdit = (): StoreAction => ({
  ...historyActions.undo(),
  meta: segmentEventPayload('Razarevo Undo'),
});
export const redoEdit = (): StoreAction => ({
  ...historyActions.redo(),
  meta: segmentEventPayload('Razarevo Redo'),
});

/** The step's description and note; `sentence` is what the description takes the place of. */
export const openStepAnnotationsForm =
  (stepIndex: StepIndex, sentence?: string): Thunk =>
  dispatch => {
    dispatch(setHumanizedStep(sentence === undefined ? undefined : { step: sentence }));
    dispatch(trainerNavigation(getStepAnnotationsPath(stepIndex)));
  };
export const cancelStepAnnotations = (): StoreAction => trainerNavigation(getRootPath());

export const openNewBranchForm = (): StoreAction => trainerNavigation(getNewBranchPath());

/** No flow goes in. */
export const cancelFlowStep = (): Thunk =>
  leaveForm(tracked('CANCEL_FLOW_STEP', 'Razarevo Flow Step Cancelled'));
