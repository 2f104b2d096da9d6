import { membersOf } from '../../model/page/dom/index.ts';

interface Sight {
  pointer: [x: number, y: number];
  corner: [left: number, top: number];
}

const farPixels = 8;
/** The page moves it after the pointer. */
const lagPixels = 3;

const seen = new WeakMap<Element, Sight>();

let lastMove: Sight['pointer'] = [0, 0];

export function noteMove({ clientX, clientY }: MouseEvent): void {
  lastMove = [clientX, clientY];
}

/** Where the pointer comes to an element, unless that has come to the pointer. */
export function seeUnderPointer(event: MouseEvent): void {
  const element = event.composedPath()[0];
  if (!(element instanceof HTMLElement) || !isPlaced(element)) return;
  const [x, y] = lastMove;
  const hasComeByItself = event.clientX === x && event.clientY === y;
  if (!hasComeByItself || !seen.has(element)) seen.set(element, sight(element, event));
}

/** Crosshairs and unset markers go along with the pointer: what somebody presses lies below them. */
export function followsPointer(element: Element, event: MouseEvent): boolean {
  const before = seen.get(element);
  if (!before) return false;
  const now = sight(element, event);
  const way = now.pointer.map((at, axis) => at - before.pointer[axis]!);
  const ownWay = now.corner.map((at, axis) => at - before.corner[axis]!);
  const hasMoved = Math.hypot(...(ownWay as [number, number])) > farPixels;
  return hasMoved && way.every((length, axis) => Math.abs(length - ownWay[axis]!) <= lagPixels);
}

function sight(element: Element, { clientX, clientY }: MouseEvent): Sight {
  const { left, top } = membersOf(element).getBoundingClientRect();
  return { pointer: [clientX, clientY], corner: [left, top] };
}

/** What says something is no crosshair, even where the page has laid it elsewhere meanwhile. */
const isPlaced = (element: HTMLElement): boolean =>
  !membersOf(element).textContent?.trim() &&
  ['absolute', 'fixed'].includes(getComputedStyle(element).position);
