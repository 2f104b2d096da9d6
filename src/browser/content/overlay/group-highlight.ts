/*
 * Draws numbered boxes over elements that are alike, with a caption that says how many there are.
 * Boxes and caption are built in one detached group, which then goes into the layer that holds the
 * selection highlight. The boxes are placed by window coordinates, so they rely on that layer
 * being fixed to the window. Each call removes the group of the call before.
 */
import {
  getTagNameFromElement,
  isDisplayed,
  removeOverlayById,
  VORN_HIGHLIGHT_ID,
} from '../../../model/page/dom/index.ts';
import { isOwnElement } from '../own-elements.ts';
import { createOverlayElement, GROUP_ID, OverlayClass, placeOver } from './parts.ts';

interface ElementHighlight {
  /** The number that is shown. */
  index: number;
  role: 'chosen' | 'other';
  element: Element | undefined;
}

const neverShown = ['head', 'link', 'meta', 'script', 'style', 'template', 'title'];

/** Our own elements, and those that nobody can see. */
export const isExcludedFromHighlights = (element: Element): boolean =>
  isOwnElement(element) || neverShown.includes(getTagNameFromElement(element) ?? '') || !isDisplayed(element);

/** In document order. */
export function compareElements(a: Element, b: Element): number {
  if (a === b) return 0;
  // The position is a bit mask, so it is tested with "&": an element inside "a" gives 16 + 4 = 20,
  // which has the bit 4 for "following", and the ancestor sorts first.
  return a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1;
}

/** Marks elements that are alike, in place of those marked before. */
export function highlightSimilarElements(
  highlights: readonly ElementHighlight[],
  withoutCount = false,
): void {
  removeOverlayById(GROUP_ID);
  const group = createOverlayElement('vornOverlay');
  group.id = GROUP_ID;
  let count = 0;
  for (const { index, role, element } of highlights) {
    if (!element || isExcludedFromHighlights(element)) continue;
    // Only drawn boxes count. The labels keep the caller's numbers, so they may have gaps.
    count++;
    group.append(createBox(element, index, role));
  }
  if (!withoutCount) {
    const text = createOverlayElement('vornCountText', OverlayClass.TEXT);
    text.textContent = `${count} ${count > 1 ? 'elements' : 'element'} found`;
    for (const [property, value] of Object.entries({
      position: 'absolute',
      left: '50%',
      top: '60%',
      transform: 'translateX(-50%)',
    })) {
      text.style.setProperty(property, value);
    }
    group.append(text);
  }
  // Without a selection highlight in the document the group is dropped and nothing is shown.
  document.getElementById(VORN_HIGHLIGHT_ID)?.parentElement?.append(group);
}

function createBox(element: Element, index: number, role: ElementHighlight['role']): HTMLElement {
  const box = createOverlayElement('div', OverlayClass.BOX);
  if (role === 'other') box.style.setProperty('border-style', 'dashed');
  const number = createOverlayElement('div', OverlayClass.LABEL);
  number.textContent = String(index);
  number.style.setProperty('min-width', '0');
  box.append(number);
  placeOver(box, element);
  return box;
}
