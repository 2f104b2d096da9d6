import {
  compareIndices,
  getLastStepForIndex,
  getStepsForIndex,
  indexEqual,
  inSameFlowInstance,
  isDefaultFlow,
  isStepWithReusableFlow,
  type JourneyFlows,
  type StepIndex,
} from '../../../model/steps/index.ts';
import type { BackgroundRequest, StoreAction } from '../../../trainer/store/action.ts';
import { goToStep } from '../../../trainer/store/requests/replay.ts';
import { expandOrContractFlow, moveStep } from '../../../trainer/store/slices/recording-state/actions.ts';
import {
  isChildOfFlow,
  isExpandedFlow,
  lengthOfListAt,
  shiftIndex,
} from '../../../trainer/store/slices/recording-state/positions.ts';
import type { StepRow } from './step-rows.ts';

/** What can be dragged in the step list. */
export enum StepListItemType {
  STEP = 'step',
  CURSOR = 'cursor',
  /** The heading of a flow: all of it moves. */
  START_FLOW = 'start_flow',
  /** The edges of an open flow, which take steps in or let them out. */
  START_EDGE = 'start_edge',
  END_FLOW = 'end_flow',
}
const Type = StepListItemType;

export interface StepDragItem {
  type: StepListItemType;
  /** The row that the pointer is over. */
  stepIndex: StepIndex;
  /** Of the row, or the position of the cursor, when the drag began. */
  originalIndex: StepIndex;
}

/** Where the pointer is: over a row, or over the cursor between two of them. */
export interface DropPlace {
  kind: StepRow['kind'] | 'cursor';
  stepIndex: StepIndex;
}

export interface Drop {
  /** The side of the place on which the item lands, and on which the list shows a bar. */
  side: 'above' | 'below';
  action: StoreAction | BackgroundRequest;
}

/** What a drop does; nothing where it is not accepted. The bar and the landing place come from the same position. */
export function planDrop(flowSteps: JourneyFlows, item: StepDragItem, place: DropPlace): Drop | undefined {
  const isDown = compareIndices(heightOf(place), heightOf(item)) > 0;
  const side = isDown ? 'below' : 'above';
  const position = positionBeside(flowSteps, place, isDown);
  const isOwnPlace = item.type !== Type.CURSOR && indexEqual(place.stepIndex, item.originalIndex);
  if (isOwnPlace && place.kind !== 'cursor') return undefined;

  if (item.type === Type.CURSOR) return { side, action: goToStep(position, true) };
  if (item.type === Type.START_EDGE || item.type === Type.END_FLOW) {
    const action = place.kind === 'test_step' ? moveBoundary(flowSteps, item, place.stepIndex) : undefined;
    return action && { side, action };
  }
  if (!canStandAt(flowSteps, item, position)) return undefined;
  return { side, action: moveTo(flowSteps, item.originalIndex, position) };
}

/** Where a thing stands in the list: the end of a flow comes after all that is in the flow. */
function heightOf(thing: StepDragItem | DropPlace): StepIndex {
  const index = 'originalIndex' in thing ? thing.originalIndex : thing.stepIndex;
  const isEnd = 'type' in thing ? thing.type === Type.END_FLOW : thing.kind === 'end_flow';
  if (isEnd) return [...index, Number.POSITIVE_INFINITY];
  // The cursor stands above the row that has its index.
  const isCursor = 'type' in thing ? thing.type === Type.CURSOR : thing.kind === 'cursor';
  return isCursor ? [...index.slice(0, -1), index.at(-1)! - 0.5] : index;
}

/** The position between steps above or below a row, as it is seen in the list. */
function positionBeside(flowSteps: JourneyFlows, { kind, stepIndex }: DropPlace, below: boolean): StepIndex {
  const next = shiftIndex(stepIndex, 1);
  switch (kind) {
    case 'cursor':
      return stepIndex;
    case 'start_flow': {
      const isOpen = isExpandedFlow(getLastStepForIndex(flowSteps, stepIndex));
      return below ? (isOpen ? [...stepIndex, 0] : next) : stepIndex;
    }
    case 'end_flow':
      return below ? next : [...stepIndex, lengthOfListAt({ flowSteps }, [...stepIndex, 0])];
    default:
      return below ? next : stepIndex;
  }
}

const flowAround = (flowSteps: JourneyFlows, index: StepIndex) =>
  getStepsForIndex(flowSteps, index).at(-2)?.step;

const takesSteps = (step: unknown): boolean => isStepWithReusableFlow(step) && !isDefaultFlow(step.flow);

/** Flows hold no flows, and the steps of the service's ready-made ones are not the trainer's. */
function canStandAt(flowSteps: JourneyFlows, item: StepDragItem, position: StepIndex): boolean {
  if (position.length === 1) return true;
  const dragged = getLastStepForIndex(flowSteps, item.originalIndex);
  return !isStepWithReusableFlow(dragged) && takesSteps(flowAround(flowSteps, position));
}

/** The core takes a step out before it puts it in; of a selection it knows that by itself. */
function moveTo(flowSteps: JourneyFlows, from: StepIndex, position: StepIndex): StoreAction {
  const isSelected = getLastStepForIndex(flowSteps, from)?.isSelected;
  const isSameList =
    inSameFlowInstance(from, position) || flowSteps.stepsAreInSameReusableFlow(from, position);
  const leavesGapBefore = isSameList && from.at(-1)! < position.at(-1)!;
  return moveStep(from, !isSelected && leavesGapBefore ? shiftIndex(position, -1) : position);
}

function moveBoundary(
  flowSteps: JourneyFlows,
  item: StepDragItem,
  target: StepIndex,
): StoreAction | undefined {
  const flow = item.originalIndex;
  const edge = item.type === Type.START_EDGE ? 'start' : 'end';
  if (!takesSteps(getLastStepForIndex(flowSteps, flow))) return undefined;
  if (!isChildOfFlow(flow, target)) {
    const isBefore = compareIndices(target, flow) < 0;
    if (!inSameFlowInstance(flow, target) || isBefore !== (edge === 'start')) return undefined;
    const [first, last] = isBefore ? [target, flow] : [shiftIndex(flow, 1), shiftIndex(target, 1)];
    const taken = Array.from({ length: last.at(-1)! - first.at(-1)! }, (_, at) => shiftIndex(first, at));
    if (taken.some(index => isStepWithReusableFlow(getLastStepForIndex(flowSteps, index)))) return undefined;
  }
  return expandOrContractFlow(edge, flow, target);
}
