import { elementsAtPoint, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { holds } from './components.ts';
import { focusedElement } from './element-steps.ts';
import { controls } from './press-place.ts';

const smallestFieldPixels = 5;
/** Of several lines. */
const smallestTextPixels = 20;

/** Spreadsheets lay it over the cell as soon as somebody writes. The letters after the first belong to the same keys. */
let begunWith: Element | undefined;

export function beginKeysIn(element: Element): void {
  begunWith = isKeyReader(element) ? element : undefined;
}

export function endKeys(): void {
  begunWith = undefined;
}

/**
 * Editors of code, and terminals, read the keyboard through a field that nobody sees. What it holds is of no use: what
 * counts there is the keys.
 */
export function isKeyReader(element: Element): boolean {
  if (element === begunWith) return true;
  if ('editContext' in element && element.editContext) return true;
  const { width, height } = element.getBoundingClientRect();
  if (isOutsidePage(element) || isBehindPage(element)) return true;
  if ((element as HTMLElement).isContentEditable)
    return !element.checkVisibility({ opacityProperty: true }) || isCutOff(element);
  // A field of one line may be narrow for as long as it is empty.
  if (element.localName === 'input') return !width || Math.max(width, height) < smallestFieldPixels;
  if (element.localName !== 'textarea') return false;
  const isSmall = [element, element.parentElement].some(each => {
    const { width = smallestFieldPixels, height = smallestFieldPixels } = each?.getBoundingClientRect() ?? {};
    return Math.min(width, height) < smallestFieldPixels;
  });
  const hasNoRoom = Math.max(width, height) < smallestTextPixels;
  return isSmall || hasNoRoom || !element.checkVisibility({ opacityProperty: true });
}

/** An empty one of which nothing is cut off grows with what is written. */
const isCutOff = (editor: Element): boolean =>
  [editor, editor.parentElement].some(each => {
    if (!each || getComputedStyle(each).overflowX === 'visible') return false;
    const { width, height } = each.getBoundingClientRect();
    return Math.min(width, height) < smallestFieldPixels;
  });

/** No scrolling brings it into view. */
export function isOutsidePage(element: Element): boolean {
  const { right, bottom } = membersOf(element).getBoundingClientRect();
  return right + scrollX <= 0 || bottom + scrollY <= 0;
}

/** Sheets keep it under the chosen cell until somebody writes. */
function isBehindPage(element: Element): boolean {
  let at: Element | null = element;
  while (at && !(Number.parseInt(getComputedStyle(at).zIndex, 10) < 0)) at = parentElementOf(at);
  if (!at) return false;
  const { x, y, width, height } = membersOf(element).getBoundingClientRect();
  const [above] = elementsAtPoint(x + width / 2, y + height / 2);
  return above !== undefined && !holds(element, above) && !holds(above, element);
}

/** Their text is drawn beside it: where somebody has pressed in that is where the caret is now. */
export function isDrawnText(pressed: Element): boolean {
  const focused = focusedElement();
  const isApart = focused !== document.body && !membersOf(focused).contains(pressed);
  return isApart && isKeyReader(focused) && !membersOf(pressed).closest(controls);
}
