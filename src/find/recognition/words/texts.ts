import { isLaidOut, membersOf, textIn } from '../../../model/page/dom/index.ts';
import { isNumber, splitWords, toPlainLetters } from './words.ts';

export const buttons =
  'button, input, select, textarea, [role=button], [role=checkbox], [role=radio], [role=switch]';
/** What is written in the fields of a row is no text of it, and may be its name. */
export const written =
  'input:not([type=checkbox], [type=radio], [type=hidden], [type=button], [type=submit]), textarea';
export const secrets = '[type=password], [type=hidden], [autocomplete^=cc-], [autocomplete=one-time-code]';
export const fields = 'input, select, textarea';
export const headings = 'h1, h2, h3, h4, h5, h6, [role=heading]';
/** What can be chosen in a field is no text of what the field stands in, and is another one with each letter typed there. */
export const choices = '[role=listbox]';
/** What stands over a part of the page, and is about all of it. */
export const titlesOfParts = `${headings}, legend, caption`;
/** What can be done there says nothing of a row, unless its heading is pressed to open it. */
export const notSaid = `:is(${buttons}):not(:is(${headings}) *)`;
/** They are rows also while they are alone. */
export const rowsByRole = 'li, tbody > tr, [role=row], [role=listitem]';
export const cells = 'td, th, [role=cell], [role=gridcell]';

/** What stands together in a row: "Kay Garland". */
export type Phrase = readonly string[];

export const phrasesOf = (part: Node, leftOut?: string): Phrase[] =>
  Array.from(textsIn(part, leftOut), ({ data }) => splitWords(data)).filter(words => words.length);

export const wordsOf = (part: Node): string[] => phrasesOf(part).flat();

/**
 * Names may be split, as into first and last name. A number is another one beside further numbers of its text: "13" is not
 * said by "12-13".
 */
export function says(said: readonly Phrase[], phrase: Phrase): boolean {
  if (phrase.some(word => !isNumber(word))) return holds(said.flat(), phrase);
  return said.some(words =>
    findIn(words, phrase).some(at => ![words[at - 1], words[at + phrase.length]].some(isNumberBeside)),
  );
}

const isNumberBeside = (word: string | undefined): boolean => word !== undefined && isNumber(word);

export const holds = (words: readonly string[], phrase: Phrase): boolean => findIn(words, phrase).length > 0;

/** Where the phrase begins, each time. */
export const findIn = (words: readonly string[], phrase: Phrase): number[] =>
  words.flatMap((_, at) => (phrase.every((word, offset) => words[at + offset] === word) ? at : []));

/** Told without asking how the page is drawn, which takes long. */
export function mentions(part: Node, phrases: readonly Phrase[]): boolean {
  const text = toPlainLetters(textIn(part));
  return phrases.every(phrase => phrase.every(word => text.includes(word)));
}

export function saysAll(part: Node, words: readonly string[]): boolean {
  const left = new Set(words);
  for (const { data } of textsIn(part)) {
    for (const word of splitWords(data)) left.delete(word);
    if (!left.size) return true;
  }
  return false;
}

export function hasWords(part: Node, leftOut?: string): boolean {
  for (const { data } of textsIn(part, leftOut)) if (splitWords(data).length) return true;
  return false;
}

/** Without what can be done there, and what nobody sees. */
export function* textsIn(part: Node, leftOut = notSaid): Generator<Text> {
  const nodes = document.createTreeWalker(part, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
  for (let node = nodes.nextNode(); node; ) {
    if (node.nodeType === Node.TEXT_NODE) yield node as Text;
    const isLeftOut =
      node instanceof Element && (membersOf(node).matches(`${leftOut}, ${choices}`) || !isLaidOut(node));
    node = isLeftOut ? nodeBehind(nodes) : nodes.nextNode();
  }
}

/** The next one that is not inside the current one. */
function nodeBehind(nodes: TreeWalker): Node | null {
  do {
    const next = nodes.nextSibling();
    if (next) return next;
  } while (nodes.parentNode());
  return null;
}

/** Numbers change: how many there are, and since when. */
export const namesFirst = (words: Iterable<string>): string[] => {
  const all = [...words];
  return [...all.filter(word => !isNumber(word)), ...all.filter(isNumber)];
};

/** One row may offer what another does not. */
export const tagsIn = (row: Element): Set<string> =>
  new Set(
    Array.from(
      membersOf(row).querySelectorAll(`:not(${buttons}, :is(${buttons}) *)`),
      each => each.localName,
    ),
  );
