import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine';
import {
  draggable,
  dropTargetForElements,
  type ElementDropTargetEventBasePayload,
} from '@atlaskit/pragmatic-drag-and-drop/element/adapter';
import { setCustomNativeDragPreview } from '@atlaskit/pragmatic-drag-and-drop/element/set-custom-native-drag-preview';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { useStore } from 'react-redux';
import { getLastStepForIndex } from '../../../model/steps/index.ts';
import { getFlowSteps, getPresentRecordingState, isReplayActive } from '../../../trainer/store/selectors.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { type Drop, type DropPlace, planDrop, type StepDragItem, StepListItemType } from './drop-rules.ts';
import { identityOf } from './step-identity.ts';
import styles from './step-list.module.css';

const DRAG_ITEM = 'stepDragItem';
const DRAGGED_STEP = 'draggedStep';

/** What is dragged, when it comes from the step list. */
export const stepDragItemOf = (source: {
  data: Record<string | symbol, unknown>;
}): StepDragItem | undefined => source.data[DRAG_ITEM] as StepDragItem | undefined;

function stepAt(store: TrainerStore, { type, originalIndex }: StepDragItem): object | undefined {
  const step = getLastStepForIndex(getFlowSteps(store.getState()), originalIndex);
  return type !== StepListItemType.CURSOR && step ? identityOf(step) : undefined;
}

function dragDataOf(store: TrainerStore, type: StepListItemType, { stepIndex }: DropPlace) {
  const begun: StepDragItem = { type, stepIndex, originalIndex: stepIndex };
  return { [DRAG_ITEM]: begun, [DRAGGED_STEP]: stepAt(store, begun) };
}

/** Makes an element within the heading of an open flow the handle of the flow's upper edge. */
export function useEdgeDrag(element: RefObject<HTMLElement | null>, place: DropPlace): void {
  const store = useStore<RootState>() as unknown as TrainerStore;
  const latest = useRef(place);
  latest.current = place;
  useEffect(
    () =>
      draggable({
        element: element.current!,
        canDrag: () => !isReplayActive(store.getState()),
        getInitialData: () => dragDataOf(store, StepListItemType.START_EDGE, latest.current),
      }),
    [element, store],
  );
}

/**
 * Makes an element of the step list one that can be dragged and that takes what is dragged. Gives the side on which
 * it would land now.
 */
export function useStepDrag(
  element: RefObject<HTMLElement | null>,
  place: DropPlace,
  type: StepListItemType,
  /** The room below the last row belongs to it. */
  isLast = false,
): Drop['side'] | undefined {
  const store = useStore<RootState>() as unknown as TrainerStore;
  const [side, setSide] = useState<Drop['side']>();
  const text = useText('trainer');
  const latest = useRef({ place, type, text });
  latest.current = { place, type, text };

  useEffect(() => {
    const isLocked = () => isReplayActive(store.getState());
    const dropOf = (source: Parameters<typeof stepDragItemOf>[0]) => {
      const dragged = stepDragItemOf(source);
      // A step recorded meanwhile may have pushed it away from where it was taken.
      const isInPlace = dragged && stepAt(store, dragged) === source.data[DRAGGED_STEP];
      return isInPlace && !isLocked()
        ? planDrop(getFlowSteps(store.getState()), dragged, latest.current.place)
        : undefined;
    };
    const canDrop = ({ source }: { source: Parameters<typeof stepDragItemOf>[0] }) =>
      stepDragItemOf(source) !== undefined;
    const dropBelow = ({ source, location, self }: ElementDropTargetEventBasePayload) => {
      const isOverRow = location.current.dropTargets[0]?.element !== self.element;
      const drop = isOverRow ? undefined : dropOf(source);
      return drop?.side === 'below' ? drop : undefined;
    };
    const isCursor = latest.current.type === StepListItemType.CURSOR;
    // The item of the list has some room above the first row and below the last, which belongs to them.
    const row = (!isCursor && element.current!.closest('li')) || element.current!;
    const list = isLast && row.closest('[data-virtuoso-scroller]');
    return combine(
      draggable({
        element: element.current!,
        canDrag: () => !isLocked(),
        getInitialData: () => dragDataOf(store, latest.current.type, latest.current.place),
        onGenerateDragPreview: ({ nativeSetDragImage }) => {
          const { place, type, text } = latest.current;
          const { flowSteps, bulkEditSteps } = getPresentRecordingState(store.getState());
          const count = bulkEditSteps.selectedCount;
          const isSelection = type === StepListItemType.STEP || type === StepListItemType.START_FLOW;
          if (!isSelection || count < 2 || !getLastStepForIndex(flowSteps, place.stepIndex)?.isSelected)
            return;
          setCustomNativeDragPreview({
            nativeSetDragImage,
            render: ({ container }) => {
              container.className = styles.dragged ?? '';
              container.textContent = text('trainer.bulk.count', { count });
            },
          });
        },
      }),
      dropTargetForElements({
        element: row,
        canDrop,
        onDragEnter: ({ source }) => {
          stepDragItemOf(source)!.stepIndex = latest.current.place.stepIndex;
          setSide(dropOf(source)?.side);
        },
        onDragLeave: () => setSide(undefined),
        onDrop: ({ source }) => {
          setSide(undefined);
          const drop = dropOf(source);
          if (drop) store.dispatch(drop.action);
        },
      }),
      list
        ? dropTargetForElements({
            element: list,
            canDrop,
            onDropTargetChange: event => setSide(dropBelow(event)?.side),
            onDrop: event => {
              const drop = dropBelow(event);
              setSide(undefined);
              if (drop) store.dispatch(drop.action);
            },
          })
        : () => {},
    );
  }, [element, store, isLast]);
  return side;
}
