import {
  editorAround,
  elementsAtPoint,
  getTagNameFromElement,
  leaveOut,
  membersOf,
  parentElementOf,
} from '../../model/page/dom/index.ts';
import { type AdjustedTarget, adjustTarget, getEventPath } from './adjust-target.ts';
import { followsPointer } from './pointer-followers.ts';
import { iconName, wordsOfMakers } from './records/spoken-icons.ts';

const wholeRoles = ['button', 'checkbox', 'link', 'menuitem', 'option', 'radio', 'slider', 'switch', 'tab'];
/** Whatever is inside these is a part of their looks. */
const wholes = ['a', ...wholeRoles.map(role => `[role=${role}]`)].join();
const controls = 'button, input, select, textarea, summary, [contenteditable]';
/** Parts of a button that are there for their looks: what is pressed is the button around them. */
const forLooks = ':is([role=presentation], [role=none]):is([role=button][aria-label] *)';
const pressed = (selectors: string): string => `:is(${selectors}):not(${forLooks})`;
const largestIconPixels = 64;
const widestCaretPixels = 3;
const largestMarkPixels = 8;

/** What somebody who presses there would say that they press: the link and not a word in it, the icon and not a line. */
export function pressedElement(event: Event): AdjustedTarget {
  const { path, target } = adjustTarget(...hitBy(event));
  if (!path || !target) return { path, target };
  const around = path.find(
    node => node instanceof Element && membersOf(node).matches(pressed(`${controls}, ${wholes}`)),
  ) as Element | undefined;
  const drawing = drawingAround(target);
  const whole = around && membersOf(around).matches(wholes) ? around : undefined;
  const found = whole ? (ownPartOf(whole, target) ?? whole) : (drawing ?? editorAroundEmptyLine(target));
  return found ? { path: path.slice(path.indexOf(found)), target: found } : { path, target };
}

/** Editors that draw their caret themselves have it under the pointer at a second click, and maps their crosshairs. */
function hitBy(event: Event): [EventTarget | null, EventTarget[]] {
  const path = getEventPath(event);
  const [hit] = path;
  const press = event as MouseEvent;
  if (!(hit instanceof Element) || !(isDrawnCaret(hit) || followsPointer(hit, press)))
    return [event.target, path];
  const below = elementsAtPoint(press.clientX, press.clientY).find(
    element => element !== hit && !followsPointer(element, press) && !isMark(element),
  );
  if (!below) return [event.target, path];
  const around: Node[] = [];
  for (let at: Node | null = below; at; at = at.parentNode ?? (at as ShadowRoot).host ?? null)
    around.push(at);
  return [below, around];
}

/** Of a line that is drawn to the pointer. */
function isMark(element: Element): boolean {
  if (element instanceof SVGElement) return false;
  const { width, height } = membersOf(element).getBoundingClientRect();
  return Math.max(width, height) <= largestMarkPixels;
}

function isDrawnCaret(element: Element): boolean {
  if (element instanceof SVGElement) return false;
  const { width, height } = membersOf(element).getBoundingClientRect();
  return width <= widestCaretPixels && height > 2 * width && !membersOf(element).textContent?.trim();
}

/** What is there does something else than the whole, as the cross in an entry or the heart on a card. */
export function ownPartOf(whole: Element, hit: Element): Element | undefined {
  for (let part: Element | null = hit; part && part !== whole; part = parentElementOf(part)) {
    if (membersOf(part).matches(`${pressed(controls)}, ${ownOpener}`) || isOwnPart(part, whole)) return part;
  }
  return undefined;
}

/** A real link cannot hold another. */
function isOwnPart(part: Element, whole: Element): boolean {
  if (getTagNameFromElement(whole) === 'a') return false;
  if (part instanceof HTMLLabelElement) return part.control !== null;
  if (part instanceof SVGElement && drawingAround(part) !== part) return false;
  if (isCross(part, whole)) return true;
  if (part instanceof SVGElement) return false;
  const [own, all] = [part, whole].map(each => membersOf(each).textContent?.trim() ?? '');
  const title = membersOf(part).getAttribute('title')?.trim();
  if (own === all) return false;
  if (isToChange(part, whole)) return true;
  return (title && !all!.includes(title)) || (isForHand(part) && !isForHand(whole));
}

const changing = ['clear', 'close', 'delete', 'edit', 'remove'];

/** An entry may be deleted by an icon in it, which is known by itself wherever it stands by then. */
function isToChange(part: Element, entry: Element): boolean {
  if (hasWord(part) || membersOf(entry).matches('[role=button], [role=menuitem]')) return false;
  const said = membersOf(entry).textContent?.toLowerCase() ?? '';
  return (
    changing.includes(iconName(wordsOfMakers(part)) ?? '') && !changing.some(word => said.includes(word))
  );
}

