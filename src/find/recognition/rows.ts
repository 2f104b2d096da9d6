import { getTextAround, maybeGetRootNode, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { leadsNowhere } from './codes.ts';
import { isNumber, namesOf } from './names.ts';
import type { Root } from './relatives.ts';
import { createListReader, once, type RowList } from './row-lists.ts';
import { splitWords } from './surroundings.ts';

/** How the row of an element compares with the recorded one. */
export type RowComparison =
  /** It says the same, or none was recorded. */
  | 'same'
  /** It says something else where the recorded one stood, or there are no rows any more: nobody could tell. */
  | 'unclear'
  /** Nothing says any more what the recorded one said. */
  | 'gone'
  /** The recorded one is still there, or this one was there already. */
  | 'other';

/** Rows lie no further out, and nobody reads longer ones whole. */
const mostLevels = 7;
const longestRow = 1000;
/** Enough to tell a row by. */
const mostWords = 8;
/** The share of its words that makes a row the recorded one, whatever the others say. */
const enoughWords = 0.5;
/** The share of their tags that the rows of a list have in common. */
const alikeInTags = 0.5;

export const buttons =
  'button, input, select, textarea, [role=button], [role=checkbox], [role=radio], [role=switch]';
export const cells = 'td, th, [role=cell], [role=gridcell]';

/**
 * What only the row of the element says, after its place among the others; before a comma stands what it is called:
 * "2/4 bob carter, oslo". A button says what is done, its row with whom. A link that leads somewhere needs no row as the
 * only one of its name, nor does the name of the row itself.
 */
export function ownRowOf(
  recorded: ElementSelector,
  element: Element,
  namesakes: readonly Element[],
): string | undefined {
  const isOnly = namesakes.length < 2;
  if (isOnly && recorded.href && !leadsNowhere(recorded.href)) return undefined;
  const row = findRow(parentElementOf(element));
  const name = [...wordsOf(element), ...namesOf(recorded).flat()];
  const isOfRow = (word: string) => !name.includes(word);
  if (!row || !wordsOf(row).some(isOfRow)) return undefined;
  const list = createListReader(once(wordsOf))(row);
  const own = namesFirst(new Set(wordsOf(row))).filter(word => isOfRow(word) && list.countOf(word) === 1);
  const mayBeName = !membersOf(element).matches(buttons);
  const isName = mayBeName && !splitWords(getTextAround(element, row).before).some(isNameIn(own));
  if (isName) return undefined;
  const called = nameOfRow(row, list, own).slice(0, mostWords);
  const place = list.placeOf(row);
  if (!called.length) return isOnly ? place : undefined;
  const others = own.filter(word => !called.includes(word)).slice(0, mostWords - called.length);
  const isSaidInOtherList = namesakes.some(
    other => !list.rows.some(each => membersOf(each).contains(other)) && isSaidAround(other, called),
  );
  return isSaidInOtherList ? undefined : `${[place, ...called].join(' ')}${[',', ...others].join(' ')}`;
}

function isSaidAround(element: Element, words: readonly string[]): boolean {
  const row = findRow(parentElementOf(element));
  return row !== undefined && saysAll(row, words);
}

/** How much, how many or when: "€ 79", "4 persons", "2 May". */
const measure = /^[^\p{L}]*\p{N}[^\p{L}]*\p{L}*\.?$/u;
/** Such as an order has: "#1044", "2024-017". */
const recordNumber = /^#?\d[\d-]{2,}$/;
const titles = 'h1, h2, h3, h4, h5, h6, th, dt, b, strong, [role=heading], [role=rowheader]';

/** The first text that only it says, with its number if that stands before. Titles come first, what may change last. */
function nameOfRow(row: Element, list: RowList, own: readonly string[]): string[] {
  const texts = Array.from(textsIn(row), ({ data, parentElement }) => ({
    text: data.trim(),
    words: splitWords(data.replace(/\(\d+\)/g, '')),
    isTitle: Boolean(parentElement && membersOf(parentElement).closest(titles)),
  }));
  const named = texts.filter(({ text, words }) => words.length && !measure.test(text));
  const inOrder = [...named.filter(({ isTitle }) => isTitle), ...named, ...texts];
  const name = inOrder.find(({ words }) => words.length && list.countAll(words) === 1);
  if (!name) return [];
  const numbers = texts.slice(0, texts.indexOf(name)).filter(({ text }) => recordNumber.test(text));
  const words = [...new Set([...numbers, name].flatMap(each => each.words))];
  const telling = words.filter(word => own.includes(word));
  return telling.length ? telling : words;
}

/** Which of how many rows the element stands in: "2/4". Absent where all of its name stand in one. */
export function placeOfRow(element: Element, namesakes: readonly Element[]): string | undefined {
  const row = findRow(parentElementOf(element));
  if (!row || namesakes.every(each => membersOf(row).contains(each))) return undefined;
  return createListReader(wordsOf)(row).placeOf(row);
}

/** What the head of a table says above the element. */
export function columnOf(element: Element): string | undefined {
  const cell = membersOf(element).closest('td');
  const head = cell && membersOf(cell).closest('table')?.rows[0];
  const title = head && head !== cell.parentElement ? head.cells[cell.cellIndex]?.textContent : undefined;
  return splitWords(title ?? '').join(' ') || undefined;
}

const isNameIn = (own: readonly string[]) => (word: string) => !isNumber(word) && own.includes(word);

export const compareRows = (recorded: ElementSelector, element: Element): RowComparison =>
  createRowComparison(recorded)(element);

/** For many elements that are compared with one, as long as the page stands still: rows and lists are read once. */
export function createRowComparison(recorded: ElementSelector): (element: Element) => RowComparison {
  const { place, name, words } = readRow(recorded);
  if (!place) return () => 'same';
  let compareWithOthers: ((element: Element) => RowComparison) | undefined;
  return element => {
    // Its row holds at least that much of the page.
    const innermost = words.length && findPartBesideItsLike(parentElementOf(element), () => true);
    // No other row can say more, and long lists take long to read.
    if (innermost && saysAll(innermost, words)) return 'same';
    compareWithOthers ??= createComparisonWithOthers(recorded, place, name, words);
    return compareWithOthers(element);
  };
}

/** Whether it was recorded what the row of the element is called. */
export const isRowCalled = ({ own_row: row = '' }: ElementSelector): boolean => row.includes(',');

/** Earlier recordings have no name of their row, only all of its own words. */
function readRow({ own_row: row = '' }: ElementSelector) {
  const [named = '', others] = row.split(',');
  const [place, ...first] = named.split(' ');
  const words = [...first, ...splitWords(others ?? '')];
  return { place, name: others === undefined ? [] : first, words };
}

function createComparisonWithOthers(
  recorded: ElementSelector,
  place: string,
  name: readonly string[],
  words: readonly string[],
): (element: Element) => RowComparison {
  const wordsIn = once(wordsOf);
  const listOf = createListReader(wordsIn);
  const shareIn = once((part: Node) => shareOf(words, wordsIn(part)));
  const isMentionedIn = (row: Element) => {
    const text = membersOf(row).textContent?.toLowerCase() ?? '';
    return words.some(word => text.includes(word));
  };
  const sharesIn = once((list: RowList) =>
    list.rows
      .filter(isMentionedIn)
      .map(shareIn)
      .sort((a, b) => b - a),
  );
  const isSaidElsewhere = once((page: Root) => isSaidInRow(words, page));
  const isAround = once((page: Root) => !isSaidElsewhere(page) && shareIn(page) >= enoughWords);
  const known = splitWords(`${recorded.text_before ?? ''} ${recorded.text_after ?? ''}`);
  return element => {
    const page = maybeGetRootNode(element) as Root;
    const row = findRow(parentElementOf(element));
    const isInPlace = () => row !== undefined && listOf(row).placeOf(row) === place;
    if (!words.length) return isInPlace() ? 'same' : 'unclear';
    if (!row) return isAround(page) ? 'same' : 'unclear';
    const own = shareIn(row);
    if (own === 1) return 'same';
    const list = listOf(row);
    const [most = 0, next = 0] = sharesIn(list);
    const best = own === most ? next : most;
    const isCalledSo = name.every(word => wordsIn(row).includes(word));
    if (isCalledSo && (own > best || (own === best && own >= enoughWords))) return 'same';
    if (best >= enoughWords || isSaidElsewhere(page)) return 'other';
    if (wordsIn(row).some(word => known.includes(word) && list.countOf(word) === 1)) return 'other';
    return isInPlace() ? 'unclear' : 'gone';
  };
}

function isSaidInRow(words: readonly string[], page: Root): boolean {
  const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    if (!splitWords(data).some(word => words.includes(word))) continue;
    const row = findRow(parentElement);
    if (row && shareOf(words, wordsOf(row)) >= enoughWords) return true;
  }
  return false;
}

