import type { FlowItem, StepIndex } from '../../../model/steps/index.ts';
import type { VornStepV2 } from '../../../model/steps/script/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import { recordFlowItem } from '../requests/recording.ts';
import { leaveForm, tracked } from './forms.ts';

/** On the mirrored screen of the device. */
export const clearMobileElementHighlight = request('B_CLEAR_MOBILE_ELEMENT_HIGHLIGHT');

const itemOf = (step: VornStepV2): FlowItem => ({
  stepName: step.getStepName(),
  vornStep: step.toStepDescriptor(),
});

/** What the device has been told to do becomes a step at the cursor. */
export const recordVornMobileStep = (step: VornStepV2) => recordFlowItem(itemOf(step));

/** Replaces the step at the index; with a placement the step is new, and goes in at the cursor. */
export const saveMobileStep =
  (
    step: VornStepV2,
    flowStepIndex: StepIndex | undefined,
    placement?: { nextStepIndex: StepIndex },
  ): Thunk<Promise<void>> =>
  async dispatch => {
    await dispatch(recordFlowItem(itemOf(step), placement ? undefined : flowStepIndex));
    dispatch(leaveForm(tracked('SAVE_MOBILE_STEP', 'Razarevo Mobile Step Saved')));
  };

export const cancelMobileStep = (stepType: string): Thunk =>
  leaveForm(tracked('CANCEL_MOBILE_STEP', 'Razarevo Mobile Step Cancelled', { stepType }));
