import { insertedSelector, membersOf } from '../../model/page/dom/index.ts';

/** What we have put into the page, or lies in it. */
export const isOwnElement = (element: Element): boolean =>
  membersOf(element).closest(insertedSelector) !== null;
