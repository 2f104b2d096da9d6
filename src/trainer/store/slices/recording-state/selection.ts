import {
  flowKeyOf,
  getLastStepForIndex,
  getStepsForFlow,
  isStepWithReusableFlow,
  type JourneyFlows,
  type StepIndex,
  type StepTree,
  type TrainerStep,
} from '../../../../model/steps/index.ts';
import type { ActionOf } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import {
  type deSelectStepForBulkAction,
  RecordingActionTypes,
  type selectStepForBulkAction,
} from './actions.ts';
import { editable, ownStep } from './edit.ts';
import { incrementSingleStepIndex, indexLessThanOrEqualTo, type WithFlowSteps } from './positions.ts';

/** Every step with its position, flow steps and the steps inside them too, in the order of the step list. */
export function walkSteps(tree: StepTree): { step: TrainerStep; index: StepIndex }[] {
  const walk = (steps: readonly TrainerStep[], above: StepIndex): { step: TrainerStep; index: StepIndex }[] =>
    steps.flatMap((step, position) => {
      const index = [...above, position];
      return isStepWithReusableFlow(step)
        ? [{ step, index }, ...walk(getStepsForFlow(tree, flowKeyOf(step)), index)]
        : { step, index };
    });
  return walk(tree.steps, []);
}

export const getSelectedStepIndices = (flowSteps: StepTree): StepIndex[] =>
  walkSteps(flowSteps).flatMap(({ step, index }) => (step.isSelected ? [index] : []));

export const getFirstSelectedStepIndex = ({ flowSteps }: WithFlowSteps): StepIndex | undefined =>
  getSelectedStepIndices(flowSteps)[0];

export const getSelectedStepCount = ({ flowSteps }: WithFlowSteps): number =>
  getSelectedStepIndices(flowSteps).length;

/** For a state that is being edited. */
export function clearAllSelected<State extends { flowSteps: JourneyFlows }>(state: State): State {
  for (const index of getSelectedStepIndices(state.flowSteps)) select(state.flowSteps, index, false);
  return state;
}

export function select(flowSteps: JourneyFlows, index: StepIndex, isSelected = true): void {
  if (Boolean(getLastStepForIndex(flowSteps, index)?.isSelected) === isSelected) return;
  const step = ownStep(flowSteps, index);
  if (step) step.isSelected = isSelected;
}

export const withSelectionCleared = (state: RecordingState): RecordingState => ({
  ...clearAllSelected(state),
  bulkEditSteps: { selectedCount: 0 },
});

export const withSelectionCounted = (state: RecordingState): RecordingState => ({
  ...state,
  bulkEditSteps: { ...state.bulkEditSteps, selectedCount: getSelectedStepCount(state) },
});

/** With Shift, also what lies between the step selected last and this one. */
const selectSteps: Reduction<RecordingState, ActionOf<typeof selectStepForBulkAction>> = (
  state,
  { stepIndex, shiftKey },
) => {
  if (!getLastStepForIndex(state.flowSteps, stepIndex)) return state;
  const next = editable(state);
  select(next.flowSteps, stepIndex);
  const { lastSelected } = state.bulkEditSteps;
  if (shiftKey && lastSelected) selectBetween(next, lastSelected, stepIndex);
  next.bulkEditSteps = { selectedCount: getSelectedStepCount(next), lastSelected: stepIndex };
  return next;
};

/** Flow steps are left out, but the walk goes through expanded ones. */
function selectBetween(state: RecordingState, anchor: StepIndex, stepIndex: StepIndex): void {
  const isDown = indexLessThanOrEqualTo(anchor, stepIndex);
  const [from, to] = isDown ? [anchor, stepIndex] : [stepIndex, anchor];
  const next = (at: StepIndex) => incrementSingleStepIndex(state, at);
  const end = state.flowSteps.steps.length;
  for (let at = next(from); indexLessThanOrEqualTo(at, to) && at[0]! < end; at = next(at)) {
    const step = getLastStepForIndex(state.flowSteps, at);
    if (step && !isStepWithReusableFlow(step)) select(state.flowSteps, at);
  }
}

const deselectStep: Reduction<RecordingState, ActionOf<typeof deSelectStepForBulkAction>> = (
  state,
  { stepIndex },
) => {
  if (!getLastStepForIndex(state.flowSteps, stepIndex)?.isSelected) return state;
  const next = editable(state);
  select(next.flowSteps, stepIndex, false);
  return withSelectionCounted(next);
};

/** The test's own list, each flow as a whole: what is done with them leaves shared flows as they are. */
const selectAll: Reduction<RecordingState> = state => {
  const next = withSelectionCleared(editable(state));
  for (const position of next.flowSteps.steps.keys()) select(next.flowSteps, [position]);
  return withSelectionCounted(next);
};

export const selectionCases: Record<string, Reduction<RecordingState>> = {
  [RecordingActionTypes.SELECT_ALL_STEPS]: selectAll,
  [RecordingActionTypes.SELECT_STEP_FOR_BULK_ACTION]: selectSteps,
  [RecordingActionTypes.DESELECT_STEP_FOR_BULK_ACTION]: deselectStep,
  [RecordingActionTypes.CLEAR_ALL_SELECTED_STEPS]: state =>
    getSelectedStepCount(state) || state.bulkEditSteps.lastSelected
      ? withSelectionCleared(editable(state))
      : state,
};
