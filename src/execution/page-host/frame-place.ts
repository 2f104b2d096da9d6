import { nextFrame } from '../../model/page/dom/index.ts';
import type { Phrase } from '../../model/page/index.ts';
import type { Point, ReadyProblem } from './contract.ts';
import { elementAt, receivesEvents } from './points.ts';
import { describe, isUnderBar } from './readiness.ts';

/** A place inside a frame, seen from the document that holds the frame; it is scrolled into view where it has to be. */
export async function placeInOwner(
  owner: HTMLElement,
  inside: Point,
  mustBeFree: boolean,
): Promise<Point | { problem: ReadyProblem; by?: Phrase }> {
  if (!isInView(placeOf(owner, inside))) {
    owner.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'instant' });
    const { x, y } = placeOf(owner, inside);
    scrollBy({ left: excess(x, innerWidth), top: excess(y, innerHeight), behavior: 'instant' });
    await nextFrame();
  }
  const { y } = placeOf(owner, inside);
  if (mustBeFree && isUnderBar(owner, placeOf(owner, inside))) {
    scrollBy({ top: y - innerHeight / 2, behavior: 'instant' });
    await nextFrame();
  }
  const place = placeOf(owner, inside);
  if (!isInView(place)) return { problem: 'outside' };
  const hit = elementAt(place);
  if (!mustBeFree || !hit || receivesEvents(owner, hit)) return place;
  return { problem: 'covered', by: describe(hit) };
}

/** Where a frame's own window begins, and how large it is drawn. */
function placeOf(owner: HTMLElement, { x, y }: Point): Point {
  const { left, top, width, height } = owner.getBoundingClientRect();
  const { paddingLeft, paddingTop } = getComputedStyle(owner);
  const [scaleX, scaleY] = [width / owner.offsetWidth || 1, height / owner.offsetHeight || 1];
  return {
    x: left + (owner.clientLeft + Number.parseFloat(paddingLeft) + x) * scaleX,
    y: top + (owner.clientTop + Number.parseFloat(paddingTop) + y) * scaleY,
  };
}

const isInView = ({ x, y }: Point) => x >= 0 && y >= 0 && x < innerWidth && y < innerHeight;

/** How far to scroll so that a place comes to lie within the window, some pixels from its edge. */
const edge = 10;
const excess = (at: number, size: number) => (at < 0 ? at - edge : at >= size ? at - size + edge : 0);
