import { editorAround, getTagNameFromElement, membersOf } from '../../model/page/dom/index.ts';
import { type AdjustedTarget, adjustTarget, getEventPath } from './adjust-target.ts';
import { elementsAtPoint } from './elements-at-point.ts';

const wholeRoles = ['button', 'checkbox', 'link', 'menuitem', 'option', 'radio', 'switch', 'tab'];
/** Whatever is inside these is a part of their looks. */
const wholes = ['a', ...wholeRoles.map(role => `[role=${role}]`)].join();
const controls = 'button, input, select, textarea, summary, [contenteditable]';
/** They are there for their looks: what is pressed is the button around them. */
const forLooks = ':is([role=presentation], [role=none]):is([role=button][aria-label] *)';
const largestIconPixels = 64;
const widestCaretPixels = 3;

/** What somebody who presses there would say that they press: the link and not a word in it, the icon and not a line. */
export function pressedElement(event: Event): AdjustedTarget {
  const { path, target } = adjustTarget(...hitBy(event));
  if (!path || !target) return { path, target };
  const around = path.find(
    node =>
      node instanceof Element && membersOf(node).matches(`:is(${controls}, ${wholes}):not(${forLooks})`),
  ) as Element | undefined;
  const drawing = drawingAround(target);
  const isWhole = around && membersOf(around).matches(wholes) && !(drawing && isOwnButton(drawing, around));
  const found = isWhole ? around : (drawing ?? editorAroundEmptyLine(target));
  return found ? { path: path.slice(path.indexOf(found)), target: found } : { path, target };
}

/** Editors that draw their caret themselves have it under the pointer at a second click. */
function hitBy(event: Event): [EventTarget | null, EventTarget[]] {
  const path = getEventPath(event);
  const [hit] = path;
  if (!(hit instanceof HTMLElement) || !isDrawnCaret(hit)) return [event.target, path];
  const { clientX, clientY } = event as MouseEvent;
  const below = elementsAtPoint(clientX, clientY).find(element => element !== hit);
  if (!below) return [event.target, path];
  const around: Node[] = [];
  for (let at: Node | null = below; at; at = at.parentNode ?? (at as ShadowRoot).host ?? null)
    around.push(at);
  return [below, around];
}

function isDrawnCaret(element: HTMLElement): boolean {
  const { width, height } = membersOf(element).getBoundingClientRect();
  return width <= widestCaretPixels && height > 2 * width && !membersOf(element).textContent?.trim();
}

/** Chips and tabs may end with a cross that takes them away; a real link or button cannot hold another. */
function isOwnButton(drawing: Element, whole: Element): boolean {
  if (getTagNameFromElement(whole) === 'a' || !membersOf(whole).matches('[role=button], [role=tab]'))
    return false;
  const before = document.createRange();
  before.setStart(whole, 0);
  before.setEndBefore(drawing);
  const text = before.toString().trim();
  return text !== '' && text === membersOf(whole).textContent?.trim();
}

/** In a large drawing each part may do something of its own. */
function drawingAround(part: Element): Element | undefined {
  if (!(part instanceof SVGElement)) return undefined;
  let drawing = part;
  while (drawing.ownerSVGElement) drawing = drawing.ownerSVGElement;
  const { width, height } = drawing.getBoundingClientRect();
  return Math.max(width, height) <= largestIconPixels ? drawing : undefined;
}

/** The next letter makes another line of it, which could not be found again. */
function editorAroundEmptyLine(target: Element): Element | undefined {
  const line = membersOf(target as HTMLElement);
  if (!line.isContentEditable || line.textContent?.trim()) return undefined;
  const isEmpty = [...line.children].every(child => getTagNameFromElement(child) === 'br');
  return isEmpty ? editorAround(target as HTMLElement) : undefined;
}
