import { growthOf, isIdle } from '../../model/page/dom/index.ts';
import { isInside, type PressPlace } from '../../model/page/index.ts';
import { boxAround, boxesOf } from './boxes.ts';
import type { Point } from './contract.ts';

const sizeOfWindow = (): [width: number, height: number] => {
  const { clientWidth, clientHeight } = document.documentElement;
  return [clientWidth || innerWidth, clientHeight || innerHeight];
};

function isInWindow({ x, y }: Point): boolean {
  const [right, bottom] = sizeOfWindow();
  return x >= 0 && y >= 0 && x < right && y < bottom;
}

/** Nothing where that place is not to be seen as the page is. */
export function pointInView(element: Element, place = middle): Point | undefined {
  const point = element.checkVisibility({ visibilityProperty: true }) && placeOf(element, place);
  return point && isInWindow(point) && !isScrolledAway(element, point) ? point : undefined;
}

/** Where it shows what is in it, beside its scrollbars. */
export function roomOf(element: Element): { left: number; top: number; right: number; bottom: number } {
  if (element === document.body || element === document.documentElement) {
    const [right, bottom] = sizeOfWindow();
    return { left: 0, top: 0, right, bottom };
  }
  const box = element.getBoundingClientRect();
  const [left, top] = [box.left + element.clientLeft, box.top + element.clientTop];
  return { left, top, right: left + element.clientWidth, bottom: top + element.clientHeight };
}

/** In pixels: boxes may begin between two of them. */
const mostOff = 1;

/** A list shows no more of its entries than it has room for. */
function isScrolledAway(element: Element, { x, y }: Point): boolean {
  for (let at = parentOf(element); at; at = parentOf(at)) {
    if (!(at instanceof Element) || at === document.body || at === document.documentElement) continue;
    const { left, top, right, bottom } = roomOf(at);
    const isInside = x > left - mostOff && x < right + mostOff && y > top - mostOff && y < bottom + mostOff;
    if (!isInside && /auto|scroll|hidden|clip/.test(getComputedStyle(at).overflow)) return true;
  }
  return false;
}

/** The middle of what is in view first, then places around it: something may lie over the middle alone. */
export function pointsInView(element: Element, place?: PressPlace): Point[] {
  const [right, bottom] = sizeOfWindow();
  const wanted = place && placeOf(element, place);
  const seen = boxesOf(element)
    .map(box => {
      const [left, top] = [Math.max(box.left, 0), Math.max(box.top, 0)];
      return {
        left,
        top,
        width: Math.min(box.right, right) - left,
        height: Math.min(box.bottom, bottom) - top,
      };
    })
    .filter(({ width, height }) => width >= 1 && height >= 1)
    .sort((a, b) => b.width * b.height - a.width * a.height);
  const usual = seen.flatMap(({ left, top, width, height }) =>
    places.map(([x, y]) => ({ x: left + width * x, y: top + height * y })),
  );
  const points = usual.length ? usual : pointsBeside(element);
  return wanted && isInWindow(wanted) ? [wanted, ...points] : points;
}

const besideBoxPixels = 48;
const stepPixels = 6;

/** Where an element without room of its own is hit all the same: the style of many labels draws the box to tick. */
function pointsBeside(element: Element): Point[] {
  const { left, top, right, bottom, width, height } = boxAround(element);
  if (width >= 1 && height >= 1) return [];
  const hits: Point[] = [];
  for (let y = top - besideBoxPixels; y <= bottom + besideBoxPixels; y += stepPixels)
    for (let x = left - besideBoxPixels; x <= right + besideBoxPixels; x += stepPixels)
      if (elementAt({ x, y }) === element) hits.push({ x, y });
  return hits.length ? [middleAmong(hits), ...hits] : [];
}

function middleAmong(points: Point[]): Point {
  const mean = (side: 'x' | 'y') =>
    Math.round(points.reduce((sum, point) => sum + point[side], 0) / points.length);
  return { x: mean('x'), y: mean('y') };
}

