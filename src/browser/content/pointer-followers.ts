import { elementsAtPoint, membersOf, parentElementOf } from '../../model/page/dom/index.ts';

type Point = [x: number, y: number];

const farPixels = 8;
/** Markers have no exact middle. */
const besidePixels = 3;
/** To each side. Toolbars that go from line to line go along with the pointer only up and down. */
const leastPixels = 6;
const gridPixels = 30;

/** An element as the pointer came to it, and where the pointer was when the page drew it so. */
interface Sighting {
  box: DOMRect;
  pointer: Point;
}

let sightings = new WeakMap<Element, Sighting>();
const brought = new WeakSet<Element>();
let lastMove: Point = [0, 0];
let isPressed = false;

/** What is dragged goes along, too, and stays where it is put down. */
export function notePress(): void {
  isPressed = true;
}

export function noteMove(event: PointerEvent): void {
  if (isPressed) {
    sightings = new WeakMap();
    isPressed = event.buttons > 0;
  }
  const [hit] = event.composedPath();
  if (hit instanceof Element && !sightings.has(hit)) see(hit);
  lastMove = [event.clientX, event.clientY];
}

/** Remembers where an element is, with all that it lies in. */
function see(hit: Element): void {
  for (let at: Element | null = hit; at && at !== document.body; at = parentElementOf(at)) {
    const [box, known] = [boxOf(at), sightings.get(at)];
    if (!known || isSameBox(box, known.box)) sightings.set(at, { box, pointer: lastMove });
  }
}

/** The pointer has come to an element, or a script has brought the element to the pointer. */
export function seeUnderPointer(event: PointerEvent): void {
  const element = event.composedPath()[0];
  // What is dragged is under the pointer, too. A press may be the first that the browser tells of what has come there.
  if (!(element instanceof Element) || (isPressed && event.buttons)) return;
  see(element);
  if (!isMark(element)) return;
  const [x, y] = lastMove;
  // The browser rounds what it says of a pointer at rest.
  const isAtRest = Math.abs(event.clientX - x) < 1 && Math.abs(event.clientY - y) < 1;
  const { style } = membersOf(element);
  const isByScript = Boolean(style.transform || style.translate || (style.left && style.top));
  if (isAtRest && isByScript && hasMiddleAt(element, event)) {
    brought.add(element);
    // A shape may be drawn up to the mark.
    for (const below of elementsAtPoint(event.clientX, event.clientY)) if (!sightings.has(below)) see(below);
  } else if (!isAtRest) brought.delete(element);
  if (!isAtRest) sightings.set(element, { box: boxOf(element), pointer: lastMove });
}

/**
 * Crosshairs, unset markers, what has been pasted and the end of a line that is being drawn go along with the pointer: what
 * somebody presses lies below them.
 */
export function followsPointer(element: Element, event: MouseEvent): boolean {
  if (isCrosshair(element, event)) return true;
  for (let at: Element | null = element; at; at = parentElementOf(at)) if (goesAlong(at, event)) return true;
  return false;
}

export const isCrosshair = (element: Element, event: MouseEvent): boolean =>
  isMark(element) && hasMiddleAt(element, event) && (brought.has(element) || hasMoved(element));

function hasMoved(element: Element): boolean {
  const before = sightings.get(element)?.box;
  const { left, top } = boxOf(element);
  return before !== undefined && Math.hypot(left - before.left, top - before.top) > farPixels;
}

function goesAlong(element: Element, { clientX, clientY }: MouseEvent): boolean {
  const before = sightings.get(element);
  if (!before) return false;
  if (growsWith(element, before, [clientX, clientY])) return true;
  const [x, y] = before.pointer;
  const [across, down] = [clientX - x, clientY - y];
  if (Math.min(Math.abs(across), Math.abs(down)) < leastPixels) return false;
  const [then, now] = [before.box, boxOf(element)];
  const keepsSize = isNear(now.width, then.width) && isNear(now.height, then.height);
  if (keepsSize) return isWay(now.left - then.left, across) && isWay(now.top - then.top, down);
  const isEndAt = (at: number, ...ends: number[]) => ends.some(end => isNear(end, at));
  return isEndAt(clientX, now.left, now.right) && isEndAt(clientY, now.top, now.bottom);
}

/** As a circle that is drawn around its middle, and ends where the pointer is. */
function growsWith(element: Element, { box, pointer }: Sighting, now: Point): boolean {
  const grown = boxOf(element);
  const isRoundTo = ({ left, top, width, height }: DOMRect, [x, y]: Point) =>
    isNear(width, height) && isNear(Math.hypot(left + width / 2 - x, top + height / 2 - y), width / 2);
  return Math.abs(grown.width - box.width) >= leastPixels && isRoundTo(box, pointer) && isRoundTo(grown, now);
}

/** On a grid, things go from line to line. */
const isWay = (gone: number, pointer: number): boolean =>
  Math.abs(gone - pointer) <= Math.min(Math.abs(pointer) / 2, gridPixels);

const isNear = (a: number, b: number): boolean => Math.abs(a - b) <= besidePixels;

const boxOf = (element: Element): DOMRect => membersOf(element).getBoundingClientRect();

const isSameBox = (a: DOMRect, b: DOMRect): boolean =>
  a.left === b.left && a.top === b.top && a.width === b.width && a.height === b.height;

function hasMiddleAt(element: Element, { clientX, clientY }: MouseEvent): boolean {
  const { left, top, width, height } = boxOf(element);
  return isNear(left + width / 2, clientX) && isNear(top + height / 2, clientY);
}

/** What says something is no crosshair, even where the page has laid it elsewhere meanwhile. */
const isMark = (element: Element): element is HTMLElement =>
  element instanceof HTMLElement &&
  !membersOf(element).textContent?.trim() &&
  ['absolute', 'fixed'].includes(getComputedStyle(element).position);
