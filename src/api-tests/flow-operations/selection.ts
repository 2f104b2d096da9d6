import type { ApiTestFormValues, MultiSelectedStep, SelectedStep } from '../document/types.ts';
import { stepsOf } from './positions.ts';

/** The selection that names the same request in the new values. */
export function relocateSelectedStep(
  before: ApiTestFormValues,
  after: ApiTestFormValues,
  selected: SelectedStep,
): SelectedStep {
  if (!selected.stepSelected) return selected;
  const { flowId, flowIndex, stepId } = selected;
  const at = (position: number): SelectedStep | undefined => {
    const key = after.flowInstances[position]?.flowReferenceId ?? '';
    const stepIndex = stepsOf(after.flows[key]).findIndex(({ id }) => id === stepId);
    return stepIndex < 0
      ? undefined
      : { stepSelected: true, flowId: key, flowIndex: position, stepId, stepIndex };
  };
  const instanceId = before.flowInstances[flowIndex]?.id;
  const same = at(after.flowInstances.findIndex(({ id }) => id === instanceId));
  if (same) return same;
  if (before.flows[flowId]?.reusable) return { stepSelected: false };
  for (const position of after.flowInstances.keys()) {
    const found = at(position);
    if (found) return found;
  }
  return { stepSelected: false };
}

/** For hosts that keep a selection while the test changes. */
export function isSelectedStepValid(selected: SelectedStep, values: ApiTestFormValues): boolean {
  const fault = selected.stepSelected && faultOf(selected, values);
  if (fault) console.warn(fault);
  return !fault;
}

function faultOf(
  selected: SelectedStep & { stepSelected: true },
  { flows, flowInstances }: ApiTestFormValues,
): string | undefined {
  const instance = flowInstances[selected.flowIndex];
  if (!instance) return 'No flow instance found for selected step';
  if (selected.flowId !== instance.flowReferenceId) {
    return 'Selected step flow ID does not match flow instance reference ID';
  }
  const steps = flows[selected.flowId]?.api_steps?.item;
  if (!steps?.length) return 'Flow has no steps';
  return steps[selected.stepIndex]?.id === selected.stepId
    ? undefined
    : 'Selected step ID does not match flow step ID';
}

/** Where the steps stand now, by flow and in ascending order: the list may have changed since they were chosen. */
export function positionsOfSelection(
  steps: MultiSelectedStep[],
  { flows }: Pick<ApiTestFormValues, 'flows'>,
): Map<string, number[]> {
  const positions = new Map<string, Set<number>>();
  for (const { flowId, stepId, stepIndex } of steps) {
    const items = stepsOf(flows[flowId]);
    const index = stepId ? items.findIndex(({ id }) => id === stepId) : stepIndex;
    if (!items[index]) continue;
    positions.set(flowId, (positions.get(flowId) ?? new Set()).add(index));
  }
  return new Map([...positions].map(([key, indices]) => [key, [...indices].sort((a, b) => a - b)]));
}
