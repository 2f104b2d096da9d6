import { flowKey } from '../document/form-values.ts';
import { createFlowInstance } from '../document/new-flows.ts';
import type { ApiTestFormValues, PostmanItem, SelectedStep, StepLocation } from '../document/types.ts';
import { deleteSelectedSteps, emptyFlowFor } from './flow-operations.ts';
import {
  addFileReferences,
  byKey,
  stepsOf,
  withoutEmptyFlows,
  withPositions,
  withSteps,
} from './positions.ts';
import { relocateSelectedStep } from './selection.ts';

/** Where a dragged step is dropped: above the step of that index, or into a new flow. */
export type DropTarget =
  | { flowInstanceId: string; stepIndex: number; afterFlow?: false; testStart?: false }
  | { flowInstanceId: string; afterFlow: true }
  | { testStart: true };

export interface Moved {
  values: ApiTestFormValues;
  selected: SelectedStep;
}

/** The same values when the step is dropped where it was. `handleStepDragEnd` of the step list writes the result. */
export function moveStep(
  step: StepLocation,
  target: DropTarget,
  values: ApiTestFormValues,
  selected: SelectedStep,
): Moved {
  const after = valuesAfterMove(step, target, values);
  return { values: after, selected: relocateSelectedStep(values, after, selected) };
}

function valuesAfterMove(
  step: StepLocation,
  target: DropTarget,
  values: ApiTestFormValues,
): ApiTestFormValues {
  const { flows, flowInstances } = values;
  const source = flows[step.flowId];
  const steps = stepsOf(source);
  const from = steps.findIndex(({ id }) => id === step.stepId);
  const item = steps[from];
  if (!source || !item) return values;
  const rest = steps.toSpliced(from, 1);

  if ('stepIndex' in target) {
    const key = flowInstances.find(({ id }) => id === target.flowInstanceId)?.flowReferenceId;
    const into = key === undefined ? undefined : flows[key];
    if (key === undefined || !into) return values;
    if (key === step.flowId) {
      const to = target.stepIndex > from ? target.stepIndex - 1 : target.stepIndex;
      if (to === from) return values;
      return { ...values, flows: { ...flows, [key]: withSteps(source, rest.toSpliced(to, 0, item)) } };
    }
    const filled = withSteps(into, stepsOf(into).toSpliced(target.stepIndex, 0, item));
    const changed = { [step.flowId]: withSteps(source, rest), [key]: addFileReferences(filled, source) };
    return withoutEmptyFlows({ ...values, flows: { ...flows, ...changed } }, [step.flowId]);
  }

  const created = addFileReferences(withSteps(emptyFlowFor(values), [item] as PostmanItem[]), source);
  const position =
    'testStart' in target ? 0 : flowInstances.findIndex(({ id }) => id === target.flowInstanceId) + 1;
  const instances = flowInstances.toSpliced(position, 0, createFlowInstance(flowKey(created)));
  const changed = { ...flows, [step.flowId]: withSteps(source, rest), ...byKey(created) };
  return withoutEmptyFlows(withPositions(values, instances, changed), [step.flowId]);
}

/** Moves a flow's position to another place in the test; `toIndex` counts the positions as they are before. */
export function moveFlow(
  flowIndex: number,
  toIndex: number,
  values: ApiTestFormValues,
  selected: SelectedStep,
): Moved {
  const instance = values.flowInstances[flowIndex];
  const to = toIndex > flowIndex ? toIndex - 1 : toIndex;
  if (!instance || to === flowIndex) return { values, selected };
  const after = withPositions(
    values,
    values.flowInstances.toSpliced(flowIndex, 1).toSpliced(to, 0, instance),
  );
  return { values: after, selected: relocateSelectedStep(values, after, selected) };
}

/** One step of the list; the flow leaves the test with its last step, unless it is reusable. */
export function deleteStep(
  flowIndex: number,
  stepIndex: number,
  values: ApiTestFormValues,
): ApiTestFormValues {
  const flowId = values.flowInstances[flowIndex]?.flowReferenceId ?? '';
  return deleteSelectedSteps([{ flowId, stepId: '', stepIndex }], values);
}
