import { type FlowItem, type StepIndex, StepType, type TrainerStep } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import { getEmailStepEditPath, getRootPath, trainerNavigation } from '../navigation.ts';
import { recordFlowItem } from '../requests/recording.ts';
import { isMobileTrainingSession } from '../selectors.ts';
import { EmailActionTypeNames as Type } from '../slices/emails.ts';
import { asPlainData } from './finds.ts';
import { leaveForm, openForm, tracked } from './forms.ts';

export interface OpenedEmail {
  flowItem: FlowItem;
  flowItemIndex?: StepIndex;
  isMobile: boolean;
}

/** Records the item as a step and opens the mail in a tab, or on the device. */
export const openEmailInTab = request('B_OPEN_EMAIL_IN_TAB', (email: OpenedEmail) => email);

export const navigateToRootAndDispatchOpenEmailActions =
  (flowItem: FlowItem): Thunk =>
  (dispatch, getState) => {
    const isMobile = isMobileTrainingSession(getState());
    dispatch(openForm(getRootPath(), tracked(Type.ADD_OPEN_EMAIL_STEP, 'Razarevo Open Email Step Added')));
    dispatch(openEmailInTab({ flowItem, isMobile }));
  };

/** Which mail the step works on. */
export const editEmailSelector =
  (stepIndex: StepIndex, step: TrainerStep & { findDescriptor?: unknown }): Thunk =>
  dispatch => {
    dispatch({ type: Type.OPEN_EDIT_EMAIL_SELECTOR_FORM, findDescriptor: step.findDescriptor });
    dispatch(trainerNavigation(getEmailStepEditPath(stepIndex)));
  };

export const cancelEditEmailSelector = (): Thunk =>
  leaveForm(tracked(Type.CANCEL_EDIT_EMAIL_SELECTOR, 'Razarevo Edit Email Selector Cancelled'));

/** The edited step as the item that it is recorded from again; works on the given record. */
function asFlowItem(step: Record<string, any>): FlowItem {
  if (step.stepType === StepType.ASSERTION) {
    const { assertionType, assertionTarget, onFailure, elementScreenshot, wrapInConditional } = step;
    Object.assign(step, {
      listener: 'assert-email',
      assertedAttrProp: step.elementAttrProp,
      assertion: {
        type: assertionType,
        target: assertionTarget,
        onFailure,
        elementScreenshot,
        wrapInConditional,
      },
    });
  } else if (step.stepType === StepType.OPEN_EMAIL) step.listener = 'open-email';
  step.emailSelector = step.findDescriptor?.emailSelector;
  return asPlainData(step);
}

/** An e-mail step with other criteria for its mail. */
export function saveEditEmailSelector(step: Record<string, any>, index: StepIndex): Thunk<Promise<void>> {
  const item = asFlowItem(step);
  return async dispatch => {
    await dispatch(recordFlowItem(item, index, false));
    dispatch(leaveForm(tracked(Type.SAVE_EDIT_EMAIL_SELECTOR, 'Razarevo Edit Email Selector Saved')));
  };
}