/** In a larger box, a place is not told exactly enough for half a pixel. */
const largestExactPixels = 4_000;

export function placeOf(element: Element, place: PressPlace): Point {
  const { x, y, width, height } = boxAround(element);
  const growth = isInside(place) ? 1 : growthOf(element);
  const at = (start: number, size: number, share: number) => {
    // A mouse stands on whole pixels, and on fine screens between two: what it drags would else stop one before.
    const parts = size < largestExactPixels ? 2 : 1;
    return Math.round((start + size / 2 + (size * (share - 50)) / 100 / growth) * parts) / parts;
  };
  return { x: at(x, width, place.x), y: at(y, height, place.y) };
}

const places = [
  [0.5, 0.5],
  [0.25, 0.5],
  [0.75, 0.5],
  [0.5, 0.2],
  [0.5, 0.8],
] as const;

/** Looks into open shadow roots. */
export function elementAt({ x, y }: Point): Element | undefined {
  let found = document.elementFromPoint(x, y);
  while (found?.shadowRoot) {
    const inner = found.shadowRoot.elementFromPoint(x, y);
    if (!inner || inner === found) break;
    found = inner;
  }
  return found ?? undefined;
}

/** Somebody who presses the page itself means nothing that lies on it; an editor may fill a page. */
const isBarePage = (element: Element): boolean =>
  element === document.body && !document.body.isContentEditable;

/** From the edges inwards: it is there that pages are empty. */
function pointsOfWindow(): Point[] {
  const { clientWidth, clientHeight } = document.documentElement;
  const shares = [0.99, 0.01, 0.9, 0.1, 0.75, 0.25, 0.5];
  return shares.flatMap(down =>
    shares.map(across => ({ x: Math.floor(clientWidth * across), y: Math.floor(clientHeight * down) })),
  );
}

/** Where the pointer could reach the element, what is wanted most first. */
export const pointsOn = (element: Element, place?: PressPlace): Point[] => [
  ...pointsInView(element, place),
  ...(isBarePage(element) ? pointsOfWindow() : []),
];

/** Or is that itself. A component holds its own parts, too. */
export function liesIn(element: Element, hit: Element): boolean {
  let at: Node | null = hit;
  while (at && at !== element) at = parentOf(at);
  return at !== null;
}

/** What is hit passes on what happens to the elements around it, and a label to its control. */
export function receivesEvents(element: Element, hit: Element | undefined): boolean {
  if (!hit) return false;
  // Many applications fill the page with a part of their own, which nobody presses either.
  if (isBarePage(element)) return hit === element || hit === document.documentElement || isIdle(hit);
  if (liesIn(element, hit)) return true;
  if (hit.closest('label')?.control === element || showsTextOf(element, hit)) return true;
  if (isTickedBy(element, hit)) return true;
  const isPassedOn = getComputedStyle(element).pointerEvents === 'none' && hit.contains(element);
  return isPassedOn && !ignoresPointer(element);
}

const controls = 'a[href], button, input, select, textarea, [role=button], [role=link]';

/** Boxes and radio buttons lie unseen over what their labels draw in their place. */
function isTickedBy(part: Element, hit: Element): boolean {
  const label = part.closest(`label, ${controls}`);
  return label instanceof HTMLLabelElement && label.control === hit && hit.matches(ticked);
}

const ticked = '[type=checkbox], [type=radio]';

/** Pages switch off links and buttons so, too. An icon in a button only passes on what the button gets. */
export function ignoresPointer(element: Element): boolean {
  const control = element.closest(controls);
  return control !== null && getComputedStyle(control).pointerEvents === 'none';
}

/** The text of a component is found as the component, and yet lies in the part that shows it. */
function showsTextOf(part: Element, component: Element): boolean {
  if ((part.getRootNode() as ShadowRoot).host !== component) return false;
  const shown = [...part.querySelectorAll('slot')].flatMap(slot => slot.assignedNodes());
  return shown.some(node => node.nodeType === Node.TEXT_NODE && node.textContent!.trim() !== '');
}

