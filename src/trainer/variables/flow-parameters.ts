import {
  convertFlowParameterToVariable,
  FLOW_PARAMETER_NAME_PREFIX,
  mentionsConcealed,
} from '../../model/page/template/index.ts';
import {
  type FlowParameter,
  getFlowParametersWithOverrides,
  isStepWithReusableFlow,
  resolveFlowParameters,
  type StepIndex,
} from '../../model/steps/index.ts';
import type { Thunk } from '../store/action.ts';
import {
  getNextStepIndex,
  getPresentVariableState,
  getRecordedSteps,
  getVariables,
} from '../store/selectors.ts';
import { setFlowParameters, type VariableRecord } from '../store/slices/variables.ts';
import type { RootState } from '../store/state.ts';

const textOf = ({ overrideValue, defaultValue }: FlowParameter): string =>
  overrideValue || defaultValue || '';

function asVariables(state: RootState, parameters: FlowParameter[]): VariableRecord[] {
  const variables = getVariables(state);
  return resolveFlowParameters(state, parameters).map((resolved, at) => {
    const unresolvedValue = textOf(parameters[at]!);
    const maskDisplay = mentionsConcealed(unresolvedValue, variables);
    return { ...convertFlowParameterToVariable(resolved), unresolvedValue, maskDisplay };
  });
}

function currentParameters(state: RootState): Map<string, VariableRecord> {
  const { flow = {} } = getPresentVariableState(state).variables;
  return new Map(Object.values<VariableRecord>(flow).map(variable => [variable.name, variable]));
}

/** The cursor enters a flow: its parameters get the values that this use of the flow gives them, worked out now. */
export const refreshFlowParameters =
  (stepIndex: StepIndex): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const entered = asVariables(state, getFlowParametersWithOverrides(state, stepIndex));
    if (!entered.length) return;
    const parameters = currentParameters(state);
    for (const variable of entered) parameters.set(variable.name, variable);
    dispatch(setFlowParameters([...parameters.values()]));
  };

/**
 * The session has the parameters of all flows in the test, and no others. Values are worked out anew only where the
 * text behind them has changed: the steps of a flow that runs must all see the same one.
 */
export const updateFlowParameterMapping = (): Thunk => (dispatch, getState) => {
  const state = getState();
  const declared = new Map<string, FlowParameter>();
  const declare = (index: StepIndex) => {
    for (const parameter of getFlowParametersWithOverrides(state, index)) {
      declared.set(FLOW_PARAMETER_NAME_PREFIX + parameter.name, parameter);
    }
  };
  getRecordedSteps(state).forEach((step, position) => {
    if (isStepWithReusableFlow(step)) declare([position]);
  });
  // Where several flows have a parameter of one name, the flow at the cursor has the say.
  declare(getNextStepIndex(state));

  const current = currentParameters(state);
  const isKnown = (name: string, parameter: FlowParameter) =>
    current.get(name)?.unresolvedValue === textOf(parameter);
  const changed = [...declared].filter(([name, parameter]) => !isKnown(name, parameter));
  if (!changed.length && current.size === declared.size) return;
  const kept = [...current.values()].filter(({ name }) => declared.has(name));
  const fresh = asVariables(
    state,
    changed.map(([, parameter]) => parameter),
  );
  const parameters = new Map([...kept, ...fresh].map(variable => [variable.name, variable]));
  dispatch(setFlowParameters([...parameters.values()]));
};
