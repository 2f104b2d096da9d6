import { shownIn } from '../../model/page/dom/index.ts';
import { isInside, type PressPlace } from '../../model/page/index.ts';
import type { Point } from './contract.ts';
import { placeOf, pointInView, roomOf } from './points.ts';

/** Lists scroll by themselves while something is held at their edge. */
const fromEdgePixels = 24;

const missing = (at: number, start: number, end: number): number =>
  at < start ? at - start - fromEdgePixels : at >= end ? at - end + fromEdgePixels : 0;

const isScrollable = (element: Element): boolean =>
  element === document.scrollingElement || /auto|scroll/.test(getComputedStyle(element).overflow);

/** Scrolls as little as needed to a place of the element that its box does not show. Gives the way back. */
export function showPlace(element: Element, place: PressPlace): () => void {
  const ways: [Element, number, number][] = [];
  for (let at = isInside(place) ? shownIn(element) : null; at; at = shownIn(at)) {
    if (!isScrollable(at)) continue;
    const { x, y } = placeOf(element, place);
    const { left, top, right, bottom } = roomOf(at);
    const [across, down] = [missing(x, left, right), missing(y, top, bottom)];
    if (!across && !down) continue;
    const { scrollLeft, scrollTop } = at;
    at.scrollBy({ left: across, top: down, behavior: 'instant' });
    ways.push([at, scrollLeft, scrollTop]);
  }
  return () => {
    for (const [at, left, top] of ways) at.scrollTo({ left, top, behavior: 'instant' });
  };
}

/** Where to let go of what is held: people scroll before they take it, until they see both. */
export function pointBeside(
  element: Element,
  place: PressPlace | undefined,
  held: { element: Element | undefined; place: PressPlace | undefined },
): Point | undefined {
  const point = pointInView(element, place);
  if (point || !place || !held.element) return point;
  const goBack = showPlace(element, place);
  if (pointInView(held.element, held.place)) return pointInView(element, place);
  goBack();
  return undefined;
}
