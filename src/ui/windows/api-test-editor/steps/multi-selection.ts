/*
 * Computes the next selection from the present one and a click, without changing its input. A
 * click on a selected step removes it, and the result then has no last step for a later range to
 * start from.
 */
import type {
  ApiTestFormValues,
  MultiSelectedStep,
  MultiSelection,
  StepLocation,
} from '../../../../api-tests/document/types.ts';

/** What a click on a step's box makes of the selection; with the shift key, everything since the last one. */
export function toggleStep(
  { selectedSteps, lastSelectedStep }: MultiSelection,
  step: StepLocation,
  withShift: boolean,
  values: Pick<ApiTestFormValues, 'test' | 'flows'>,
): MultiSelection {
  const { flowId, stepId, stepIndex } = step;
  if (selectedSteps.some(selected => selected.stepId === stepId)) {
    return { selectedSteps: selectedSteps.filter(selected => selected.stepId !== stepId) };
  }
  const added =
    withShift && lastSelectedStep
      ? stepsBetween(lastSelectedStep, step, values)
      : [{ flowId, stepId, stepIndex }];
  // Keeps the first entry for each step id, so a range over steps already selected adds no
  // duplicates; add returns the set, which is truthy.
  const known = new Set<string>();
  return {
    selectedSteps: [...selectedSteps, ...added].filter(({ stepId: id }) => !known.has(id) && known.add(id)),
    lastSelectedStep: step,
  };
}

function stepsBetween(
  one: StepLocation,
  other: StepLocation,
  { test, flows }: Pick<ApiTestFormValues, 'test' | 'flows'>,
): MultiSelectedStep[] {
  const [first, last] = [one, other].sort(
    (a, b) => a.flowIndex - b.flowIndex || a.stepIndex - b.stepIndex,
  ) as [StepLocation, StepLocation];
  return (test.flows ?? []).slice(first.flowIndex, last.flowIndex + 1).flatMap((flowId, at) => {
    const flowIndex = first.flowIndex + at;
    const items = flows[flowId]?.api_steps?.item ?? [];
    // From flow 0, step 2 to flow 2, step 1, this takes flow 0 from step 2 on, all of flow 1, and
    // steps 0 and 1 of flow 2.
    const from = flowIndex === first.flowIndex ? first.stepIndex : 0;
    const to = flowIndex === last.flowIndex ? last.stepIndex : items.length - 1;
    return items
      .slice(from, to + 1)
      .map(({ id }, index) => ({ flowId, stepId: id ?? '', stepIndex: from + index }));
  });
}
