import { flattenVariables, ownMember } from '../../page/index.ts';
import { safelyGeneratePatternPreview } from '../../page/template/index.ts';
import {
  type ExecuteFlowStep,
  FIELD__FLOW_PARAMETERS,
  type FlowConfiguration,
  isStepWithReusableFlow,
} from '../kinds/execute-flow.ts';
import type { StepIndex } from '../step-index.ts';
import { getStepsForIndex, type StepTree } from './step-tree.ts';

/** The trainer store's state, as far as the parameters of flows depend on it. */
interface FlowParameterState {
  recordingState: { present: { flowSteps: StepTree } };
  variables: { present: { variables?: unknown } };
}

export interface FlowParameter {
  name: string;
  defaultValue?: string | undefined;
  /** What this use of the flow gives to the parameter; empty for the default. */
  overrideValue?: string;
}

interface ResolvedFlowParameter {
  name: string;
  value: string;
}

function innermostFlowStep(state: FlowParameterState, index: StepIndex): ExecuteFlowStep | undefined {
  const path = getStepsForIndex(state.recordingState.present.flowSteps, index);
  return path.map(entry => entry.step).findLast(isStepWithReusableFlow) as ExecuteFlowStep | undefined;
}

function parametersOf(step: ExecuteFlowStep | undefined): FlowParameter[] {
  return (step?.flow?.parameters ?? []).map(({ name, default_value }) => ({
    name,
    defaultValue: default_value ?? undefined,
  }));
}

/** The parameters of a flow with what this use of it gives to them. */
export function withOverrides(step: ExecuteFlowStep | undefined): FlowParameter[] {
  const overrides = step?.flowConfiguration?.[FIELD__FLOW_PARAMETERS] ?? {};
  return parametersOf(step).map(parameter => {
    return { ...parameter, overrideValue: String(ownMember(overrides, parameter.name) ?? '') };
  });
}

/** For hosts that show the parameters themselves, like the next one. */
export function getFlowParametersForStep(state: FlowParameterState, index: StepIndex): FlowParameter[] {
  return parametersOf(innermostFlowStep(state, index));
}

export function getFlowConfigurationForStep(
  state: FlowParameterState,
  index: StepIndex,
): FlowConfiguration | undefined {
  return innermostFlowStep(state, index)?.flowConfiguration;
}

export function getFlowParametersWithOverrides(state: FlowParameterState, index: StepIndex): FlowParameter[] {
  return withOverrides(innermostFlowStep(state, index));
}

/** An override that comes to nothing leaves the default in force. */
export function resolveFlowParameters(
  state: FlowParameterState,
  parameters: FlowParameter[],
): ResolvedFlowParameter[] {
  const variables = flattenVariables(state.variables.present.variables);
  return parameters.map(({ name, defaultValue = '', overrideValue }) => ({
    name,
    value:
      (overrideValue && safelyGeneratePatternPreview(overrideValue, variables)) ||
      safelyGeneratePatternPreview(defaultValue, variables),
  }));
}

/** For hosts that show the parameters themselves. */
export function getResolvedFlowParameters(
  state: FlowParameterState,
  index: StepIndex,
): ResolvedFlowParameter[] {
  return resolveFlowParameters(state, getFlowParametersWithOverrides(state, index));
}

/** For every use of a flow that declares parameters, by the `instanceId` of its step. For hosts that run flows. */
export function getResolvedFlowParametersMap(
  state: FlowParameterState,
): Record<string, ResolvedFlowParameter[]> {
  const flowSteps = state.recordingState.present.flowSteps.steps.filter(isStepWithReusableFlow);
  return Object.fromEntries(
    flowSteps
      .filter(step => step.flow?.parameters?.length)
      .map(step => [step.instanceId, resolveFlowParameters(state, withOverrides(step))]),
  );
}
