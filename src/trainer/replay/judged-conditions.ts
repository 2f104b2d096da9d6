import { getLastStepForIndex, type StepIndex, type TrainerStep } from '../../model/steps/index.ts';
import { getFlowSteps, getNextStepIndex } from '../store/selectors.ts';
import type { RootState } from '../store/state.ts';
import type { ConditionalStateStack } from './conditional-state.ts';

/** What runs had judged where they ended: one that goes on from there leaves out the same branches. */
const judgedAt = new WeakMap<StepIndex, ConditionalStateStack>();

/** The same by the next step, for a cursor that has another place since steps elsewhere were deleted. */
let last: { stack: ConditionalStateStack; next: TrainerStep | undefined } | undefined;

const nextStep = (state: RootState) => getLastStepForIndex(getFlowSteps(state), getNextStepIndex(state));

export function keepJudgedConditions(state: RootState, stack: ConditionalStateStack): void {
  judgedAt.set(getNextStepIndex(state), stack);
  last = { stack, next: nextStep(state) };
}

export function takeJudgedConditions(state: RootState): ConditionalStateStack | undefined {
  const cursor = getNextStepIndex(state);
  const stack = judgedAt.get(cursor) ?? (last?.next === nextStep(state) ? last?.stack : undefined);
  judgedAt.delete(cursor);
  last = undefined;
  return stack;
}

/** The user has moved the cursor: a run begins anew there. */
export function forgetLastConditions(): void {
  last = undefined;
}
