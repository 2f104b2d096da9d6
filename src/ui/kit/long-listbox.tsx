import {
  type HTMLAttributes,
  type ReactElement,
  type Ref,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';

export interface ListboxHandle {
  /** Scrolls to an option that the keyboard has reached, and marks it: it may not have been drawn until then. */
  show: (index: number) => void;
}

interface LongListboxProps extends HTMLAttributes<HTMLDivElement> {
  ref?: Ref<HTMLDivElement>;
  handle?: Ref<ListboxHandle>;
}

/** The options of a choice among thousands. Only those that are seen stand in the page. */
export function LongListbox({ ref, handle, children, ...attributes }: LongListboxProps) {
  const list = useRef<VirtuosoHandle>(null);
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const options = children as ReactElement<{ 'aria-selected'?: boolean }>[];
  const chosen = options.findIndex(({ props }) => props['aria-selected']);
  const mark = (index: number) =>
    scroller?.querySelector(`[data-option-index="${index}"]`)?.classList.add('Mui-focused');
  useImperativeHandle(handle, () => ({
    show: index => list.current?.scrollIntoView({ index, done: () => mark(index) }),
  }));
  return (
    <div
      {...attributes}
      ref={element => {
        setScroller(element);
        if (typeof ref === 'function') return ref(element);
        if (ref) ref.current = element;
      }}
    >
      {scroller && (
        <Virtuoso
          ref={list}
          customScrollParent={scroller}
          data={options}
          initialTopMostItemIndex={Math.max(0, chosen)}
          increaseViewportBy={200}
          itemContent={(_, option) => option}
        />
      )}
    </div>
  );
}
