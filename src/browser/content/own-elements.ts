import {
  membersOf,
  VORN_IGNORE_ELEMENT_CLASS,
  VORN_INSERTED_ELEMENTS,
  VORN_OVERLAY_CLASS,
} from '../../model/page/dom/index.ts';

const ownSelector = [
  `.${VORN_IGNORE_ELEMENT_CLASS}`,
  `.${VORN_OVERLAY_CLASS}`,
  ...VORN_INSERTED_ELEMENTS.map(id => `#${id}`),
].join();

/** What we have put into the page, or lies in it. */
export const isOwnElement = (element: Element): boolean => membersOf(element).closest(ownSelector) !== null;
