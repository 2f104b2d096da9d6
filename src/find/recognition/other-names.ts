import { getTextAround, membersOf, textIn } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { leadsNowhere, leadsToSame } from './element/codes.ts';
import { hasName, otherNumbers } from './element/names.ts';
import type { Relative } from './element/relatives.ts';
import { textsIn } from './words/texts.ts';
import { splitWords } from './words/words.ts';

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
  const { getAttribute } = membersOf(element);
  const isLink = href !== undefined && !leadsNowhere(href);
  if (isLink && (leadsToSame(href, getAttribute.call(element, 'href')) || !ofRecord.test(textIn(element))))
    return false;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const said: (string | null)[] = ['aria-label', 'title'].map(name => getAttribute.call(element, name));
  while (texts.nextNode()) said.push((texts.currentNode as Text).data);
  return said.some(text => text && numbered.test(text) && !inBrackets.test(text));
}

/** So near stand neighbours, in words. */
const near = 3;

const onlyWords = /^[\p{L}\p{N}\s]+$/u;

/** What is only read out has no size. */
const isSeen = ({ parentElement }: Text): boolean => (parentElement?.getBoundingClientRect().width ?? 0) > 1;

/**
 * An icon that says "Next page" now is the arrow of a calendar only where that stood. One that is written out by now says no
 * more than it was drawn with: a bin is no "Delete account".
 */
export function isOtherByNewName(recorded: ElementSelector, { element, newWords }: Relative): boolean {
  if (!newWords.length) return false;
  if (!membersOf(element).querySelector('svg, img, i')) {
    const shown = Array.from(textsIn(element)).filter(isSeen);
    const said = shown.map(({ data }) => data).join(' ');
    if (onlyWords.test(said) && newWords.some(word => splitWords(said).includes(word))) return true;
  }
  if (hasName(recorded)) return false;
  const [last] = splitWords(recorded.text_before ?? '').slice(-1);
  const [first] = splitWords(recorded.text_after ?? '');
  const now = getTextAround(element);
  const isBetween =
    splitWords(now.before).slice(-near).includes(last!) ||
    splitWords(now.after).slice(0, near).includes(first!);
  return Boolean(last || first) && !isBetween;
}
