import { flattenVariables, USER_NAMESPACE, VariableType } from '../../model/page/index.ts';
import { indexLessThan, type StepIndex } from '../../model/steps/index.ts';
import type { VariableRecord } from './slices/variables.ts';

/** A step sees what exists from the start and what the steps before it create. */
function existsAt({ flowStepIndex }: VariableRecord, position: StepIndex): boolean {
  return !Array.isArray(flowStepIndex) || !flowStepIndex.length || indexLessThan(flowStepIndex, position);
}

/** The variables that a step at the position can use; without a position, all of the session. */
export function getUsableVariablesAsList(variables: object, position?: StepIndex): VariableRecord[] {
  const all = Object.values<VariableRecord>(flattenVariables(variables));
  return position ? all.filter(variable => existsAt(variable, position)) : all;
}

export function getUsableVariablesAsMap(
  variables: object,
  position?: StepIndex,
): Record<string, VariableRecord> {
  return byName(getUsableVariablesAsList(variables, position));
}

/** Names come from people, and "__proto__" is a name like any other. */
export const byName = (list: VariableRecord[]): Record<string, VariableRecord> =>
  Object.fromEntries(list.map(variable => [variable.name, variable]));

export const isEditableVariable = ({ readOnly }: VariableRecord): boolean => !readOnly;

/** What the test takes in, as opposed to what its steps create. */
export const isInputVariable = ({ name, variableType }: VariableRecord): boolean =>
  variableType === VariableType.INPUT && name.startsWith(USER_NAMESPACE);
