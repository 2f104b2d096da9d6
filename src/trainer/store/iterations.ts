import type { Phrase } from '../../model/page/index.ts';
import {
  countIterations,
  describeUnclearCount,
  type ExecuteFlowStep,
  getStepsForIndex,
  hasIterationCount,
  type IterationConfiguration,
  isStepWithReusableFlow,
  OUTSIDE_OF_FLOWS,
  type StepIndex,
} from '../../model/steps/index.ts';
import { getFlowSteps, getVariableCollections } from './selectors.ts';
import type { IterationContext } from './slices/replay.ts';
import type { RootState } from './state.ts';

/** Under this key an iteration context holds the iteration that runs, from 1. */
export const ORDINAL_CURRENT_LOOP_INDEX = 'ordinalCurrentLoopIndex';
export const LOOP_INDEX_INCREMENT = 1;

const contextOutsideOfFlows: IterationContext = { [ORDINAL_CURRENT_LOOP_INDEX]: OUTSIDE_OF_FLOWS };

/** The flow step at the index, or the one around it. */
const getFlowStepAround = (state: RootState, index: StepIndex): ExecuteFlowStep | undefined =>
  getStepsForIndex(getFlowSteps(state), index)
    .map(({ step }) => step)
    .findLast(isStepWithReusableFlow);

export const getIterationConfigurationForStep = (
  state: RootState,
  index: StepIndex,
): IterationConfiguration | undefined => getFlowStepAround(state, index)?.iterationConfig;

/** The flow around the index and which of its iterations runs; it has no context before the first. */
export function getIterationContextForStep(
  state: RootState,
  index: StepIndex,
): { step?: ExecuteFlowStep; iterationContext?: IterationContext } {
  const step = getFlowStepAround(state, index);
  if (!step) return { iterationContext: contextOutsideOfFlows };
  const contexts = state.replay.iterationContexts;
  return Object.hasOwn(contexts, step.instanceId)
    ? { step, iterationContext: contexts[step.instanceId]! }
    : { step };
}

const countAt = (state: RootState, index: StepIndex): number | undefined =>
  countIterations(
    getIterationConfigurationForStep(state, index),
    () => getVariableCollections(state, { flowStepIndex: index }).usableVariablesAsMap,
  );

/** The flow is to be passed over. */
export const runsNever = (state: RootState, index: StepIndex): boolean => countAt(state, index) === 0;

/** Why nobody can tell how often the flow is to run. */
export const getUnclearCount = (state: RootState, index: StepIndex): Phrase | undefined =>
  countAt(state, index) === undefined
    ? describeUnclearCount(getIterationConfigurationForStep(state, index))
    : undefined;

/** How often the flow around the index runs; nothing where that is not told by a whole number above 0. */
export function getTotalLoopCount(state: RootState, index: StepIndex): number | undefined {
  const configuration = getIterationConfigurationForStep(state, index);
  const isTold = configuration?.iteration_type === 'none' || hasIterationCount(configuration);
  return (isTold && countAt(state, index)) || undefined;
}

/**
 * Whether the iteration is to run, or after it whether another one follows. A flow whose count cannot be told has
 * failed; whoever goes on after that gets its steps once. 0 times is never.
 */
export function shouldContinueLoop(
  state: RootState,
  flowIndex: StepIndex,
  context: IterationContext,
  isAfterIteration: boolean,
): boolean {
  const total = countAt(state, flowIndex) ?? 1;
  const current = context[ORDINAL_CURRENT_LOOP_INDEX];
  return isAfterIteration ? current < total : current <= total;
}
