import { type RefObject, useEffect } from 'react';
import { useAppSelector } from '../../shell/store-hooks.ts';

/** The list's styles give it its colour. */
const HIGHLIGHT = 'step-search';

/** Marks what the search looks for in the text of an element, without touching the element. */
export function useSearchMarks(element: RefObject<HTMLElement | null>): void {
  const query = useAppSelector(({ training: { searchStepsTableState } }) =>
    searchStepsTableState.showSearchBar ? searchStepsTableState.searchQuery.toLowerCase() : '',
  );
  useEffect(() => {
    if (!query || !element.current) return;
    const marks = findRanges(element.current, query);
    const highlight = CSS.highlights.get(HIGHLIGHT) ?? new Highlight();
    CSS.highlights.set(HIGHLIGHT, highlight);
    for (const mark of marks) highlight.add(mark);
    return () => {
      for (const mark of marks) highlight.delete(mark);
    };
  });
}

/** A match may begin in one node of the text and end in another. */
function findRanges(element: HTMLElement, query: string): Range[] {
  const nodes: { node: Text; start: number }[] = [];
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  let text = '';
  while (walker.nextNode()) {
    const node = walker.currentNode as Text;
    nodes.push({ node, start: text.length });
    text += node.data;
  }
  // Quotation marks are typed straight and shown curly. The dotted İ alone would become two letters, and move the rest.
  const read = text.replaceAll('İ', 'I').toLowerCase().replace(/[“”]/g, '"');
  const placeOf = (position: number) => nodes.findLast(({ start }) => start <= position)!;
  const ranges: Range[] = [];
  for (let at = read.indexOf(query); at >= 0; at = read.indexOf(query, at + query.length)) {
    const range = document.createRange();
    const [first, last] = [placeOf(at), placeOf(at + query.length - 1)];
    range.setStart(first.node, at - first.start);
    range.setEnd(last.node, at + query.length - last.start);
    ranges.push(range);
  }
  return ranges;
}
