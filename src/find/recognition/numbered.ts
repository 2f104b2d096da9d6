import { membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { leadsNowhere, leadsToSame } from './codes.ts';
import { otherNumbers } from './names.ts';
import type { Relative } from './relatives.ts';

/** "Table 4", "Order 5032 is on its way", "Invoice 1044 (PDF)", and neither "Inbox (3)" nor "Delete 3 files". */
const numbered =
  /\p{L}[^\p{L}\p{N}]*\p{N}+(?:\W*$|\s*[:(–-]|\s+(?:is|was|has|now|for|from|by|ist|war|hat|wird|wurde|jetzt|für|von|est|a|pour|es|ha|para|per)(?!\p{L}))/u;
const inBrackets = /[([{（]\s*\p{N}+\s*[)\]}）]\W*$/u;
/** Such as an order has, unlike a release. */
const ofRecord = /(?<![\d.,])\d{3,}(?![\d.,])/;

/**
 * "Table 7" is another thing than "Table 4". How many there are may change, and which release it is: counts stand in
 * brackets, in a box of their own or before what is counted, and a link leads where it leads.
 */
export function isOtherByNumber({ href }: ElementSelector, { element, likeness }: Relative): boolean {
  if (likeness !== otherNumbers) return false;
  const { getAttribute, textContent } = membersOf(element);
  const isLink = href !== undefined && !leadsNowhere(href);
  if (isLink && (leadsToSame(href, getAttribute.call(element, 'href')) || !ofRecord.test(textContent ?? '')))
    return false;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const said: (string | null)[] = ['aria-label', 'title'].map(name => getAttribute.call(element, name));
  while (texts.nextNode()) said.push((texts.currentNode as Text).data);
  return said.some(text => text && numbered.test(text) && !inBrackets.test(text));
}
