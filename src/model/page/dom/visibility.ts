import { isInput, parentElementOf } from './element-kinds.ts';
import { membersOf } from './members.ts';

export function isDisplayed(element: Element): boolean {
  if (isInput(element) && element.type?.toLowerCase() === 'hidden') return false;
  const box = membersOf(element as HTMLElement);
  if (!box.offsetWidth && !box.offsetHeight && box.getClientRects().length === 0) return false;
  const style = getComputedStyle(element);
  return (
    Boolean(style) &&
    style.opacity !== '0' &&
    style.display !== 'none' &&
    style.visibility !== 'hidden' &&
    style.visibility !== 'collapse'
  );
}

/** Whether an element has room in the page. One without a box of its own has its content in the box around it. */
export function isLaidOut(element: Element, options?: CheckVisibilityOptions): boolean {
  let at: Element | null = element;
  while (at && !membersOf(at).checkVisibility(options)) {
    if (getComputedStyle(at).display !== 'contents') return false;
    at = parentElementOf(at);
  }
  return at !== null;
}

/** Also true for an element that lies under a clickable one, such as an image beneath a transparent link. */
export function isElementClickable(element: Element): boolean {
  if (reactsToClicks(element)) return true;
  const { left, top, width, height } = membersOf(element).getBoundingClientRect();
  const x = Math.round(left + width / 2);
  const y = Math.round(top + height / 2);
  if (x === 0 && y === 0) return false;
  const topmost = membersOf(document).elementFromPoint(x, y);
  return topmost !== null && reactsToClicks(topmost);
}

/** Listeners that were added otherwise cannot be seen from here; the pointer cursor often gives them away. */
function reactsToClicks(element: Element): boolean {
  const { onclick, onpointerdown, onpointerup } = membersOf(element as HTMLElement);
  return Boolean(onclick || onpointerdown || onpointerup) || getComputedStyle(element).cursor === 'pointer';
}
