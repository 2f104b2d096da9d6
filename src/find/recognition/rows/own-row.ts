import { getTextAround, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { countEach } from '../../selectors/numbers.ts';
import { leadsNowhere } from '../element/codes.ts';
import { lettersOfNames } from '../element/names.ts';
import { createSearchForOwnPart } from '../element/surroundings.ts';
import { buttons, hasWords, namesFirst, type Phrase, says, wordsOf } from '../words/texts.ts';
import { isNumber, splitWords } from '../words/words.ts';
import { linesAround } from './entries.ts';
import { findRow } from './find-row.ts';
import { createListReader, rowsBeside } from './lists.ts';
import { createNameReader } from './names-in-lists.ts';
import { createRowReader } from './split-rows.ts';

/** Enough to tell a row by. */
const mostWords = 8;
const longestPhrase = 12;

/**
 * What only the row of the element says, after its place among the others; before a comma stands what it is called:
 * "2/4 bob carter, oslo", or "2/4 nurse; st mary," where it takes more than one text to tell it. A button says what is
 * done, its row with whom. A link that leads somewhere needs no row as the only one of its name, nor does the name of the
 * row itself.
 */
export function ownRowOf(
  recorded: ElementSelector,
  element: Element,
  namesakes: readonly Element[],
): string | undefined {
  const isOnly = namesakes.length < 2;
  if (isOnly && recorded.href && !leadsNowhere(recorded.href)) return undefined;
  const row = findRow(parentElementOf(element));
  const ownName = [...wordsOf(element), ...lettersOfNames(recorded)];
  const isOfRow = (word: string) => !ownName.includes(word);
  const reader = createRowReader();
  const words = row ? reader.phrasesIn(row).flat() : [];
  if (!row || !words.some(isOfRow)) return undefined;
  const list = createListReader(reader)(row);
  const own = namesFirst(new Set(words)).filter(word => isOfRow(word) && list.countOf(word) === 1);
  // What each row says is the name of none.
  const isSaidByAll =
    list.rows.length > 1 && wordsOf(element).every(word => list.countOf(word) === list.rows.length);
  const mayBeName = !membersOf(element).matches(buttons) && hasWords(element) && !isSaidByAll;
  const isNameWord = (word: string) => !isNumber(word) && own.includes(word);
  const parts = list.partsOf(row);
  const before = parts.slice(0, parts.indexOf(row)).flatMap(wordsOf);
  const isName =
    mayBeName && ![...before, ...splitWords(getTextAround(element, row).before)].some(isNameWord);
  if (isName) return undefined;
  const called = createNameReader(list)(row, text => membersOf(element).contains(text));
  const place = list.placeOf(row);
  // "2." before the second row names its place.
  const isPlace = called.flat().join() === place.split('/')[0];
  if (!called.length || isPlace) return isOnly ? place : undefined;
  const rows = new Set(list.rows);
  const isSaidInOtherList = namesakes.some(other => !rowAround(rows, other) && isSaidAround(other, called));
  if (isSaidInOtherList) return undefined;
  const others = own.filter(word => !called.flat().includes(word)).slice(0, mostWords);
  return `${place} ${toText(called)},${others.map(word => ` ${word}`).join('')}`;
}

const toText = (name: readonly Phrase[]): string =>
  name.map(phrase => phrase.slice(0, longestPhrase).join(' ')).join('; ');

function rowAround(rows: ReadonlySet<Element>, element: Element): Element | null {
  let part: Element | null = element;
  while (part && !rows.has(part)) part = parentElementOf(part);
  return part;
}

function isSaidAround(element: Element, phrases: readonly Phrase[]): boolean {
  const row = findRow(parentElementOf(element));
  const said = row && createRowReader().phrasesIn(row);
  return said !== undefined && phrases.every(phrase => says(said, phrase));
}

/** Which of how many rows the element stands in: "2/4". Absent where all of its name stand in one. */
export function placeOfRow(element: Element, namesakes: readonly Element[]): string | undefined {
  const row = findRow(parentElementOf(element));
  if (!row || namesakes.every(each => membersOf(row).contains(each))) return undefined;
  return createListReader(createRowReader())(row).placeOf(row);
}

/** Each row of the list has one of them, or as many as every other, be it a row of several lines. */
export function isInEachRow(element: Element, namesakes: readonly Element[]): boolean {
  if (linesAround(element).length) return true;
  const own = createSearchForOwnPart(namesakes)(element);
  return [own, parentElementOf(own)].some(row => {
    const rows = new Set(row ? [row, ...rowsBeside(row)] : []);
    if (rows.size < 3 || namesakes.length % rows.size) return false;
    const counts = countEach(namesakes.map(each => rowAround(rows, each)));
    return [...rows].every(each => counts.get(each) === namesakes.length / rows.size);
  });
}
