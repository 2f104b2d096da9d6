import {
  ancestorsOf,
  isPressable,
  type PageSourceElement,
  type PageSourceElementsMap,
} from './page-source.ts';

/**
 * Without what lies under something else that takes the finger, such as a button that floats over a list. What comes
 * later in the page source is drawn above.
 */
export function withoutCovered(
  candidates: readonly PageSourceElement[],
  elements: PageSourceElementsMap,
): PageSourceElement[] {
  const isInside = (inner: PageSourceElement, outer: PageSourceElement) =>
    ancestorsOf(inner, elements).includes(outer);
  const top = candidates.findLast(isPressable);
  if (!top) return [...candidates];
  return candidates.filter(
    (candidate, at) => at >= candidates.indexOf(top) || isInside(candidate, top) || isInside(top, candidate),
  );
}
