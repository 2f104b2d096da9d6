import { flowKey } from '../document/form-values.ts';
import { createEmptyApiFlow, createFlowInstance, createNewApiFlow } from '../document/new-flows.ts';
import { prepareFlowForEditing } from '../document/prepare.ts';
import type {
  ApiFlow,
  ApiFlowInstance,
  ApiTestFormValues,
  MultiSelectedStep,
  SelectedStep,
} from '../document/types.ts';
import {
  addFileReferences,
  byKey,
  newFlowLike,
  positionsOf,
  stepsOf,
  withOwnIds,
  withoutEmptyFlows,
  withPositions,
  withSteps,
} from './positions.ts';
import { positionsOfSelection, relocateSelectedStep } from './selection.ts';

export { isSelectedStepValid, relocateSelectedStep } from './selection.ts';

/** The operations work on copies: the values that they are given stay as they were. */

interface FlowPart {
  flow: ApiFlow;
  flowInstance: ApiFlowInstance;
}

/** Where an insertion writes what it makes. */
export interface FlowInsertion {
  /** A new API flow when absent. It is prepared for editing in place. */
  flow?: ApiFlow;
  /** `test.flows`. */
  flowKeys: string[];
  /** Position in the test. */
  flowIndex: number;
  flowInstances: ApiFlowInstance[];
  /** False: before the position instead of after it. */
  offset?: boolean;
  workspaceId: string | undefined;
  setFlow(key: string, flow: ApiFlow): void;
  setFlowKeys(keys: string[]): void;
  setFlowInstances(instances: ApiFlowInstance[]): void;
  setSelectedStep(selected: SelectedStep): void;
}

const part = (flow: ApiFlow): FlowPart | undefined =>
  stepsOf(flow).length ? { flow, flowInstance: createFlowInstance(flowKey(flow)) } : undefined;

const present = <Value>(values: (Value | undefined)[]): Value[] =>
  values.filter(value => value !== undefined) as Value[];

/**
 * Cuts before `start` and leaves out `dropped` steps. A part without steps is absent. Throws for a reusable flow.
 * With `staysWhole`, for a flow that runs elsewhere, too, both parts stand on their own.
 */
export function splitFlow(
  flow: ApiFlow,
  start: number,
  dropped = 0,
  staysWhole = false,
): { preSplit?: FlowPart; postSplit?: FlowPart } {
  if (flow.reusable) throw new Error('Cannot split a reusable flow');
  const steps = stepsOf(flow);
  const before = steps.slice(0, start);
  const after = steps.slice(start + dropped);
  const preSplit = part(staysWhole ? newFlowLike(flow, withOwnIds(before)) : withSteps(flow, before));
  const postSplit = part(newFlowLike(flow, staysWhole ? withOwnIds(after) : after));
  return { ...(preSplit && { preSplit }), ...(postSplit && { postSplit }) };
}

export function insertNewFlow(insertion: FlowInsertion): { createdFlowInstance: ApiFlowInstance } {
  const { flowKeys, flowIndex, flowInstances, offset = true } = insertion;
  const created = prepareInsertion(insertion);
  const position = flowIndex + (offset ? 1 : 0);
  insertion.setFlowKeys(flowKeys.toSpliced(position, 0, created.flowInstance.flowReferenceId));
  insertion.setFlowInstances(flowInstances.toSpliced(position, 0, created.flowInstance));
  insertion.setSelectedStep(firstStepOf(created, position));
  return { createdFlowInstance: created.flowInstance };
}

function prepareInsertion({ flow, workspaceId, setFlow }: FlowInsertion): FlowPart {
  const inserted = prepareFlowForEditing(flow ?? createNewApiFlow(workspaceId));
  setFlow(flowKey(inserted), inserted);
  return { flow: inserted, flowInstance: createFlowInstance(flowKey(inserted)) };
}

function firstStepOf({ flow }: FlowPart, flowIndex: number): SelectedStep {
  const stepId = stepsOf(flow)[0]?.id;
  if (!stepId) return { stepSelected: false };
  return { stepSelected: true, flowId: flowKey(flow), flowIndex, stepId, stepIndex: 0 };
}

/** Cuts the flow at the position before the step and puts the new one between the parts. */
export function insertFlowAtStep(
  insertion: FlowInsertion & { flows: Record<string, ApiFlow>; stepIndex: number },
): { createdFlowInstance: ApiFlowInstance } {
  const { flows, flowKeys, flowIndex, flowInstances, stepIndex } = insertion;
  const key = flowKeys[flowIndex]!;
  const flow = flows[key];
  if (!flow || stepIndex === stepsOf(flow).length) return insertNewFlow({ ...insertion, offset: true });
  const { preSplit, postSplit } = splitFlow(flow, stepIndex, 0, positionsOf(flowInstances, key) > 1);
  if (preSplit) insertion.setFlow(preSplit.flowInstance.flowReferenceId, preSplit.flow);
  const created = prepareInsertion(insertion);
  if (postSplit) insertion.setFlow(postSplit.flowInstance.flowReferenceId, postSplit.flow);
  const parts = present([preSplit?.flowInstance, created.flowInstance, postSplit?.flowInstance]);
  const instances = flowInstances.toSpliced(flowIndex, 1, ...parts);
  insertion.setFlowInstances(instances);
  insertion.setFlowKeys(instances.map(({ flowReferenceId }) => flowReferenceId));
  insertion.setSelectedStep(firstStepOf(created, instances.indexOf(created.flowInstance)));
  return { createdFlowInstance: created.flowInstance };
}

