import { maybeGetRootNode, membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { findCard } from './cards.ts';
import { isInOtherColumn } from './columns.ts';
import { createRowSearch, findPartBesideItsLike, findRow } from './find-row.ts';
import { createLinkage, holdsNames } from './linkage.ts';
import { compareLoneRow, isListed, namesOfLoneRow } from './lone-rows.ts';
import { isMended } from './mended-names.ts';
import { namesOf } from './names.ts';
import { saysItself, standsBy } from './neighbours.ts';
import { findAlike, type Root } from './relatives.ts';
import type { RowComparison } from './row-comparison.ts';
import { createListReader, once, type RowList } from './row-lists.ts';
import { fields, holds, mentions, type Phrase, phrasesOf, says, saysAll, wordsOf } from './row-texts.ts';
import { createComparisonWithText } from './rows-by-text.ts';
import { isSaidInRow } from './said-in-row.ts';
import { splitWords, toPlainLetters } from './words.ts';

/** What a row says that has no others tells it from none. */
const stoodAlone = /^0:/;

/** The share of its words that makes a row the recorded one, whatever the others say. */
const enoughWords = 0.5;

/** For one that is found already: a row that says all that it said needs no comparison with the others. */
export const compareRows = (recorded: ElementSelector, element: Element): RowComparison =>
  !recorded.own_column && isRowUnchanged(recorded, element) ? 'same' : createRowComparison(recorded)(element);

/** For many elements that are compared with one, as long as the page stands still: rows and lists are read once. */
export function createRowComparison(recorded: ElementSelector): (element: Element) => RowComparison {
  const { own_column: column } = recorded;
  const compareRow = createComparison(recorded);
  return element => (column && isInOtherColumn(element, column) ? 'other' : compareRow(element));
}

function createComparison(recorded: ElementSelector): (element: Element) => RowComparison {
  const { lone_row: loneRow, row_linkage: linkage, own_column: column, stands_by: neighbours } = recorded;
  if (loneRow) {
    // What may be no row at all says nothing of the others.
    const isOnlySign = isListed(loneRow) && !linkage;
    const compareOthers = isOnlySign ? undefined : createComparison({ ...recorded, lone_row: '' });
    return element => {
      const { row } = compareLoneRow(loneRow, element);
      return row === 'other' || !compareOthers ? row : compareOthers(element);
    };
  }
  const row = readRow(recorded);
  // Its row says the same of several cells.
  if (linkage && (!row.name.length || column)) return createLinkage(recorded, linkage);
  if (neighbours && !row.name.length) return createComparisonOfNeighbours(recorded, neighbours);
  if (!row.place) return createComparisonWithText(recorded);
  // What names a part of a row may stand in many.
  const compareSigns =
    linkage && !stoodAlone.test(linkage) ? once(createLinkage(recorded, linkage)) : undefined;
  let compareWithOthers: ((element: Element) => RowComparison) | undefined;
  return element => {
    if (saysItself(element, row.name)) return 'same';
    if (compareSigns) return compareSigns(element);
    if (isRowUnchanged(recorded, element)) return 'same';
    compareWithOthers ??= row.name.length
      ? createComparisonOfNames(recorded, row)
      : createComparisonOfWords(recorded, row);
    return compareWithOthers(element);
  };
}

/** No other row can say more, and long lists take long to read. "Nova 6 Pro" is no "Nova 6". */
function isRowUnchanged(recorded: ElementSelector, element: Element): boolean {
  const { name, others } = readRow(recorded);
  const { row_linkage: linkage } = recorded;
  const words = name.length ? [...name.flat(), ...others] : [];
  // Its row holds at least that much of the page.
  const innermost = words.length && findPartBesideItsLike(parentElementOf(element), saysAnything);
  if (!innermost || !mentions(innermost, [words]) || !saysAll(innermost, words)) return false;
  // Pictures may say who it is.
  if (linkage && !holdsNames(innermost, linkage)) return false;
  const texts = phrasesOf(innermost).map(phrase => phrase.join(' '));
  return name.every(phrase => texts.includes(phrase.join(' ')));
}

const saysAnything = (part: Element): boolean => Boolean(membersOf(part).textContent?.trim());

/** Whether it was recorded what the row of the element is called. */
export const isRowCalled = ({ own_row: row = '', stands_by, lone_row }: ElementSelector): boolean =>
  row.includes(',') || Boolean(stands_by) || isListed(lone_row);

/** "Delete" in the row of Kay Garland may have been called "Delete Kay Garland", or be called so now. */
export function sharesNameWithRow(recorded: ElementSelector, element: Element): boolean {
  if (saysItself(element, readRow(recorded).name)) return true;
  const [name = []] = namesOf(recorded);
  const rest = name
    .map(splitWords)
    .filter(word => !saysItself(element, [word]))
    .flat();
  const row = rest.length ? findRow(parentElementOf(element)) : undefined;
  return row !== undefined && holds(wordsOf(row), rest);
}

/** What the recorded row is called, and what else tells it. */
export function namesOfRow(recorded: ElementSelector): Phrase[] {
  const { stands_by: beside, lone_row: alone, row_linkage: linkage = '' } = recorded;
  return [
    ...Array.from(linkage.matchAll(/\bname 0 ([^;]+)/g), ([, words = '']) => words.split(' ')),
    ...readRow(recorded).name,
    ...(beside?.split('/').map(splitWords) ?? []),
    ...(alone ? namesOfLoneRow(alone) : []),
  ];
}

/** Whether these texts name the row that the element has now. */
export function isRowToldIn(present: ElementSelector, texts: readonly string[]): boolean {
  const name = namesOfRow(present);
  const said = texts.map(splitWords);
  return name.length > 0 && name.every(phrase => said.some(words => holds(words, phrase)));
}

/** Whether the text is one of those that the recorded row is called by. */
export const isNameOfRow = (recorded: ElementSelector, text: string): boolean =>
  readRow(recorded).name.some(phrase => holds(splitWords(text), phrase));

interface RecordedRow {
  place: string;
  /** Earlier recordings have none, only all of its own words. */
  name: Phrase[];
  others: string[];
}

function readRow({ own_row: row = '' }: ElementSelector): RecordedRow {
  const [, place = '', called = '', others] = /^(\S*) ?([^,]*)(?:,(.*))?$/.exec(row) ?? [];
  const phrases = called.split(';').map(splitWords);
  if (others === undefined) return { place, name: [], others: phrases.flat() };
  return { place, name: phrases.filter(phrase => phrase.length), others: splitWords(others) };
}

const isCalled = (said: readonly Phrase[], name: readonly Phrase[]): boolean =>
  name.every(phrase => says(said, phrase));

function createComparisonOfNames(
  recorded: ElementSelector,
  { place, name, others }: RecordedRow,
): (element: Element) => RowComparison {
  const phrasesIn = once((row: Element) => phrasesOf(row));
  const listOf = createListReader(phrasesIn);
  const shareIn = once((row: Element) => shareOf(others, phrasesIn(row).flat()));
  const rowsCalledSo = once((list: RowList) => {
    const rows = list.rowsSaying(name);
    if (rows.length) return rows;
    // A row that opens may have become one large button.
    const isCalledAsButton = (row: Element) => mentions(row, name) && isCalled(phrasesOf(row, fields), name);
    const asButtons = list.rows.filter(isCalledAsButton);
    return asButtons.length === 1 ? asButtons : [];
  });
  const findRow = createRowSearch();
  const isCalledSoElsewhere = once((page: Root) => isSaidInRow(name, page, findRow));
  const isSaidOnPage = once((page: Root) => isCalled(phrasesOf(page), name) && !isCalledSoElsewhere(page));
  const known = phrasesKnown(recorded);
  return element => {
    const page = maybeGetRootNode(element) as Root;
    const row = findRow(parentElementOf(element)) ?? findCard(element)?.card;
    if (!row) return isSaidBeside(element, name) || isSaidOnPage(page) ? 'same' : 'unclear';
    const list = listOf(row);
    const called = rowsCalledSo(list);
    if (called.includes(row)) {
      const best = Math.max(...called.filter(each => each !== row).map(shareIn), 0);
      return shareIn(row) >= best ? 'same' : 'other';
    }
    if (called.length || isCalledSoElsewhere(page)) return 'other';
    const isInPlace = list.placeOf(row) === place;
    return isInPlace && isMended(name, phrasesIn(row), [...known, ...others]) ? 'mended' : 'gone';
  };
}

/** Longer parts of a page hold more than what was a row before the others went. */
const longestLoneRow = 300;

function isSaidBeside(element: Element, name: readonly Phrase[]): boolean {
  let part = parentElementOf(element);
  while (part && !membersOf(part).matches('main, body')) {
    if ((membersOf(part).textContent ?? '').length > longestLoneRow) return false;
    if (mentions(part, name) && isCalled(phrasesOf(part), name)) return true;
    part = parentElementOf(part);
  }
  return false;
}

/** What is called the same and stands by something else belongs to that. */
function createComparisonOfNeighbours(
  recorded: ElementSelector,
  neighbours: string,
): (element: Element) => RowComparison {
  const isOneOfMany = Number(recorded.namesakes?.split('/')[1]) > 1;
  const isIt = once((element: Element) => standsBy(element, neighbours, isOneOfMany));
  const isThere = once((page: Root) => findAlike(recorded, page).some(({ element }) => isIt(element)));
  return element => {
    if (isIt(element)) return 'same';
    return isThere(maybeGetRootNode(element) as Root) ? 'other' : 'gone';
  };
}

const phrasesKnown = ({ text_before = '', text_after = '' }: ElementSelector): string[] =>
  splitWords(`${text_before} ${text_after}`);

function createComparisonOfWords(
  recorded: ElementSelector,
  { place, others: words }: RecordedRow,
): (element: Element) => RowComparison {
  const phrasesIn = once((row: Element) => phrasesOf(row));
  const listOf = createListReader(phrasesIn);
  const shareIn = once((part: Node) => shareOf(words, wordsOf(part)));
  const isMentionedIn = (row: Element) => {
    const text = toPlainLetters(membersOf(row).textContent ?? '');
    return words.some(word => text.includes(word));
  };
  const sharesIn = once((list: RowList) =>
    list.rows
      .filter(isMentionedIn)
      .map(shareIn)
      .sort((a, b) => b - a),
  );
  const known = phrasesKnown(recorded);
  const findRow = createRowSearch();
  return element => {
    const page = maybeGetRootNode(element) as Root;
    const row = findRow(parentElementOf(element));
    const isInPlace = () => row !== undefined && listOf(row).placeOf(row) === place;
    if (!words.length) return isInPlace() ? 'same' : 'unclear';
    if (!row) return shareIn(page) >= enoughWords ? 'same' : 'unclear';
    const own = shareIn(row);
    if (own === 1) return 'same';
    const list = listOf(row);
    const [most = 0, next = 0] = sharesIn(list);
    const best = own === most ? next : most;
    if (own > best || (own === best && own >= enoughWords)) return 'same';
    if (best >= enoughWords) return 'other';
    const said = phrasesIn(row).flat();
    if (said.some(word => known.includes(word) && list.countOf(word) === 1)) return 'other';
    return isInPlace() ? 'unclear' : 'gone';
  };
}

/** What is said first counts most. */
function shareOf(words: readonly string[], found: readonly string[]): number {
  const there = new Set(found);
  const weigh = (at: number) => 1 / (at + 1);
  const total = words.reduce((sum, _, at) => sum + weigh(at), 0);
  return total && words.reduce((sum, word, at) => sum + (there.has(word) ? weigh(at) : 0), 0) / total;
}
