import { setImmediate } from 'node:timers/promises';
import { type NamespaceMap, type Phrase, quoted, say } from '../../model/page/index.ts';
import {
  FLOW_PARAMETER_NAME_PREFIX,
  importAndGetUserDefinedVariables,
  importFlowParametersFromFlow,
  ORDINAL_INDEX_LOOP_VARIABLE,
} from '../../model/page/template/index.ts';
import {
  countIterations,
  describeIdleFlow,
  describeUnclearCount,
  type Flow,
  type FlowConfiguration,
  type IterationConfiguration,
  OUTSIDE_OF_FLOWS,
} from '../../model/steps/index.ts';
import { importFlowSteps, type VornStep } from '../../model/steps/script/index.ts';
import { type StepResult, StepStatus } from '../contract.ts';
import { StepFailure } from '../step-failure.ts';
import { Branches, isCondition, isUnmet } from './branches.ts';

export interface FlowRun {
  variables: NamespaceMap;
  perform(step: VornStep): Promise<StepResult>;
  /** Told of each step that ran. Its answer says whether the run goes on. */
  report(step: VornStep, result: StepResult): boolean;
  /** Of the test whose flows stand side by side: a shared one may lie between an IF and its END. */
  branches?: Branches;
  /** Told why nothing of a flow ran that the run has come to, or what did not reach it. */
  passOver?(reason: Phrase): void;
}

/** Runs a shared flow as often as it is to be repeated. False: a step has ended the run. */
export async function runFlow(
  flow: Flow,
  configuration: FlowConfiguration | undefined,
  run: FlowRun,
): Promise<boolean> {
  const { variables, branches = new Branches() } = run;
  const steps = stepsOf(flow, variables);
  // Where its steps are passed over, they may hold the other end of a condition all the same.
  const isReached = branches.isActive;
  const repetitions = isReached ? countRepetitions(configuration?.iterations, variables) : 1;
  const around = variables[ORDINAL_INDEX_LOOP_VARIABLE.name]?.value ?? OUTSIDE_OF_FLOWS;
  let hasRun = false;
  const perform = (step: VornStep) => {
    hasRun = true;
    return run.perform(step);
  };
  const takeParametersBack = rememberParameters(flow, variables);
  for (const name of isReached ? givenInVain(flow, configuration) : [])
    run.passOver?.(say`It has no parameter ${quoted(name)} any more, for which the test has a value.`);
  try {
    // Where no step has run, none will the next time: nobody else would get a turn until the last of them.
    for (let round = 1; round <= repetitions && (hasRun || round === 1); round++) {
      tellIteration(variables, round);
      importFlowParametersFromFlow(variables, flow as never, configuration?.parameters);
      if (!(await runSteps(steps, { ...run, perform }, branches))) return false;
      // Some steps wait for nothing. Whoever wants to stop the run has to be heard.
      await setImmediate();
    }
  } finally {
    takeParametersBack();
  }
  tellIteration(variables, around);
  if (isReached && !hasRun) run.passOver?.(describeIdleFlow(repetitions));
  return true;
}

/** Values for parameters that somebody has taken from the flow, or renamed, since the test was saved. */
function givenInVain({ parameters }: Flow, { parameters: given = {} }: FlowConfiguration = {}): string[] {
  const known = (parameters ?? []).map(({ name }) => name);
  return Object.keys(given).filter(name => given[name] && !known.includes(name));
}

/** Parameters exist for the flow's own steps; a flow around it may have some of the same names. */
function rememberParameters({ parameters }: Flow, variables: NamespaceMap): () => void {
  const before = (parameters ?? []).map(({ name }) => {
    const variable = FLOW_PARAMETER_NAME_PREFIX + name;
    return [variable, variables[variable]] as const;
  });
  return () => {
    for (const [variable, value] of before) {
      if (value === undefined) delete variables[variable];
      else variables[variable] = value;
    }
  };
}

/** Runs the test's own steps that stand before, between or after its shared flows. False: a step has ended the run. */
export function runOwnFlow(flow: Flow, run: FlowRun): Promise<boolean> {
  const { variables, branches = new Branches() } = run;
  const steps = stepsOf(flow, variables);
  tellIteration(variables, OUTSIDE_OF_FLOWS);
  importFlowParametersFromFlow(variables, flow as never);
  return runSteps(steps, run, branches);
}

function stepsOf(flow: Flow, variables: NamespaceMap): VornStep[] {
  importAndGetUserDefinedVariables(flow as never, variables);
  return importFlowSteps(flow as never).filter(step => !step.isDisabled());
}

function tellIteration(variables: NamespaceMap, value: unknown): void {
  variables[ORDINAL_INDEX_LOOP_VARIABLE.name] = { ...ORDINAL_INDEX_LOOP_VARIABLE, value };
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

function countRepetitions(iterations: IterationConfiguration | undefined, variables: NamespaceMap): number {
  const count = countIterations(iterations, () => variables as never);
  if (count !== undefined) return count;
  throw new StepFailure(describeUnclearCount(iterations));
}
