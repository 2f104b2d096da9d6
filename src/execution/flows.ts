import { countFrom, type NamespaceMap, stringify } from '../model/page/index.ts';
import {
  importAndGetUserDefinedVariables,
  importFlowParametersFromFlow,
  ORDINAL_INDEX_LOOP_VARIABLE,
} from '../model/page/template/index.ts';
import type { Flow, FlowConfiguration, IterationConfiguration } from '../model/steps/index.ts';
import { importFlowSteps, type VornStep } from '../model/steps/script/index.ts';
import { Branches, isCondition, isUnmet } from './branches.ts';
import { type StepResult, StepStatus } from './contract.ts';
import { StepFailure } from './step-failure.ts';

export interface FlowRun {
  variables: NamespaceMap;
  perform(step: VornStep): Promise<StepResult>;
  /** Told of each step that ran. Its answer says whether the run goes on. */
  report(step: VornStep, result: StepResult): boolean;
  /** Of the test whose flows stand side by side: a shared one may lie between an IF and its END. */
  branches?: Branches;
}

/** Runs a flow as often as it is to be repeated. False: a step has ended the run. */
export async function runFlow(
  flow: Flow,
  configuration: FlowConfiguration | undefined,
  run: FlowRun,
): Promise<boolean> {
  const { variables, branches = new Branches() } = run;
  const steps = importFlowSteps(flow as never).filter(step => !step.isDisabled());
  importAndGetUserDefinedVariables(flow as never, variables);
  // Where its steps are passed over, they may hold the other end of a condition all the same.
  const repetitions = branches.isActive ? countRepetitions(configuration?.iterations, variables) : 1;
  for (let round = 1; round <= repetitions; round++) {
    variables[ORDINAL_INDEX_LOOP_VARIABLE.name] = { ...ORDINAL_INDEX_LOOP_VARIABLE, value: round };
    importFlowParametersFromFlow(variables, flow as never, configuration?.parameters);
    if (!(await runSteps(steps, run, branches))) return false;
  }
  return true;
}

async function runSteps(
  steps: VornStep[],
  { perform, report }: FlowRun,
  branches: Branches,
): Promise<boolean> {
  for (const step of steps) {
    const code = step.getActionCode();
    if (!branches.enter(code)) continue;
    const result = await perform(step);
    if (isCondition(code)) branches.decide(result.status === StepStatus.Passed);
    if (!report(step, result) && !isUnmet(step, result)) return false;
  }
  return true;
}

/** Once, unless it says otherwise. */
function countRepetitions(iterations: IterationConfiguration | undefined, variables: NamespaceMap): number {
  const { iteration_type, iteration_value } = iterations ?? {};
  if (!iteration_type || iteration_type === 'none') return 1;
  const value =
    iteration_type === 'variable'
      ? (variables[String(iteration_value)] ?? variables[`user.${iteration_value}`])?.value
      : iteration_value;
  if (iteration_type === 'list') return (Array.isArray(value) ? value : stringify(value).split(',')).length;
  const count = countFrom(value);
  if (count !== undefined) return count;
  throw new StepFailure(`How often the flow is to run cannot be told from "${iteration_value}".`);
}
