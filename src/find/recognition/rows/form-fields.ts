/*
 * Looks through the element's own root for another element of the same tag with the same name, and
 * says yes only if there is none.
 */
import { getInputLabelFromElement, maybeGetRootNode, membersOf } from '../../../model/page/dom/index.ts';
import { isShowing } from '../element/own-values.ts';
import { columnOf } from './columns.ts';

/** A form has it once for each record, whatever is written in the fields beside it. */
export function isOnlyOfItsName(element: Element): boolean {
  const name = isShowing(element) && nameOf(element);
  if (!name) return false;
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const all = Array.from(root.querySelectorAll(CSS.escape(membersOf(element).localName)));
  // The others are not asked for isShowing: any namesake of that tag counts.
  return !all.some(other => other !== element && nameOf(other) === name);
}

function nameOf(field: Element): string | null | undefined {
  const read = (key: string) => membersOf(field).getAttribute(key);
  // With || an empty label or attribute also passes on to the next source.
  return getInputLabelFromElement(field) || read('aria-label') || read('placeholder') || columnOf(field);
}
