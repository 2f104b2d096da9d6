/** Every element that we put into a page has an id with this end. */
const idEnd = '-22b76b1b-4c57-4644-98ab-6f2ff555d1cc';

export const VORN_OVERLAY_ID = `vorn-selection-overlay${idEnd}`;
export const VORN_HIGHLIGHT_ID = `vorn-selection-highlight${idEnd}`;
const VORN_SECONDARY_IFRAME_ID = `vorn-secondary-iframe${idEnd}`;
const VORN_DRAGGABLE_DIV_ID = `vorn-draggable-div${idEnd}`;
/** For hosts that show a third frame, like the next one. */
export const VORN_TERTIARY_IFRAME_ID = `vorn-tertiary-iframe${idEnd}`;
export const VORN_SECONDARY_DRAGGABLE_DIV_ID = `vorn-secondary-draggable-div${idEnd}`;

/** The parts of the overlay carry its id as their class; it never counts as the element under the pointer. */
export const VORN_OVERLAY_CLASS = VORN_OVERLAY_ID;

/** Events on elements of this class are not recorded. */
export const VORN_IGNORE_ELEMENT_CLASS = 'vorn-element-ignore-actions';

/** Nor are events on elements with one of these ids. */
export const VORN_INSERTED_ELEMENTS: readonly string[] = [
  VORN_OVERLAY_ID,
  VORN_HIGHLIGHT_ID,
  VORN_OVERLAY_CLASS,
  `vorn-iframe${idEnd}`,
  `vorn-iframe-draggable${idEnd}`,
  VORN_SECONDARY_IFRAME_ID,
  VORN_DRAGGABLE_DIV_ID,
];

/** Whatever we have put into a page. */
export const insertedSelector = [
  `.${VORN_IGNORE_ELEMENT_CLASS}`,
  `.${VORN_OVERLAY_CLASS}`,
  ...VORN_INSERTED_ELEMENTS.map(id => `#${id}`),
].join();

export function createIgnoredDomElement<Tag extends keyof HTMLElementTagNameMap>(
  tagName: Tag,
): HTMLElementTagNameMap[Tag];
export function createIgnoredDomElement(tagName: string): HTMLElement;
export function createIgnoredDomElement(tagName: string): HTMLElement {
  const element = document.createElement(tagName);
  element.className = VORN_IGNORE_ELEMENT_CLASS;
  return element;
}

export function destroyElement(element: Element): void {
  element.remove();
}

export function removeOverlayById(id: string): void {
  const element = document.getElementById(id);
  if (element) destroyElement(element);
}
