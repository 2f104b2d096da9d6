import type {
  ApiFlow,
  ApiFlowInstance,
  ApiTestFormValues,
  MultiSelectedStep,
  SelectedStep,
} from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';

/** These work on copies: the values that they are given stay as they were. */

export interface FlowPart {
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

/** Cuts before `start` and leaves out `dropped` steps. A part without steps is absent. Throws for a reusable flow. */
export function splitFlow(
  _flow: ApiFlow,
  _start: number,
  _dropped = 0,
): { preSplit?: FlowPart; postSplit?: FlowPart } {
  return unbuilt('splitFlow');
}

export function insertNewFlow(_insertion: FlowInsertion): { createdFlowInstance: ApiFlowInstance } {
  return unbuilt('insertNewFlow');
}

/** Cuts the flow at the position before the step and puts the new one between the parts. */
export function insertFlowAtStep(
  _insertion: FlowInsertion & { flows: Record<string, ApiFlow>; stepIndex: number },
): { createdFlowInstance: ApiFlowInstance } {
  return unbuilt('insertFlowAtStep');
}

/** Flows that it empties leave the test, reusable ones aside. */
export function deleteSelectedSteps(
  _steps: MultiSelectedStep[],
  _values: ApiTestFormValues,
): ApiTestFormValues {
  return unbuilt('deleteSelectedSteps');
}

/** One flow, not reusable, and an unbroken run of steps. */
export function canMoveToNewFlow(_steps: MultiSelectedStep[], _values: ApiTestFormValues): boolean {
  return unbuilt('canMoveToNewFlow');
}

/** Throws where `canMoveToNewFlow` says no. The caller writes the values. */
export function moveSelectedStepsToNewFlow(_move: {
  steps: MultiSelectedStep[];
  values: ApiTestFormValues;
  selectedStep: SelectedStep;
  setSelectedStep: (selected: SelectedStep) => void;
  clearDefaultName?: boolean;
}): { createdFlowInstance: ApiFlowInstance; updatedFormValues: ApiTestFormValues } {
  return unbuilt('moveSelectedStepsToNewFlow');
}

/** The same values where there is nothing to merge. */
export function mergeWithPreviousFlow(_flowIndex: number, _values: ApiTestFormValues): ApiTestFormValues {
  return unbuilt('mergeWithPreviousFlow');
}

/** The selection that names the same request in the new values. */
export function relocateSelectedStep(
  _before: ApiTestFormValues,
  _after: ApiTestFormValues,
  _selected: SelectedStep,
): SelectedStep {
  return unbuilt('relocateSelectedStep');
}

export function isSelectedStepValid(_selected: SelectedStep, _values: ApiTestFormValues): boolean {
  return unbuilt('isSelectedStepValid');
}
