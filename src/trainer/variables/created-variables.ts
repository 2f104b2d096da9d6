import { isVariableOnImport } from '../../model/page/index.ts';
import {
  getFlattenedSteps,
  isCreateVariableStep,
  isMultiOutputVariablesTrainerStep,
  type StepIndex,
  type TrainerStep,
} from '../../model/steps/index.ts';
import { getFlowSteps } from '../store/selectors.ts';
import type { VariableRecord } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';

interface CreatedVariable {
  /** As the first step in the list creates it. */
  variable: VariableRecord;
  /** Of all steps that create it, in the order of the list. */
  createStepIndices: StepIndex[];
}

export function variablesCreatedBy(step: TrainerStep): VariableRecord[] {
  if (isMultiOutputVariablesTrainerStep(step)) return (step.variables ?? []) as VariableRecord[];
  return isCreateVariableStep(step) && step.variable ? [step.variable as VariableRecord] : [];
}

const createsVariables = (step: TrainerStep): boolean =>
  !step.disabled && (isCreateVariableStep(step) || isMultiOutputVariablesTrainerStep(step));

/** What the enabled steps of the test create, by name. */
export function mapCreateVariableStepsToVariableNames(
  state: Pick<RootState, 'recordingState'>,
): Map<string, CreatedVariable> {
  const created = new Map<string, CreatedVariable>();
  for (const { step, index } of getFlattenedSteps(getFlowSteps(state as RootState), createsVariables)) {
    for (const variable of variablesCreatedBy(step)) {
      if (!isVariableOnImport(variable)) continue;
      const known = created.get(variable.name);
      if (known) known.createStepIndices.push(index);
      else created.set(variable.name, { variable, createStepIndices: [index] });
    }
  }
  return created;
}