export const parentOf = (node: Node): Node | null =>
  (node as Element).assignedSlot ?? node.parentNode ?? (node as ShadowRoot).host ?? null;

export const middle: PressPlace = { x: 50, y: 50 };

/** The box around a bent line has its middle beside it. */
function middleOfLine(element: Element): Point | undefined {
  if (!(element instanceof SVGGeometryElement) || getComputedStyle(element).fill !== 'none') return undefined;
  const halfWay = element.getPointAtLength(element.getTotalLength() / 2);
  return halfWay.matrixTransform(element.getScreenCTM() ?? undefined);
}

/** The middle of the element, or another place of it. */
export function middleOf(element: Element, place?: PressPlace | null): Point | undefined {
  const { width, height } = boxAround(element);
  if (!width && !height) return undefined;
  const { x, y } = place ? placeOf(element, place) : (middleOfLine(element) ?? placeOf(element, middle));
  const within = (at: number, end: number) => Math.min(Math.max(at, 0), end - 1);
  return { x: within(x, innerWidth), y: within(y, innerHeight) };
}

const largestHandlePixels = 48;
const besidePixels = 3;

/** Crosshairs, and handles at edges, come to where the pointer is: whoever presses there means what lies below, too. */
export function comesWithPointer(hit: Element | undefined, { x, y }: Point): boolean {
  if (!hit || hit.textContent?.trim() || !/absolute|fixed/.test(getComputedStyle(hit).position)) return false;
  const { left, top, width, height } = hit.getBoundingClientRect();
  const isOnMiddle = Math.min(Math.abs(left + width / 2 - x), Math.abs(top + height / 2 - y)) <= besidePixels;
  return isOnMiddle && Math.min(width, height) <= largestHandlePixels;
}

/** The first of the points at which a press reaches the element. */
export function freePoint(
  element: Element,
  points: readonly Point[],
  isFirstWanted: boolean,
  isOverdue: boolean,
): Point | undefined {
  const [first] = points;
  if (isFirstWanted && receivesEvents(element, elementAt(first!))) return first;
  // Another place may mean something else: it counts only when this one stays covered.
  if (isFirstWanted && !isOverdue) return undefined;
  // What closes a dialog around it does so only where it is pressed itself.
  return (
    points.find(point => elementAt(point) === element) ??
    onWords(
      element,
      points.find(point => receivesEvents(element, elementAt(point))),
    )
  );
}

const isWord = (text: string | null = ''): boolean => /[\p{L}\p{N}]/u.test(text ?? '');

/** In the middle of a tab or a chip there may be the cross that takes it away: people press the words. */
function onWords(element: Element, point: Point | undefined): Point | undefined {
  if (!point || isWord(elementAt(point)?.textContent)) return point;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { currentNode: text } = texts;
    if (!isWord(text.textContent) || belongsToOther(text.parentElement!, element)) continue;
    const range = new Range();
    range.selectNodeContents(text);
    const { left, top, width, height } = range.getBoundingClientRect();
    // A word for screen readers alone.
    if (!width || !height) continue;
    const middle = { x: left + width / 2, y: top + height / 2 };
    const hit = elementAt(middle);
    // What only screen readers say runs out of its box, over what lies around.
    return hit?.contains(text) && receivesEvents(element, hit) ? middle : point;
  }
  return point;
}

/** Cards hold links and buttons of their own, which lead elsewhere. */
const belongsToOther = (part: Element, whole: Element): boolean =>
  !whole.role && isMadeByPage(whole) && !isMadeByPage(part);

/** Such as a card or an event of a calendar: what becomes of a press there is decided by the page alone. */
export const isMadeByPage = (element: Element): boolean =>
  !element.closest('a, button, input, select, textarea, label, summary, [role=button], [role=option]');
