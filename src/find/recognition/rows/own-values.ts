import {
  getInputLabelFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  textIn,
} from '../../../model/page/dom/index.ts';
import { fields, written } from '../words/texts.ts';

/** They show what was written or chosen there last, and are called by what stands beside them. */
const showing = `${written}, select, [role=textbox], [contenteditable]:not([contenteditable=false]), [role=combobox], [aria-haspopup=listbox]`;

export const isShowing = (element: Element): boolean => membersOf(element).matches(showing);

/** What shows the value of the element, if it has one. To look for another, people write beside what is chosen. */
export function boxOfValue(element: Element): Element | undefined {
  if (!isShowing(element)) return undefined;
  const { matches } = membersOf(element);
  if (!matches.call(element, 'input[role=combobox]')) return element;
  let box = element;
  for (
    let around = parentElementOf(box);
    around && !holdsMore(around, element);
    around = parentElementOf(box)
  ) {
    box = around;
    if (textIn(box).trim()) break;
  }
  return box;
}

const holdsMore = (box: Element, field: Element): boolean =>
  Array.from(membersOf(box).querySelectorAll(`label, legend, ${fields}`)).some(other => other !== field);

/** A form has it once for each record, whatever is written in the fields beside it. */
export function isOnlyOfItsName(element: Element): boolean {
  const name = isShowing(element) && nameOf(element);
  if (!name) return false;
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const all = Array.from(root.querySelectorAll(CSS.escape(membersOf(element).localName)));
  return !all.some(other => other !== element && nameOf(other) === name);
}

function nameOf(field: Element): string | null | undefined {
  const read = (key: string) => membersOf(field).getAttribute(key);
  return getInputLabelFromElement(field) || read('aria-label') || read('placeholder');
}
