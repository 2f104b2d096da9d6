/*
 * Adds steps that open an e-mail and edits the criteria by which a step finds its mail. Adding
 * returns to the step list and asks the background to open the mail. Editing hands the step's
 * descriptor to the state and goes to the form; saving rebuilds a recordable item from the step,
 * records it at the same index and leaves.
 */
import {
  type AnyFind,
  type AssertStep,
  type FlowItem,
  type StepIndex,
  StepType,
  type TrainerStep,
} from '../../../model/steps/index.ts';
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
  (stepIndex: StepIndex, step: EmailStep): Thunk =>
  dispatch => {
    // Sent ahead of the navigation, so the state has the step's present criteria when the form's
    // path is reached.
    dispatch({ type: Type.OPEN_EDIT_EMAIL_SELECTOR_FORM, findDescriptor: step.findDescriptor });
    dispatch(trainerNavigation(getEmailStepEditPath(stepIndex)));
  };

export const cancelEditEmailSelector = (): Thunk =>
  leaveForm(tracked(Type.CANCEL_EDIT_EMAIL_SELECTOR, 'Razarevo Edit Email Selector Cancelled'));

type EmailStep = TrainerStep & { findDescriptor?: AnyFind };

const isAssertion = (step: EmailStep): step is AssertStep => step.stepType === StepType.ASSERTION;

/** The edited step as the item that it is recorded from again. */
function asFlowItem(step: EmailStep): FlowItem {
  // The spread makes a new object, which is needed because asPlainData deletes functions from the
  // very object it is given; the caller's step keeps its own. The selector is lifted out of the
  // descriptor to the top level, and is undefined where there is no descriptor.
  const item = asPlainData({ ...step, emailSelector: step.findDescriptor?.emailSelector });
  if (!isAssertion(step)) {
    return step.stepType === StepType.OPEN_EMAIL ? { ...item, listener: 'open-email' } : item;
  }
  // An assertion is recorded with these fields gathered under `assertion`, two of them renamed:
  // assertionType becomes type and assertionTarget becomes target. The flat fields stay on the
  // item as well, through the spread.
  const { assertionType, assertionTarget, onFailure, elementScreenshot, wrapInConditional } = step;
  return {
    ...item,
    listener: 'assert-email',
    assertedAttrProp: step.elementAttrProp,
    assertion: {
      type: assertionType,
      target: assertionTarget,
      onFailure,
      elementScreenshot,
      wrapInConditional,
    },
  };
}

/** An e-mail step with other criteria for its mail. */
export function saveEditEmailSelector(step: EmailStep, index: StepIndex): Thunk<Promise<void>> {
  // Built when the function is called, not when the thunk runs, so a top-level field of the step
  // replaced in between does not reach the item.
  const item = asFlowItem(step);
  return async dispatch => {
    await dispatch(recordFlowItem(item, index, false));
    dispatch(leaveForm(tracked(Type.SAVE_EDIT_EMAIL_SELECTOR, 'Razarevo Edit Email Selector Saved')));
  };
}
