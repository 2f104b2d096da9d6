import { membersOf } from '../../model/page/dom/index.ts';

type Point = [x: number, y: number];

const farPixels = 8;
/** Markers have no exact middle. */
const besidePixels = 3;

/** Where an element stood when the pointer came to it. */
const seenAt = new WeakMap<Element, Point>();
const brought = new WeakSet<Element>();
let lastMove: Point = [0, 0];

export function noteMove({ clientX, clientY }: MouseEvent): void {
  lastMove = [clientX, clientY];
}

/** The pointer has come to an element, or a script has brought the element to the pointer. */
export function seeUnderPointer(event: MouseEvent): void {
  const element = event.composedPath()[0];
  if (!(element instanceof HTMLElement) || !isPlaced(element)) return;
  const [x, y] = lastMove;
  // The browser rounds what it says of a pointer at rest.
  const isAtRest = Math.abs(event.clientX - x) < 1 && Math.abs(event.clientY - y) < 1;
  const { style } = membersOf(element);
  const isByScript = Boolean(style.transform || style.translate || (style.left && style.top));
  if (isAtRest && isByScript && hasMiddleAt(element, event)) brought.add(element);
  else if (!isAtRest) brought.delete(element);
  if (!isAtRest || !seenAt.has(element)) seenAt.set(element, cornerOf(element));
}

/** Crosshairs and unset markers go along with the pointer: what somebody presses lies below them. */
export function followsPointer(element: Element, event: MouseEvent): boolean {
  const before = seenAt.get(element);
  if (!before || !hasMiddleAt(element, event)) return false;
  const [left, top] = cornerOf(element);
  return brought.has(element) || Math.hypot(left - before[0], top - before[1]) > farPixels;
}

function cornerOf(element: Element): Point {
  const { left, top } = membersOf(element).getBoundingClientRect();
  return [left, top];
}

function hasMiddleAt(element: Element, { clientX, clientY }: MouseEvent): boolean {
  const { left, top, width, height } = membersOf(element).getBoundingClientRect();
  const away = [left + width / 2 - clientX, top + height / 2 - clientY];
  return away.every(pixels => Math.abs(pixels) <= besidePixels);
}

/** What says something is no crosshair, even where the page has laid it elsewhere meanwhile. */
const isPlaced = (element: HTMLElement): boolean =>
  !membersOf(element).textContent?.trim() &&
  ['absolute', 'fixed'].includes(getComputedStyle(element).position);
