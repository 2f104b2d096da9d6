import type { Flow } from '../flow.ts';
import { getSnippetIdsFromFlows } from '../script/index.ts';
import { UTIL_STEP_TYPES } from '../step-type.ts';
import type { StepAnnotations, TrainerStep } from '../trainer-step.ts';

/** The notes on a flow's steps by position; steps that only stand for structure take none. */
export function getStepAnnotations(steps: readonly TrainerStep[]): Record<number, StepAnnotations> {
  return Object.fromEntries(
    steps
      .filter(step => !UTIL_STEP_TYPES.includes(step.stepType))
      .flatMap(({ annotations }, position) => (annotations ? [[position, annotations]] : [])),
  );
}

/** The reusable snippets that the flows of the given items run. */
export function extractSnippetIds(items: readonly { flow?: Flow | null }[]): string[] {
  return getSnippetIdsFromFlows(items.flatMap(({ flow }) => (flow ? [flow] : [])));
}