/** The nearest part of the page, from here outwards, that is built like the one beside it, and says more than what can be done. */
const findRow = (start: Element | null): Element | undefined =>
  findPartBesideItsLike(start, (row, likes) => likes.some(like => areBuiltAlike(row, like)) && hasWords(row));

/** `likes`: the ones just before and just after it, as far as they have its tag. */
function findPartBesideItsLike(
  start: Element | null,
  isWanted: (part: Element, likes: Element[]) => boolean,
): Element | undefined {
  let part = start;
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    const { textContent, previousElementSibling, nextElementSibling, localName } = membersOf(part);
    if (localName === 'body' || (textContent ?? '').length > longestRow) return undefined;
    const likes = [previousElementSibling, nextElementSibling].filter(
      (other): other is Element => other !== null && membersOf(other).localName === localName,
    );
    if (likes.length && !membersOf(part).matches(cells) && isWanted(part, likes)) return part;
  }
  return undefined;
}

function areBuiltAlike(row: Element, other: Element): boolean {
  if (membersOf(row).localName === 'tr') return true;
  const [own, its] = [tagsIn(row), tagsIn(other)];
  const all = new Set([...own, ...its]).size;
  return [...own].filter(tag => its.has(tag)).length >= alikeInTags * all;
}

/** One row may offer what another does not. */
export const tagsIn = (row: Element): Set<string> =>
  new Set(
    Array.from(
      membersOf(row).querySelectorAll(`:not(${buttons}, :is(${buttons}) *)`),
      each => each.localName,
    ),
  );