const isForHand = (element: Element): boolean => getComputedStyle(element).cursor === 'pointer';

const opening = '[aria-expanded], [aria-haspopup]:not([aria-haspopup=false])';
/** An entry may hold a menu that opens only where its words are: beside them, the entry itself is chosen. */
const ownOpener = `[tabindex]:is(${opening})`;

/** Chips and tabs may end with a cross that takes them away. What opens something has an arrow there. */
function isCross(sign: Element, whole: Element): boolean {
  if (!membersOf(whole).matches(`:is([role=button], [role=tab]):not(${opening})`) || hasWord(sign))
    return false;
  const [before, all] = [document.createRange(), membersOf(whole).textContent ?? ''];
  before.setStart(whole, 0);
  before.setEndBefore(sign);
  const text = before.toString().trim();
  return text !== '' && text === all.slice(0, all.length - (sign.textContent?.length ?? 0)).trim();
}

/** Fonts of icons draw a sign in place of a word such as "close", and the title of a drawing is for screen readers. */
export function hasWord(element: Element): boolean {
  const titles = [...membersOf(element).querySelectorAll('svg title, svg desc')];
  const text = leaveOut(titles, () => membersOf(element).textContent?.trim() ?? '');
  if (!/[\p{L}\p{N}]/u.test(text)) return false;
  if (!/^\w{4,}$/.test(text)) return true;
  const drawn = document.createRange();
  drawn.selectNodeContents(element);
  const size = Number.parseFloat(getComputedStyle(element).fontSize);
  return Math.abs(drawn.getBoundingClientRect().width - size) > 1;
}

/** In a large drawing each part may do something of its own. */
export function drawingAround(part: Element): Element | undefined {
  if (!(part instanceof SVGElement)) return undefined;
  let drawing = part;
  while (drawing.ownerSVGElement) drawing = drawing.ownerSVGElement;
  const { width, height } = drawing.getBoundingClientRect();
  return Math.max(width, height) <= largestIconPixels ? placeOfDrawings(drawing) : undefined;
}

/** Stars that fill and hearts that light up have a drawing for each state there: the pointer may have changed it. */
function placeOfDrawings(drawing: SVGElement): Element {
  const layer = layerOf(drawing);
  const place = parentElementOf(layer);
  const others = place ? [...membersOf(place).children].filter(each => each !== layer) : [];
  const isOneOfSeveral =
    layer === drawing
      ? others.some(each => each instanceof SVGElement) &&
        !others.some(each => membersOf(each).checkVisibility())
      : others.length > 0 && others.every(each => isDrawnOver(each, drawing));
  return place && (isOneOfSeveral || isAllThatShows(drawing, place)) ? place : drawing;
}

/** A label that is read to those who can't see its drawing: whoever presses its middle presses that. */
function isAllThatShows(drawing: SVGElement, label: Element): boolean {
  if (!(label instanceof HTMLLabelElement && label.control)) return false;
  const [inner, outer] = [drawing, label].map(each => membersOf(each).getBoundingClientRect());
  const [x, y] = [outer!.left + outer!.width / 2, outer!.top + outer!.height / 2];
  return inner!.left < x && x < inner!.right && inner!.top < y && y < inner!.bottom;
}

/** All that holds nothing but the drawing. */
function layerOf(drawing: SVGElement): Element {
  let layer: Element = drawing;
  for (let at = parentElementOf(layer); at && isOnlyDrawing(at); at = parentElementOf(at)) layer = at;
  return layer;
}

const isOnlyDrawing = (element: Element): boolean =>
  membersOf(element).childElementCount === 1 && !membersOf(element).textContent?.trim();

/** Whether it is the layer of another drawing in the same place. */
function isDrawnOver(layer: Element, drawing: SVGElement): boolean {
  const other = membersOf(layer).querySelector('svg');
  if (!other || layerOf(other) !== layer) return false;
  const [one, two] = [drawing, other].map(each => each.getBoundingClientRect());
  return Math.hypot(one!.x - two!.x, one!.y - two!.y, one!.width - two!.width) < 1;
}

/** The next letter makes another line of it, which could not be found again. */
function editorAroundEmptyLine(target: Element): Element | undefined {
  const line = membersOf(target as HTMLElement);
  if (!line.isContentEditable || line.textContent?.trim()) return undefined;
  const isEmpty = [...line.children].every(child => getTagNameFromElement(child) === 'br');
  return isEmpty ? editorAround(target as HTMLElement) : undefined;
}
