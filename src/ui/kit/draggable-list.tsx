/*
 * Lets items of a list be moved by pointer or keyboard without keeping their order itself. Both
 * ways end in the `move` of the list, which checks the target, calls `onMove` and has the new
 * position read out. Items get that function through a context, together with an id that keeps
 * them from being dropped into another list. The caller applies the move and then passes each item
 * its new `index`.
 */
import { combine } from '@atlaskit/pragmatic-drag-and-drop/combine';
import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter';
import {
  type CSSProperties,
  createContext,
  type KeyboardEvent,
  type ReactNode,
  useContext,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import styles from './draggable-list.module.css';

interface List {
  id: string;
  length: number;
  move: (fromIndex: number, toIndex: number) => void;
}
/**
 * What an item finds outside a list: it is drawn as usual, but its moves do nothing.
 */
const ListContext = createContext<List>({ id: '', length: 0, move: () => {} });

interface DraggableListProps {
  length: number;
  /** Both indices count as in `reorderList`. */
  onMove: (fromIndex: number, toIndex: number) => void;
  className?: string;
  children: ReactNode;
}

/** Around items that change places with each other, by pointer or with Alt and an arrow key. */
export function DraggableList({ length, onMove, className, children }: DraggableListProps) {
  const id = useId();
  const text = useText('common');
  const [announcement, setAnnouncement] = useState('');
  const move = (fromIndex: number, toIndex: number) => {
    // Turns away moves that change nothing or leave the list, such as Alt and the up arrow on the
    // first item, which asks for -1. Nothing is read out for them.
    if (fromIndex === toIndex || toIndex < 0 || toIndex >= length) return;
    onMove(fromIndex, toIndex);
    setAnnouncement(text('list.moved', { position: toIndex + 1, count: length }));
  };
  return (
    <ListContext value={{ id, length, move }}>
      <div className={className}>{children}</div>
      <span className="visually-hidden" aria-live="polite">
        {announcement}
      </span>
    </ListContext>
  );
}

/** Makes the element on which they are put the place where a drag begins. */
export interface DragHandleProps {
  ref: (element: HTMLElement | null) => void;
  tabIndex: number;
  style: CSSProperties;
  'aria-roledescription': string;
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
}

interface DraggableListItemProps {
  /**
   * Must be unique within the list, since an item refuses a drop that carries its own id.
   */
  draggableId: string;
  /**
   * Counts from 0 and has to follow the present place of the item, because targets are worked out
   * from it.
   */
  index: number;
  children?: ReactNode;
  /** Puts the handle somewhere inside; without it a drag begins anywhere on the item. */
  renderContent?: (dragHandleProps: DragHandleProps) => ReactNode;
}

type Side = 'above' | 'below';

export function DraggableListItem({ draggableId, index, children, renderContent }: DraggableListItemProps) {
  const text = useText('common');
  const { id: list, move } = useContext(ListContext);
  const item = useRef<HTMLDivElement>(null);
  const handle = useRef<HTMLElement>(null);
  const [isDragged, setDragged] = useState(false);
  const [dropSide, setDropSide] = useState<Side>();
  // The effect below runs again only for another list or id. Its callbacks read `move` and `index`
  // from here, as they would otherwise keep those of the render in which it ran.
  const latest = useRef({ move, index });
  latest.current = { move, index };

  useEffect(() => {
    // React has filled both refs before the effect runs, so a handle placed by `renderContent` is
    // known here; without one the whole item starts the drag.
    const element = item.current!;
    const sideOf = (y: number): Side => {
      const { top, height } = element.getBoundingClientRect();
      return y < top + height / 2 ? 'above' : 'below';
    };
    return combine(
      draggable({
        element,
        dragHandle: handle.current ?? element,
        getInitialData: () => ({ list, draggableId, index: latest.current.index }),
        onDragStart: () => setDragged(true),
        onDrop: () => setDragged(false),
      }),
      dropTargetForElements({
        element,
        canDrop: ({ source }) => source.data.list === list && source.data.draggableId !== draggableId,
        onDrag: ({ location }) => setDropSide(sideOf(location.current.input.clientY)),
        onDragLeave: () => setDropSide(undefined),
        onDrop: ({ source, location }) => {
          setDropSide(undefined);
          const from = source.data.index as number;
          // `slot` is a gap between the items as they stand before the move, and taking the item
          // out shifts the later gaps by one. From 0 to below item 2 the slot is 3 and the new
          // index 2; from 3 to above item 1 both are 1.
          const slot = latest.current.index + (sideOf(location.current.input.clientY) === 'below' ? 1 : 0);
          latest.current.move(from, from < slot ? slot - 1 : slot);
        },
      }),
    );
  }, [list, draggableId]);

  const dragHandleProps: DragHandleProps = {
    ref: element => {
      handle.current = element;
    },
    tabIndex: 0,
    style: { cursor: 'grab' },
    'aria-roledescription': text('list.draggable'),
    onKeyDown: event => {
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
      // Keys pressed in a field or button inside the handle bubble up to here, and must keep their
      // own meaning there.
      if (!step || !event.altKey || event.target !== event.currentTarget) return;
      event.preventDefault();
      move(index, index + step);
    },
  };
  const place = classNames(styles.item, isDragged && styles.dragged, dropSide && styles[dropSide]);

  if (renderContent) {
    return (
      <div ref={item} className={place} data-testid={`draggable-item-${index}`}>
        {renderContent(dragHandleProps)}
      </div>
    );
  }
  // The effect falls back on the item itself when `handle` is empty, so the handle's `ref` is not
  // needed here.
  const { ref: _, ...whole } = dragHandleProps;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a look and a legend of its own
    <div ref={item} className={place} role="group" {...whole}>
      {children}
    </div>
  );
}
