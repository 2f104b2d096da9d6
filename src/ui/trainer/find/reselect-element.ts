/*
 * Lets the user pick a step's element anew with two dispatches: one opens the editor that fits the
 * kind of step, the other turns on selection in the page. A separate check tells whether that
 * editor has a screen at all, so it can be asked before the action is offered.
 */
import { CaptureFindInfoTimeoutAction } from '../../../mobile/shared/vocabulary.ts';
import { AssertStep, CreateVariableStep, type StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { editAssertionStep } from '../../../trainer/store/actions/assertions.ts';
import { editFindStep } from '../../../trainer/store/actions/finds.ts';
import { getStepEditPath } from '../../../trainer/store/actions/step-paths.ts';
import { editCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import { getTrainingTestType } from '../../../trainer/store/selectors.ts';
import { activateSelection } from '../../../trainer/store/slices/selections.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import type { EditedStep } from '../forms/edited-step.ts';

const editStep = (stepIndex: StepIndex, step: EditedStep): Thunk => {
  // Assertions and variable steps have editors of their own and must be caught first, because
  // whatever is left goes to the find editor.
  if (step instanceof AssertStep) return editAssertionStep(stepIndex, step);
  if (step instanceof CreateVariableStep) return editCreateVariableStep(stepIndex, step);
  return editFindStep(stepIndex, step);
};

/** The step's form opens, and the next click in the page picks the element. */
export const reselectElement =
  (stepIndex: StepIndex, step: EditedStep): Thunk =>
  (dispatch, getState) => {
    const { CancelSelection } = CaptureFindInfoTimeoutAction;
    dispatch(editStep(stepIndex, step));
    dispatch(
      activateSelection(getTrainingTestType(getState()), 'element-reselect', undefined, CancelSelection),
    );
  };

/**
 * Looks up the screen by the step's edit path and dispatches nothing.
 */
export const canReselect = (stepIndex: StepIndex, step: EditedStep): boolean =>
  hasTrainerScreen(getStepEditPath(step, stepIndex));
