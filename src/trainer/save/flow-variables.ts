import { LegacyVariableSource, ownMember, removeUserNamespace } from '../../model/page/index.ts';
import { getPresentVariableState, getVariables } from '../store/selectors.ts';
import type { VariableRecord } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';
import { getUsableVariablesAsMap } from '../store/variable-lists.ts';
import { variablesCreatedBy } from '../variables/created-variables.ts';
import {
  type InputVariables,
  setInputVariablesFromFlowParameters,
  setInputVariablesUsedInSteps,
} from '../variables/input-variables.ts';
import type { FlowVariable } from './flow-record.ts';
import type { TestFlow } from './flows-of-test.ts';

/** What the steps of a flow take in from outside, and what they create. */
export function variablesOfFlow(
  state: RootState,
  { steps, record }: TestFlow,
): { inputVariables: FlowVariable[]; outputVariables: FlowVariable[] } {
  const variables = getUsableVariablesAsMap(getVariables(state));
  const inputs: InputVariables = new Map();
  setInputVariablesUsedInSteps(inputs, steps, variables);
  // What this test gives to the parameters is no matter of the other tests that have the flow.
  if (record) setInputVariablesFromFlowParameters(inputs, steps, variables, record);
  const { userDefinedVariables } = getPresentVariableState(state);
  const declared = new Map(
    record?.variables?.inputs?.map(({ name, default_value }) => [name, default_value]),
  );

  /** Values of environments, data tables and credentials are none of the flow's. */
  const defaultOf = (name: string, { source, unresolvedValue }: VariableRecord): unknown =>
    declared.get(removeUserNamespace(name)) ??
    ownMember(userDefinedVariables, name)?.unresolvedValue ??
    (source === LegacyVariableSource.JOURNEY_VAR ? unresolvedValue : undefined);

  return {
    inputVariables: [...inputs].map(([name, variable]) => ({
      name,
      defaultValue: defaultOf(name, variable),
    })),
    outputVariables: [...new Set(steps.flatMap(variablesCreatedBy).map(({ name }) => name))].map(name => ({
      name,
    })),
  };
}
