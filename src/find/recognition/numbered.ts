import { membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { leadsNowhere } from './codes.ts';
import { otherNumbers } from './names.ts';
import type { Relative } from './relatives.ts';

/** "Table 4", and neither "Inbox (3)" nor "Delete 3 files". */
const endsWithNumber = /\p{L}\W*\p{N}+\W*$/u;
const inBrackets = /[([{（]\s*\p{N}+\s*[)\]}）]\W*$/u;

/**
 * "Table 7" is another thing than "Table 4". How many there are may change, and which release it is: counts stand in
 * brackets, in a box of their own or before what is counted, and a link leads where it leads.
 */
export function isOtherByNumber({ href }: ElementSelector, { element, likeness }: Relative): boolean {
  if (likeness !== otherNumbers || (href && !leadsNowhere(href))) return false;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const said: (string | null)[] = ['aria-label', 'title'].map(name => membersOf(element).getAttribute(name));
  while (texts.nextNode()) said.push((texts.currentNode as Text).data);
  return said.some(text => text && endsWithNumber.test(text) && !inBrackets.test(text));
}