/** Flows that it empties leave the test, reusable ones aside. */
export function deleteSelectedSteps(
  steps: MultiSelectedStep[],
  values: ApiTestFormValues,
): ApiTestFormValues {
  const positions = positionsOfSelection(steps, values);
  const flows = { ...values.flows };
  for (const [key, indices] of positions) {
    const flow = flows[key]!;
    flows[key] = withSteps(
      flow,
      stepsOf(flow).filter((_, index) => !indices.includes(index)),
    );
  }
  return withoutEmptyFlows({ ...values, flows }, positions.keys());
}

/** One flow, not reusable, and an unbroken run of steps. */
export function canMoveToNewFlow(steps: MultiSelectedStep[], values: ApiTestFormValues): boolean {
  const [[key, indices] = ['', []], ...others] = positionsOfSelection(steps, values);
  if (others.length || !indices.length || values.flows[key]?.reusable) return false;
  return indices.at(-1)! - indices[0]! === indices.length - 1;
}

/** Throws where `canMoveToNewFlow` says no. The caller writes the values. */
export function moveSelectedStepsToNewFlow({
  steps,
  values,
  selectedStep,
  setSelectedStep,
  clearDefaultName,
}: {
  steps: MultiSelectedStep[];
  values: ApiTestFormValues;
  selectedStep: SelectedStep;
  setSelectedStep: (selected: SelectedStep) => void;
  clearDefaultName?: boolean;
}): { createdFlowInstance: ApiFlowInstance; updatedFormValues: ApiTestFormValues } {
  if (!canMoveToNewFlow(steps, values)) throw new Error('Bulk add steps to flow is not allowed');
  const [[key, indices]] = [...positionsOfSelection(steps, values)] as [[string, number[]]];
  const { test, flowInstances } = values;
  const flow = values.flows[key]!;
  const [start] = indices as [number];
  const runsElsewhere = positionsOf(flowInstances, key) > 1;
  const { preSplit, postSplit } = splitFlow(flow, start, indices.length, runsElsewhere);

  const moved = stepsOf(flow).slice(start, start + indices.length);
  const named = createNewApiFlow(
    test.workspace_id ?? test.organization_id ?? undefined,
    test.name ?? undefined,
  );
  const created = {
    ...newFlowLike(flow, runsElsewhere ? withOwnIds(moved) : moved),
    description: clearDefaultName ? '' : named.description!,
  };
  const createdFlowInstance = createFlowInstance(flowKey(created));

  const parts = present([preSplit?.flowInstance, createdFlowInstance, postSplit?.flowInstance]);
  const position = flowInstances.findIndex(({ flowReferenceId }) => flowReferenceId === key);
  const updatedFormValues = withPositions(values, flowInstances.toSpliced(position, 1, ...parts), {
    ...values.flows,
    ...byKey(created, preSplit?.flow, postSplit?.flow),
  });
  setSelectedStep(relocateSelectedStep(values, updatedFormValues, selectedStep));
  return { createdFlowInstance, updatedFormValues };
}

/** The same values where there is nothing to merge. */
export function mergeWithPreviousFlow(flowIndex: number, values: ApiTestFormValues): ApiTestFormValues {
  const { flows, flowInstances } = values;
  const previous = flowInstances[flowIndex - 1];
  const current = flowInstances[flowIndex];
  const into = previous && flows[previous.flowReferenceId];
  const from = current && flows[current.flowReferenceId];
  if (!into || !from || into.reusable || from.reusable) return values;

  // What another position runs as well stays as it is, and this one gets steps of its own.
  const others = flowInstances.filter(instance => instance !== previous && instance !== current);
  const [intoKey, fromKey] = [previous.flowReferenceId, current.flowReferenceId];
  const own = positionsOf(others, intoKey) ? newFlowLike(into, withOwnIds(stepsOf(into))) : into;
  const isShared = intoKey === fromKey || positionsOf(others, fromKey) > 0;
  const added = isShared ? withOwnIds(stepsOf(from)) : stepsOf(from);
  const merged = addFileReferences(withSteps(own, [...stepsOf(own), ...added]), from);

  const { [fromKey]: _, ...withoutFrom } = flows;
  const kept = isShared ? flows : withoutFrom;
  const instances = flowInstances.toSpliced(flowIndex - 1, 2, {
    ...previous,
    flowReferenceId: flowKey(merged),
  });
  return withPositions(values, instances, { ...kept, ...byKey(merged) });
}

/** A flow for a step that is to stand alone. */
export const emptyFlowFor = ({ test }: ApiTestFormValues): ApiFlow =>
  prepareFlowForEditing(createEmptyApiFlow(test.workspace_id ?? test.organization_id ?? undefined));
