import { getCaption, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { fields, written } from '../words/texts.ts';

/** They show what was written or chosen there last, and are called by what stands beside them. */
const showing = `${written}, select, [role=textbox], [contenteditable]:not([contenteditable=false]), [role=combobox], [aria-haspopup=listbox]`;

export const isShowing = (element: Element): boolean => membersOf(element).matches(showing);

/** Its text is what somebody has written or chosen there. A list says what it offers. */
export const isTextOfOthers = (element: Element): boolean =>
  isShowing(element) && membersOf(element).localName !== 'select';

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

/** What people take for the name of a field that has none. */
export const captionOf = (field: Element): string | undefined => getCaption(boxOfValue(field) ?? field);
