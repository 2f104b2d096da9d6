import { membersOf } from '../../model/page/dom/index.ts';

/** The bars by which a list or a text is scrolled lie on it: whoever drags them presses nothing in the page. */
export function isOnScrollBar(event: MouseEvent): boolean {
  const [hit] = event.composedPath();
  // The page's own bars lie on the window, and its size says nothing of them.
  if (!(hit instanceof HTMLElement) || hit === document.scrollingElement) return false;
  const style = getComputedStyle(hit);
  if (!/auto|scroll/.test(style.overflow)) return false;
  const own = membersOf(hit);
  const { left, top, width, height } = own.getBoundingClientRect();
  const isOnBar = (at: number, size: number, inside: number, length: number, edges: [string, string]) => {
    const [before, after] = edges.map(edge => Number.parseFloat(edge)) as [number, number];
    const isOnEdge = at < before || at >= size - after;
    return !isOnEdge && (at < inside || at >= inside + length);
  };
  const { offsetWidth, offsetHeight, clientLeft, clientTop, clientWidth, clientHeight } = own;
  const x = ((event.clientX - left) * offsetWidth) / width;
  const y = ((event.clientY - top) * offsetHeight) / height;
  return (
    isOnBar(x, offsetWidth, clientLeft, clientWidth, [style.borderLeftWidth, style.borderRightWidth]) ||
    isOnBar(y, offsetHeight, clientTop, clientHeight, [style.borderTopWidth, style.borderBottomWidth])
  );
}
