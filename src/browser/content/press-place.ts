import { getTagNameFromElement, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { isInside, type PressPlace } from '../../model/page/index.ts';
import { followsPointer, isCrosshair } from './pointer-followers.ts';
import { drawingAround, hasWord, ownPartOf } from './pressed-element.ts';

const largestIconPixels = 48;
const smallestMapPixels = 150;

/** Fine enough for a place in something as large as a page. */
const share = (part: number, whole: number): number =>
  whole ? Math.round((part / whole) * 10_000) / 100 : 0;

export function placeInBox(
  { left, top, width, height }: DOMRect,
  { clientX, clientY }: { clientX: number; clientY: number },
): PressPlace {
  return { x: share(clientX - left, width), y: share(clientY - top, height) };
}

/** Beside an element that is drawn larger for the moment, its own size counts. */
export function placeAround(box: DOMRect, growth: number, event: MouseEvent): PressPlace {
  const place = placeInBox(box, event);
  if (growth === 1 || isInside(place)) return place;
  const [width, height] = [box.width / growth, box.height / growth];
  const own = new DOMRect(box.x + (box.width - width) / 2, box.y + (box.height - height) / 2, width, height);
  return placeInBox(own, event);
}

/**
 * Where somebody has pressed, if that says more than the element does: between two letters of an editor, on the track of
 * a slider, in a drawing. Everything else is pressed in its middle, whatever its size is then.
 */
export function tellingPlace(element: Element, event: MouseEvent): PressPlace | undefined {
  const { isContentEditable = false } = membersOf(element as HTMLElement);
  const place = placeInBox(membersOf(element).getBoundingClientRect(), event);
  const isTelling = isContentEditable
    ? hasText(element)
    : isUnderCrosshair(element, event) ||
      isSurface(element) ||
      isBeside(element, event) ||
      isOnDrawnSign(element, event) ||
      // What darkens the page around a dialog is a part of it, and closes it.
      (!isInside(place) && membersOf(element).matches('dialog, [popover]'));
  return isTelling ? place : undefined;
}

/** It shows the very place. */
function isUnderCrosshair(element: Element, event: MouseEvent): boolean {
  const hit = event.composedPath()[0] as Element;
  return hit !== element && isCrosshair(hit, event);
}

/**
 * It was pressed itself, and in its middle there is something that lies in it: an entry of the list, a card. Or it is as
 * large as a map, which has its buttons in it.
 */
function isBeside(element: Element, event: MouseEvent): boolean {
  if (!membersOf(element).firstElementChild) return false;
  const hit = event.composedPath()[0] as Element;
  if (hit !== element && !followsPointer(hit, event)) return isPartOfEntry(hit, element);
  return isLikeMap(element) || holdsPlaces(element) || partInMiddle(element) !== element;
}

/** A cross or an arrow that the element's own style draws beside its words: only the place of a press tells them apart. */
function isOnDrawnSign(element: Element, event: MouseEvent): boolean {
  if (event.composedPath()[0] !== element || !hasOwnText(element)) return false;
  const words = document.createRange();
  words.selectNodeContents(element);
  const isOnWords = [...words.getClientRects()].some(
    ({ left, right }) => event.clientX >= left && event.clientX <= right,
  );
  return !isOnWords && ['::before', '::after'].some(part => isSign(getComputedStyle(element, part)));
}

function isSign({ content, width }: CSSStyleDeclaration): boolean {
  const pixels = Number.parseFloat(width);
  return content !== 'none' && (pixels > 0 ? pixels <= largestIconPixels : /[^\s"]/.test(content));
}

/** As the line of a timetable, on which things lie where they belong. */
export function holdsPlaces(element: Element): boolean {
  const { firstElementChild: first, lastElementChild: last } = membersOf(element);
  const isLaid = [first, last].every(each => each && getComputedStyle(each).position === 'absolute');
  return isLaid && !hasOwnText(element);
}

function partInMiddle(element: Element): Element {
  const own = membersOf(element);
  const { left, top, width, height } = own.getBoundingClientRect();
  const middle = (own.getRootNode() as Document).elementFromPoint(left + width / 2, top + height / 2);
  return middle && own.contains(middle) ? middle : element;
}

const buttons = 'button, [role=button], [role=radio]';
const entries = `a, ${buttons}, [role=link], [role=menuitem], [role=option], [role=tab]`;

/**
 * Entries hold signs that may do something of their own, which only the page knows. Of a star, one half may count less, and
 * of two arrows one sorts downwards.
 */
function isPartOfEntry(hit: Element, entry: Element): boolean {
  if (!membersOf(entry).matches(entries)) return drawingAround(hit) === entry && isOneOfSeveral(hit, entry);
  if (membersOf(entry).matches(buttons) && !hasWord(entry)) return isOneOfSeveral(hit, entry);
  const isSign = !hasWord(hit) && hasWord(entry);
  return isSign || ownPartOf(entry, partInMiddle(entry)) !== undefined;
}

/** Lines of a drawing are one sign. */
function isOneOfSeveral(hit: Element, entry: Element): boolean {
  const isPressed = (part: Element) => getComputedStyle(part).pointerEvents !== 'none' && hasRoom(part);
  for (let part = hit; part !== entry; ) {
    const parent = parentElementOf(part);
    if (!parent) return false;
    const others = [...membersOf(parent).children].filter(other => other !== part);
    if (!(parent instanceof SVGElement) && others.some(isPressed)) return true;
    part = parent;
  }
  return false;
}

function hasRoom(element: Element): boolean {
  const { width, height } = membersOf(element).getBoundingClientRect();
  return width > 0 && height > 0;
}

/** Whatever it shows at the time lies on it. */
export function isLikeMap(element: Element): boolean {
  const { width, height } = membersOf(element).getBoundingClientRect();
  return Math.min(width, height) > smallestMapPixels && !hasOwnText(element);
}

const isWritten = (node: Node): boolean => node instanceof Text && node.data.trim() !== '';
export const hasOwnText = (element: Element): boolean => [...membersOf(element).childNodes].some(isWritten);

/** What nobody sees does not count. Reads no further than the first word: a whole page may have been pressed. */
function hasText(element: Element): boolean {
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const holder = parentElementOf(texts.currentNode);
    if (isWritten(texts.currentNode) && holder && membersOf(holder).checkVisibility()) return true;
  }
  return false;
}

export const controls =
  'button, input, select, textarea, option, label, a, summary, img, iframe, [role=button]';

/** Beside their tracks. */
const sliders = '[role=slider], input[type=range]';

function isSurface(element: Element): boolean {
  const own = membersOf(element);
  if (getTagNameFromElement(element) === 'canvas' || own.closest('[role=slider]')) return true;
  if (hasText(element)) return false;
  if (!own.matches('input') && own.parentElement?.querySelector(sliders)) return true;
  // Plans and photos are zoomed, or marked, where they are pressed.
  const isLargePicture = own.matches('img') && isLikeMap(element);
  const around = isLargePicture ? parentElementOf(element) : element;
  if ((around && membersOf(around).closest(controls)) || own.querySelector(controls)) return false;
  const { width, height } = own.getBoundingClientRect();
  return Math.max(width, height) > largestIconPixels;
}
