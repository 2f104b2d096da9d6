import { useEffect, useRef } from 'react';

/** Calls back with the element that a list got last, to bring it into view or to put the cursor in it. */
export function useScrollToNewElement(
  selector: string,
  items: readonly unknown[],
  onNewElement: (element: Element) => void,
  skipFirstRender = true,
): void {
  const known = useRef<number>(undefined);
  const isFirst = useRef(true);
  known.current ??= document.querySelectorAll(selector).length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new list may have the same length
  useEffect(() => {
    const elements = document.querySelectorAll(selector);
    const newest = elements[elements.length - 1];
    if (items.length > known.current! && newest && !(isFirst.current && skipFirstRender))
      onNewElement(newest);
    known.current = elements.length;
    isFirst.current = false;
  }, [items, selector, onNewElement]);
}
