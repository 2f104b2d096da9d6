import { AssertStep, CreateVariableStep, type StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../../../trainer/store/action.ts';
import { editAssertionStep } from '../../../trainer/store/actions/assertions.ts';
import { editFindStep } from '../../../trainer/store/actions/finds.ts';
import { getStepEditPath } from '../../../trainer/store/actions/step-paths.ts';
import { editCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import type { EditedStep } from '../forms/edited-step.ts';

/** The form opens in which the element is picked again. */
export const reselectElement = (stepIndex: StepIndex, step: EditedStep): Thunk => {
  if (step instanceof AssertStep) return editAssertionStep(stepIndex, step);
  if (step instanceof CreateVariableStep) return editCreateVariableStep(stepIndex, step);
  return editFindStep(stepIndex, step);
};

export const canReselect = (stepIndex: StepIndex, step: EditedStep): boolean =>
  hasTrainerScreen(getStepEditPath(step, stepIndex));
