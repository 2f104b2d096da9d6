import {
  getLastStepForIndex,
  isDefaultFlow,
  isStepWithReusableFlow,
  type JourneyFlows,
  type StepIndex,
} from '../../../../model/steps/index.ts';
import { type ActionOf, FlowActionTypes } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import type { RecordingState } from '../recording-state.ts';
import type { expandOrContractFlow, moveFlowItem } from './actions.ts';
import { editable, ownStep, withNewStateVersion } from './edit.ts';
import {
  adjustIndexAfterMove,
  indexEqual,
  inSameFlowInstance,
  isChildOfFlow,
  lengthOfListAt,
  shiftIndex,
} from './positions.ts';
import { insertionIndex } from './recording.ts';
import {
  clearAllSelected,
  getFirstSelectedStepIndex,
  getSelectedStepCount,
  getSelectedStepIndices,
  select,
  withSelectionCleared,
} from './selection.ts';

/** Moves the selected steps of a state that is being edited to the target, in their order. */
function moveSelectedFlowItems(
  targetIndex: StepIndex,
  state: RecordingState,
  asSelection = false,
): RecordingState {
  const { flowSteps } = state;
  let target = targetIndex;
  let cursor = state.nextStepIndex;
  let count = getSelectedStepCount(state);
  for (let source = nextSource(state, target); source; source = nextSource(state, target)) {
    ownStep(flowSteps, source);
    const flowOfCursor = cursor.length > 1 ? flowSteps.steps[cursor[0]!] : undefined;
    const from = asInFlowOfCursor(flowSteps, source, cursor);
    const to = asInFlowOfCursor(flowSteps, asSelection ? target : inListBefore(source, target), cursor);
    flowSteps.moveStep(source, target, asSelection);
    const left = getSelectedStepCount(state);
    if (left >= count) {
      console.warn('Step not moved, aborting');
      break;
    }
    count = left;
    if (asSelection && indexEqual(source, target)) {
      // The step stands where it should; the steps after it go behind it.
      if (indexEqual(cursor, target)) cursor = shiftIndex(cursor, 1);
      target = shiftIndex(target, 1);
      continue;
    }
    cursor = indexEqual(cursor, from)
      ? shiftIndex(adjustIndexAfterMove(shiftIndex(cursor, -1), from, to), 1)
      : adjustIndexAfterMove(cursor, from, to);
    // Inside a flow it goes wherever the flow goes.
    if (flowOfCursor) cursor = [flowSteps.steps.indexOf(flowOfCursor), ...cursor.slice(1)];
    target = adjustIndexAfterMove(target, source, target);
  }
  const moved = { ...clearAllSelected(state), nextStepIndex: cursor };
  // Two inputs into one field become one step when they meet, and the list is shorter.
  return { ...moved, nextStepIndex: insertionIndex(moved) };
}

/** A step that moves alone has a target that counts without it; the cursor still counts with it. */
const inListBefore = (source: StepIndex, target: StepIndex): StepIndex =>
  inSameFlowInstance(source, target) && source.at(-1)! <= target.at(-1)! ? shiftIndex(target, 1) : target;

/** What moves in one use of a flow moves in all of them, also in the one where the cursor is. */
const asInFlowOfCursor = (flowSteps: JourneyFlows, index: StepIndex, cursor: StepIndex): StepIndex =>
  flowSteps.stepsAreInSameReusableFlow(index, cursor) ? [...cursor.slice(0, -1), index.at(-1)!] : index;

/** A step that is also reached through the target's use of its flow counts as standing there. */
function nextSource(state: RecordingState, target: StepIndex): StepIndex | undefined {
  const source = getFirstSelectedStepIndex(state);
  return source && state.flowSteps.stepsAreInSameReusableFlow(source, target)
    ? [...target.slice(0, -1), source.at(-1)!]
    : source;
}

const moveFlowItems: Reduction<RecordingState, ActionOf<typeof moveFlowItem>> = (
  state,
  { sourceIndex, targetIndex },
) => {
  const step = getLastStepForIndex(state.flowSteps, sourceIndex);
  if (!step) return state;
  const next = editable(state);
  if (!step.isSelected) select(clearAllSelected(next).flowSteps, sourceIndex);
  const moved = moveSelectedFlowItems(targetIndex, next, Boolean(step.isSelected));
  return withNewStateVersion({ ...moved, bulkEditSteps: { selectedCount: 0 } });
};

interface BoundaryMove {
  /** In the list of `list`, from the one position up to the other, which is left out. */
  list: StepIndex;
  from: number;
  to: number;
  target: StepIndex;
}

/** The steps that a boundary passes on its way to the target, and where they go. */
function boundaryMove(
  state: RecordingState,
  startOrEnd: 'start' | 'end',
  flowIndex: StepIndex,
  targetIndex: StepIndex,
): BoundaryMove | undefined {
  const flow = flowIndex.at(-1)!;
  const target = targetIndex.at(-1)!;
  const inside = [...flowIndex, 0];
  const length = lengthOfListAt(state, inside);
  if (isChildOfFlow(flowIndex, targetIndex)) {
    return startOrEnd === 'start'
      ? { list: inside, from: 0, to: target + 1, target: flowIndex }
      : { list: inside, from: target, to: length, target: shiftIndex(flowIndex, 1) };
  }
  if (!inSameFlowInstance(flowIndex, targetIndex)) return undefined;
  return startOrEnd === 'start'
    ? { list: flowIndex, from: target, to: flow, target: inside }
    : { list: flowIndex, from: flow + 1, to: target + 1, target: [...flowIndex, length] };
}

/** Flows hold no flows, and the steps of the service's ready-made ones are not the trainer's. */
function stepsCanBeAddedToFlow({ flowSteps }: RecordingState, flowIndex: StepIndex): boolean {
  const flow = getLastStepForIndex(flowSteps, flowIndex);
  return (
    isStepWithReusableFlow(flow) &&
    !isDefaultFlow(flow.flow) &&
    getSelectedStepIndices(flowSteps).every(
      index => !isStepWithReusableFlow(getLastStepForIndex(flowSteps, index)),
    )
  );
}

const expandContractFlow: Reduction<RecordingState, ActionOf<typeof expandOrContractFlow>> = (
  state,
  { startOrEnd, flowIndex, targetIndex },
) => {
  const flow = getLastStepForIndex(state.flowSteps, flowIndex);
  if (!isStepWithReusableFlow(flow)) return state;
  const next = clearAllSelected(editable(state));
  const move = boundaryMove(next, startOrEnd, flowIndex, targetIndex);
  if (move) {
    for (let position = move.from; position < move.to; position++) {
      select(next.flowSteps, [...move.list.slice(0, -1), position]);
    }
  }
  const isMoved = move && getFirstSelectedStepIndex(next) && stepsCanBeAddedToFlow(next, flowIndex);
  return withNewStateVersion(withSelectionCleared(isMoved ? moveSelectedFlowItems(move.target, next) : next));
};

export const moveCases: Record<string, Reduction<RecordingState>> = {
  [FlowActionTypes.MOVE_FLOW_ITEM]: moveFlowItems,
  [FlowActionTypes.EXPAND_CONTRACT_FLOW]: expandContractFlow,
};