/** Numbers change: how many there are, and since when. */
export const namesFirst = (words: Iterable<string>): string[] => {
  const all = [...words];
  return [...all.filter(word => !isNumber(word)), ...all.filter(isNumber)];
};

/** What is said first counts most. */
function shareOf(words: readonly string[], found: readonly string[]): number {
  const there = new Set(found);
  const weigh = (at: number) => 1 / (at + 1);
  const total = words.reduce((sum, _, at) => sum + weigh(at), 0);
  return words.reduce((sum, word, at) => sum + (there.has(word) ? weigh(at) : 0), 0) / total;
}

const wordsOf = (part: Node): string[] => splitWords(Array.from(textsIn(part), ({ data }) => data).join(' '));

function saysAll(part: Node, words: readonly string[]): boolean {
  const left = new Set(words);
  for (const { data } of textsIn(part)) {
    for (const word of splitWords(data)) left.delete(word);
    if (!left.size) return true;
  }
  return false;
}

export function hasWords(part: Node): boolean {
  for (const { data } of textsIn(part)) if (splitWords(data).length) return true;
  return false;
}

/** Without what can be done there, and what nobody sees. */
function* textsIn(part: Node): Generator<Text> {
  const nodes = document.createTreeWalker(part, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
  for (let node = nodes.nextNode(); node; ) {
    if (node.nodeType === Node.TEXT_NODE) yield node as Text;
    const isLeftOut =
      node instanceof Element && (membersOf(node).matches(buttons) || !membersOf(node).checkVisibility());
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
