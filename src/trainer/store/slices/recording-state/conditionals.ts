/*
 * Keeps the wish that the next recorded step opens a branch of a conditional. Starting sets a flag
 * and the branch type in the recording state; cancelling and each of the saves clear the flag
 * through the same reduction. The save actions share one type, so the reducer treats them alike,
 * and the branch shows only in the event payload in their `meta`.
 */
import { CONDITIONAL_TYPE_ELSEIF, CONDITIONAL_TYPE_IF } from '../../../../model/steps/index.ts';
import { type ActionOf, type StoreAction, segmentEventPayload } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import { RecordingActionTypes as Type } from './actions.ts';

export { CONDITIONAL_TYPE_ELSEIF, CONDITIONAL_TYPE_IF } from '../../../../model/steps/index.ts';

export type ConditionalType = typeof CONDITIONAL_TYPE_IF | typeof CONDITIONAL_TYPE_ELSEIF;

/** The step recorded next opens a branch of the test. */
export const setConditionalWrapState = (conditionalType: ConditionalType) => ({
  type: Type.START_CONDITIONAL_RECORD,
  conditionalType,
});
export const cancelConditionalStep = (): StoreAction => ({ type: Type.CANCEL_CONDITIONAL });

/**
 * The branch goes into the event name and nowhere else in the action. ELSE and END pass no
 * properties, as they have no condition to describe.
 */
const saved = (branch: string, properties?: Record<string, unknown>): StoreAction => ({
  type: Type.SAVE_CONDITIONAL_STEP,
  meta: segmentEventPayload(`Razarevo ${branch} Condition Saved`, properties),
});
export const saveIfConditionalStep = (conditionalType: string, conditionalSelectionType?: string) =>
  saved(CONDITIONAL_TYPE_IF, { conditionalType, conditionalSelectionType });
/** For hosts that offer further branches. */
export const saveElseIfConditionalStep = (conditionalType: string, conditionalSelectionType?: string) =>
  saved(CONDITIONAL_TYPE_ELSEIF, { conditionalType, conditionalSelectionType });
export const saveElseConditionalStep = () => saved('ELSE');
export const saveEndConditionalStep = () => saved('END');

/** The wish does not outlive the form that took it up. */
const forgetWish: Reduction<RecordingState> = state =>
  state.wrapNextStepInConditional ? { ...state, wrapNextStepInConditional: false } : state;

export const conditionalCases: Record<string, Reduction<RecordingState>> = {
  // Clearing the wish leaves the type behind, so `wrapNextStepInConditionalType` counts only while
  // `wrapNextStepInConditional` is true. A second start replaces the type.
  [Type.START_CONDITIONAL_RECORD]: (
    state,
    { conditionalType }: ActionOf<typeof setConditionalWrapState>,
  ) => ({
    ...state,
    wrapNextStepInConditional: true,
    wrapNextStepInConditionalType: conditionalType,
  }),
  [Type.CANCEL_CONDITIONAL]: forgetWish,
  [Type.SAVE_CONDITIONAL_STEP]: forgetWish,
};
