import { setMobileElementSelectionState } from '../../../mobile/shared/actions.ts';
import type { PageSourceElement } from '../../../mobile/shared/page-source.ts';
import type { Bounds } from '../../../mobile/shared/state.ts';
import {
  type CaptureFindInfoTimeoutAction,
  OverlayHighlightType,
} from '../../../mobile/shared/vocabulary.ts';
import { FindType, type MobileFindDescriptor } from '../../../model/page/index.ts';
import type { FlowItem, StepIndex } from '../../../model/steps/index.ts';
import type { ScreenPoint, VornStepV2 } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import { recordFlowItem, recordNewStep } from '../requests/recording.ts';
import { cancelSelection, type SelectionTarget } from '../slices/selections.ts';
import { leaveForm, tracked } from './forms.ts';

/** On the mirrored screen of the device. */
export const clearMobileElementHighlight = request('B_CLEAR_MOBILE_ELEMENT_HIGHLIGHT');

/** In place of one that answers no more: the steps stay. */
export const startNewDevice = request('B_START_NEW_DEVICE');

/** For a window that has just been opened: the picture that the others have. */
export const showMobileScreen = request('B_SHOW_MOBILE_SCREEN');

/** Reads the device's page source into the state; with the overlay the screen then shows a box for each element. */
export const getMobilePageSource = request(
  'B_GET_MOBILE_PAGE_SOURCE',
  (withOverlay: boolean, dismissAction?: CaptureFindInfoTimeoutAction) => ({ withOverlay, dismissAction }),
);

/** The mirrored screen offers what can be picked, until the selection is over. */
export const pickOnDevice =
  (highlightType: OverlayHighlightType, dismissAction?: CaptureFindInfoTimeoutAction): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isDrawn = highlightType === OverlayHighlightType.Visual;
    dispatch(setMobileElementSelectionState(isDrawn, '', '', { overlayHighlightType: highlightType }));
    if (isDrawn) return;
    await dispatch(getMobilePageSource(true, dismissAction));
    const { selections, training } = getState();
    const { elementSelection, stepInfoCapture } = training.mobile;
    const isWanted = selections.displayingOverlay;
    // Somebody has called it off while the device was still describing its screen.
    if (elementSelection.isSelecting && !isWanted) dispatch(clearMobileElementHighlight());
    // Who has been told that the device is too slow decides what is to become of the form.
    const isAsked = stepInfoCapture.steps.some(step => step.dismissAction);
    if (!elementSelection.isSelecting && isWanted && !isAsked) dispatch(cancelSelection());
  };

/** Chooses among the elements under a point and hands the chosen one to the form that asked for it. */
export const identifyAndPopulateMobileTargetInfo = request(
  'B_IDENTIFY_AND_POPULATE_TARGET_INFO',
  (elementInfo: PageSourceElement[], coordinatesWithinElement?: ScreenPoint, boundInfo?: Bounds) => ({
    elementInfo,
    coordinatesWithinElement,
    boundInfo,
  }),
);

/** How a mobile step finds what was picked. */
export function mobileFindOf({ findDescriptor }: SelectionTarget): MobileFindDescriptor | undefined {
  if (!findDescriptor) return undefined;
  // A pick in a web view is complete already.
  if (findDescriptor.findTarget) return findDescriptor;
  const { type = FindType.FIND_ONE, selector, findOptions } = findDescriptor;
  return { findType: type, findTarget: { selector }, ...(findOptions && { findOptions }) };
}

/** As it is recorded. */
export const itemOfMobileStep = (step: VornStepV2): FlowItem => ({
  stepName: step.getStepName(),
  vornStep: step.toStepDescriptor(),
});

/** What the device has been told to do becomes a step at the cursor. */
export const recordVornMobileStep = (step: VornStepV2) => recordFlowItem(itemOfMobileStep(step));

/** Replaces the step at the index; with a placement the step is new, and goes in at the cursor. */
export const saveMobileStep =
  (
    step: VornStepV2,
    flowStepIndex: StepIndex | undefined,
    placement?: { nextStepIndex: StepIndex },
  ): Thunk<Promise<void>> =>
  async dispatch => {
    const item = itemOfMobileStep(step);
    // A new step leads to the screen on which the next ones begin.
    await dispatch(placement ? recordNewStep(item) : recordFlowItem(item, flowStepIndex));
    dispatch(leaveForm(tracked('SAVE_MOBILE_STEP', 'Razarevo Mobile Step Saved')));
  };

export const cancelMobileStep = (stepType: string): Thunk =>
  leaveForm(tracked('CANCEL_MOBILE_STEP', 'Razarevo Mobile Step Cancelled', { stepType }));
