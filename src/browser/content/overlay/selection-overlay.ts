import {
  elementsAtPoint,
  getAttributePropertyMap,
  getTagNameFromElement,
  membersOf,
  removeOverlayById,
  VORN_HIGHLIGHT_ID,
  VORN_OVERLAY_ID,
} from '../../../model/page/dom/index.ts';
import { HIDDEN_VALUE } from '../../../model/page/index.ts';
import { WALKTHROUGH_TARGET_ATTRIBUTE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import {
  addToPage,
  createOverlayElement,
  insertStyleSheet,
  OVERLAY_SUBTEXT_ID,
  OVERLAY_TEXT_ID,
  OverlayClass,
  placeOver,
  showAboveDialogs,
} from './parts.ts';

/** Covers the page while the user picks an element of it. */
export function renderSelectionOverlay(
  text: string,
  requestAttention = false,
  walkthrough = false,
  subtext?: string,
): HTMLElement {
  const overlay = createOverlayElement(
    'div',
    OverlayClass.OVERLAY,
    ...(walkthrough ? [OverlayClass.WALKTHROUGH] : []),
  );
  overlay.id = VORN_OVERLAY_ID;
  insertStyleSheet(overlay);
  const marks = createOverlayElement('div', OverlayClass.MARKS);
  if (text && !walkthrough) marks.append(createText(text, requestAttention, subtext));
  const box = createOverlayElement('div', OverlayClass.BOX);
  box.id = VORN_HIGHLIGHT_ID;
  marks.append(box);
  overlay.append(marks);
  addToPage(overlay);
  // A guide speaks above its overlay.
  if (!walkthrough) showAboveDialogs(marks);
  hideSelectionHighlight();
  return overlay;
}

export const removeSelectionOverlay = (): void => removeOverlayById(VORN_OVERLAY_ID);

function createText(text: string, requestAttention: boolean, subtext: string | undefined): HTMLElement {
  const element = createOverlayElement(
    'vornOverlayText',
    OverlayClass.TEXT,
    ...(requestAttention ? [OverlayClass.REQUEST_ATTENTION] : []),
  );
  element.id = OVERLAY_TEXT_ID;
  element.textContent = text;
  if (subtext) {
    const line = createOverlayElement('vornOverlaySubtext', OverlayClass.SUBTEXT);
    line.id = OVERLAY_SUBTEXT_ID;
    line.textContent = subtext;
    element.append(line);
  }
  return element;
}

/** The pointer is on nothing of this document. */
export const hideSelectionHighlight = (): void =>
  document.getElementById(VORN_HIGHLIGHT_ID)?.style.setProperty('display', 'none');

/** Attributes by which people tell elements apart. */
const labelKeys = ['id', 'name', 'className', 'role', 'for', 'type', 'value', 'href'];

const described = new WeakMap<HTMLElement, Element>();

/**
 * Marks the element under the pointer and says what it is. Where several lie on each other, `overlapIndex` takes one
 * that is further down.
 */
export function positionSelectionHighlight(
  { clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>,
  walkthroughTargetsOnly = false,
  overlapIndex = 0,
): Element | undefined {
  const stacked = elementsAtPoint(clientX, clientY);
  return highlightSelection(stacked[overlapIndex % (stacked.length || 1)], walkthroughTargetsOnly);
}

/** The same for an element that the keyboard has come to. */
export function highlightSelection(
  element: Element | undefined,
  walkthroughTargetsOnly = false,
): Element | undefined {
  const box = document.getElementById(VORN_HIGHLIGHT_ID);
  if (!box) return undefined;
  const isOffered =
    element && (!walkthroughTargetsOnly || membersOf(element).hasAttribute(WALKTHROUGH_TARGET_ATTRIBUTE));
  box.style.setProperty('display', isOffered ? 'block' : 'none');
  if (!isOffered) return undefined;
  placeOver(box, element);
  moveTextAside(box);
  // Reading an element takes longer than the pointer stays in one place.
  if (described.get(box) !== element) box.replaceChildren(describe(element));
  described.set(box, element);
  placeLabel(box);
  return element;
}

/** Whoever has come to an element wants to see the page: the text goes to the edge that is further away. */
function moveTextAside(box: HTMLElement): void {
  const text = document.getElementById(OVERLAY_TEXT_ID);
  const { top, bottom } = box.getBoundingClientRect();
  text?.style.setProperty('font-size', '26px');
  text?.style.setProperty('margin', '16px');
  text?.style.setProperty('align-self', top + bottom > innerHeight ? 'flex-start' : 'flex-end');
}

function describe(element: Element): HTMLElement {
  const label = createOverlayElement('div', OverlayClass.LABEL);
  const tag = createOverlayElement('div', OverlayClass.BOLD_LABEL);
  tag.textContent = `<${getTagNameFromElement(element)}>`;
  label.append(tag);
  const values = getAttributePropertyMap(element);
  for (const key of labelKeys.filter(each => values[each])) {
    const line = createOverlayElement('div');
    const name = createOverlayElement('span', OverlayClass.BOLD_LABEL);
    name.textContent = `${key}: `;
    line.append(
      name,
      membersOf(element).matches('[type=password]') && key === 'value' ? HIDDEN_VALUE : values[key]!,
    );
    label.append(line);
  }
  return label;
}

/** Below the box, or above it at the window's lower edge. */
function placeLabel(box: HTMLElement): void {
  const label = box.firstElementChild as HTMLElement;
  const { top, bottom } = box.getBoundingClientRect();
  const height = label.offsetHeight;
  const hasRoom = bottom + height <= innerHeight || top < height;
  label.style.setProperty('top', hasRoom ? '100%' : 'auto');
  label.style.setProperty('bottom', hasRoom ? 'auto' : '100%');
}
