import type { ApiTestFormValues, SelectedStep, StepLocation } from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';

/** Where a dragged step is dropped: above the step of that index, or into a new flow. */
export type DropTarget =
  | { flowInstanceId: string; stepIndex: number; afterFlow?: false; testStart?: false }
  | { flowInstanceId: string; afterFlow: true }
  | { testStart: true };

/** The same values when the step is dropped where it was. `handleStepDragEnd` of the step list writes the result. */
export function moveStep(
  _step: StepLocation,
  _target: DropTarget,
  _values: ApiTestFormValues,
  _selected: SelectedStep,
): { values: ApiTestFormValues; selected: SelectedStep } {
  return unbuilt('moveStep');
}

/** Moves a flow's position to another place in the test; `toIndex` counts the positions as they are before. */
export function moveFlow(
  _flowIndex: number,
  _toIndex: number,
  _values: ApiTestFormValues,
  _selected: SelectedStep,
): { values: ApiTestFormValues; selected: SelectedStep } {
  return unbuilt('moveFlow');
}

/** One step of the list; the flow leaves the test with its last step, unless it is reusable. */
export function deleteStep(
  _flowIndex: number,
  _stepIndex: number,
  _values: ApiTestFormValues,
): ApiTestFormValues {
  return unbuilt('deleteStep');
}
