/*
 * Connects the step list to the drag and drop library. useDraggable attaches an item to a row,
 * useDropTarget attaches a target to an insert place, and useDragEnd brings the two together when
 * the drag ends. Both travel as untyped data under the two keys below, and the item's key also
 * tells the list's own drags from others on the page.
 */
import {
  draggable,
  dropTargetForElements,
  monitorForElements,
} from '@atlaskit/pragmatic-drag-and-drop/element/adapter';
import { createContext, type RefObject, useEffect, useRef, useState } from 'react';
import type { StepLocation } from '../../../../api-tests/document/types.ts';
import type { DropTarget } from '../../../../api-tests/flow-operations/moving-steps.ts';

/** What is dragged. */
export type DragItem = ({ type: 'step' } & StepLocation) | { type: 'flow'; flowIndex: number };
type DragType = DragItem['type'];

/** While nothing is dragged there is none. */
export const DragTypeContext = createContext<DragType | undefined>(undefined);

const ITEM = 'apiTestDragItem';
const TARGET = 'apiTestDropTarget';

type Data = Record<string | symbol, unknown>;
const itemOf = ({ data }: { data: Data }) => data[ITEM] as DragItem | undefined;

export function useDraggable(element: RefObject<HTMLElement | null>, item: DragItem): void {
  // The element is registered once, but the data is read through this ref when a drag starts, so
  // it matches the last render without registering again. The other two hooks do the same.
  const latest = useRef(item);
  latest.current = item;
  useEffect(
    () => draggable({ element: element.current!, getInitialData: () => ({ [ITEM]: latest.current }) }),
    [element],
  );
}

/** Whether what is dragged would land here now. */
export function useDropTarget(element: RefObject<HTMLElement | null>, target: DropTarget): boolean {
  const [isOver, setOver] = useState(false);
  const latest = useRef(target);
  latest.current = target;
  useEffect(
    () =>
      dropTargetForElements({
        element: element.current!,
        canDrop: ({ source }) => itemOf(source) !== undefined,
        getData: () => ({ [TARGET]: latest.current }),
        onDragEnter: () => setOver(true),
        onDragLeave: () => setOver(false),
        onDrop: () => setOver(false),
      }),
    [element],
  );
  return isOver;
}

/** Hears of every drag of the list; `target` is absent where it ends elsewhere. */
export function useDragEnd(onEnd: (drag: { active: DragItem; target?: DropTarget }) => void) {
  const [dragType, setDragType] = useState<DragType>();
  const latest = useRef(onEnd);
  latest.current = onEnd;
  useEffect(
    () =>
      monitorForElements({
        // A drag without an item of this list is ignored, which is why the handlers below can rely
        // on one being there.
        canMonitor: ({ source }) => itemOf(source) !== undefined,
        onDragStart: ({ source }) => setDragType(itemOf(source)!.type),
        onDrop: ({ source, location }) => {
          setDragType(undefined);
          // The first entry is the innermost target under the pointer. The list is empty when the
          // drop is outside all targets, and onEnd then gets no target key.
          const target = location.current.dropTargets[0]?.data[TARGET] as DropTarget | undefined;
          latest.current({ active: itemOf(source)!, ...(target && { target }) });
        },
      }),
    [],
  );
  return dragType;
}
