import { shownIn } from '../../model/page/dom/index.ts';
import { isInside, type PressPlace } from '../../model/page/index.ts';
import type { Point } from './contract.ts';
import { liesIn, middle, placeOf, pointInView, roomOf } from './points.ts';

const fromEdgePixels = 24;
/** Lists scroll by themselves while something is held so near to their edge. */
const scrollingPixels = 100;

interface Held {
  element: Element | undefined;
  place: PressPlace | undefined;
}

const missing = (at: number, start: number, end: number): number =>
  at < start ? at - start - fromEdgePixels : at >= end ? at - end + fromEdgePixels : 0;

/** Brings both ends of a drag away from the edges, unless they are. */
function apart(ends: readonly number[], start: number, end: number): number {
  const edge = Math.min(scrollingPixels, (end - start) / 4);
  const isClear = ends.every(at => at >= start + edge && at < end - edge);
  return isClear ? 0 : (Math.min(...ends) + Math.max(...ends) - start - end) / 2;
}

function* scrollableAround(element: Element): Iterable<Element> {
  for (let at = shownIn(element); at; at = shownIn(at))
    if (at === document.scrollingElement || /auto|scroll/.test(getComputedStyle(at).overflow)) yield at;
}

/** Scrolls as little as needed to a place of the element that its box does not show. */
export function showPlace(element: Element, place: PressPlace): void {
  for (const at of isInside(place) ? scrollableAround(element) : []) {
    const { x, y } = placeOf(element, place);
    const { left, top, right, bottom } = roomOf(at);
    at.scrollBy({ left: missing(x, left, right), top: missing(y, top, bottom), behavior: 'instant' });
  }
}

/** The same for the end of a drag, and so that no list scrolls by itself meanwhile. Gives the way back. */
function showBoth(element: Element, place: PressPlace, held: Held, isSeen: boolean): () => void {
  const ways: [Element, number, number][] = [];
  for (const at of isInside(place) ? scrollableAround(element) : []) {
    // What floats over a page often closes when that is scrolled.
    if (isSeen && at === document.scrollingElement) continue;
    const ends = [placeOf(element, place)];
    if (held.element && liesIn(at, held.element)) ends.push(placeOf(held.element, held.place ?? middle));
    const { left, top, right, bottom } = roomOf(at);
    const across = apart(
      ends.map(({ x }) => x),
      left,
      right,
    );
    const down = apart(
      ends.map(({ y }) => y),
      top,
      bottom,
    );
    if (!across && !down) continue;
    ways.push([at, at.scrollLeft, at.scrollTop]);
    at.scrollBy({ left: across, top: down, behavior: 'instant' });
  }
  return () => {
    for (const [at, left, top] of ways) at.scrollTo({ left, top, behavior: 'instant' });
  };
}

/** Where to let go of what is held: people scroll before they take it, until they see both. */
export function pointBeside(element: Element, place: PressPlace | undefined, held: Held): Point | undefined {
  const point = pointInView(element, place);
  if (!place || !held.element) return point;
  const goBack = showBoth(element, place, held, point !== undefined);
  const now = pointInView(held.element, held.place) && pointInView(element, place);
  if (!now) goBack();
  return now ?? point;
}
