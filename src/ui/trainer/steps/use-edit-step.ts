import { editStep } from '../../../trainer/store/actions/edit-step.ts';
import { getStepEditPath } from '../../../trainer/store/actions/step-paths.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import type { StepRow } from './step-rows.ts';

/** Opens the form in which the step was made; nothing where it has none. */
export function useEditStep({ step, stepIndex }: StepRow): (() => void) | undefined {
  const dispatch = useAppDispatch();
  const path = step.options?.editable !== false && getStepEditPath(step, stepIndex);
  return path && hasTrainerScreen(path) ? () => dispatch(editStep(stepIndex, step)) : undefined;
}
