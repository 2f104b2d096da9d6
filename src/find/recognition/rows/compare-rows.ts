import { maybeGetRootNode, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { once } from '../../selectors/once.ts';
import { namesOf } from '../element/names.ts';
import { findAlike, type Root } from '../element/relatives.ts';
import { createComparisonOfRowsAround, isToldByRowsAround } from '../values/rows-around.ts';
import { holds, mentions, type Phrase, phrasesOf, wordsOf } from '../words/texts.ts';
import { isNumber, splitWords } from '../words/words.ts';
import { isInOtherColumn } from './columns.ts';
import { withoutDrawnCodes } from './drawn-codes.ts';
import { createComparisonWithText } from './earlier-rows.ts';
import { createRowSearch, findPartBesideItsLike, findRow } from './find-row.ts';
import { createLinkage, holdsNames } from './linkage.ts';
import { createListReader } from './lists.ts';
import { isTakenAway } from './lone-names.ts';
import { compareLoneRow, isListed, namesOfLoneRow } from './lone-rows.ts';
import { saysItself, standsBy } from './neighbours.ts';
import { createPartReader, createRowReader } from './split-rows.ts';
import { isSameRow, type RowComparison } from './verdict.ts';

/** Rows are no deeper. */
export const notInRow = 8;

/** For one that is found already: a row that says all that it said needs no comparison with the others. */
export const compareRows = (recorded: ElementSelector, element: Element): RowComparison =>
  !recorded.own_column && isRowUnchanged(recorded, element) ? 'same' : createRowComparison(recorded)(element);

/** For many elements that are compared with one, as long as the page stands still: rows and lists are read once. */
export function createRowComparison(recorded: ElementSelector): (element: Element) => RowComparison {
  const { own_column: column } = recorded;
  const lasting = withoutDrawnCodes(recorded, document);
  const isToldByCodes =
    lasting !== recorded && !(lasting.stands_by ?? lasting.row_linkage ?? lasting.own_row);
  const compareRow = isToldByCodes ? () => 'same' as const : createComparison(lasting);
  const around = createComparisonOfRowsAround(lasting);
  const [isIn, isToldIn] = [once(around.isIn), once(around.isToldIn)];
  return element => {
    if (column && isInOtherColumn(element, column)) return 'other';
    const row = compareRow(element);
    if (!isSameRow(row) && isToldIn(element)) return 'same';
    return row === 'gone' || isIn(element) ? row : 'other';
  };
}

function createComparison(recorded: ElementSelector): (element: Element) => RowComparison {
  const { lone_row: loneRow, row_linkage: linkage, own_column: column, stands_by: neighbours } = recorded;
  if (loneRow) {
    // What may be no row at all says nothing of the others.
    const isOnlySign = isListed(loneRow) && !linkage;
    const compareOthers = isOnlySign ? undefined : createComparison({ ...recorded, lone_row: '' });
    return element => {
      const { row, otherName } = compareLoneRow(loneRow, element);
      if (otherName && leadsToOtherRecord(recorded, element)) return 'other';
      if (row === 'other' && (isListed(loneRow) || !leadsWhereItDid(recorded, element))) return row;
      return compareOthers ? compareOthers(element) : row;
    };
  }
  const { place, name, others } = readRow(recorded);
  const signs = linkage ?? toLinkage({ place, name, others });
  // Its row says the same of several cells.
  if (signs && (!name.length || column)) return createLinkage(recorded, signs);
  if (neighbours && !name.length) return createComparisonOfNeighbours(recorded, neighbours);
  if (!place) return createComparisonWithText(recorded);
  if (!signs) return createComparisonOfPlaces(place);
  // What names a part of a row may stand in many.
  const compareSigns = once(createLinkage(recorded, signs));
  return element => (saysItself(element, name) ? 'same' : compareSigns(element));
}

/** "This week's menu", whatever is cooked today. Who takes something away has to know what. */
const leadsWhereItDid = ({ href = '' }: ElementSelector, element: Element): boolean =>
  /[^#/]$/.test(href) && (element as HTMLAnchorElement).href === href && !isTakenAway(element);

/** "/orders/1044" and "/orders/1052" */
function leadsToOtherRecord({ href }: ElementSelector, element: Element): boolean {
  const numberIn = (address = '') => /\d{3,}/.exec(address.replace(/^\w+:\/\/[^/]+/, ''))?.[0];
  const now = numberIn(membersOf(element).getAttribute('href') ?? '');
  return now !== undefined && numberIn(href) !== undefined && now !== numberIn(href);
}

/** Steps recorded earlier say what their row is called, or only what it says, and not how many others say the same. */
function toLinkage({ place, name, others }: RecordedRow): string | undefined {
  if (!name.length && !others.length) return undefined;
  const kind = name.length > 1 ? 'joint' : 'name';
  const signs = [
    ...name.map(phrase => `${kind} 0 ${phrase.join(' ')}`),
    ...others.map(word => `detail 0 ${word}`),
  ];
  return `${Number(place.split('/')[1]) - 1}: ${signs.join('; ')}`;
}

/** It has no name, and is known by where it stands among the others. */
function createComparisonOfPlaces(place: string): (element: Element) => RowComparison {
  const findRow = createRowSearch();
  const listOf = createListReader(createRowReader());
  return element => {
    const row = findRow(parentElementOf(element));
    return row && listOf(row).placeOf(row) === place ? 'same' : 'unclear';
  };
}

/** No other row can say more, and long lists take long to read. "Nova 6 Pro" is no "Nova 6". */
function isRowUnchanged(recorded: ElementSelector, element: Element): boolean {
  const { name, others } = readRow(recorded);
  const { row_linkage: linkage } = recorded;
  const words = name.length ? [...name.flat(), ...others] : [];
  const partsOf = createPartReader();
  const hasText = (part: Element) => Boolean(textIn(part).trim());
  const saysAnything = (row: Element) => hasText(row) || partsOf(row).some(hasText);
  // Its row holds at least that much of the page.
  const innermost = words.length && findPartBesideItsLike(parentElementOf(element), partsOf, saysAnything);
  const isSaidIn = (parts: readonly Element[]) => {
    const isMentioned = (word: string) => parts.some(part => mentions(part, [[word]]));
    if (!words.every(isMentioned)) return false;
    const said = parts.flatMap(part => phrasesOf(part));
    // Pictures may say who it is.
    if (!words.every(word => said.flat().includes(word)) || (linkage && !holdsNames(parts, linkage)))
      return false;
    const texts = said.map(phrase => phrase.join(' '));
    return name.every(phrase => texts.includes(phrase.join(' ')));
  };
  // To look for other parts of the row takes longer.
  return innermost ? isSaidIn([innermost]) || isSaidIn(partsOf(innermost)) : false;
}

/** Whether it was recorded what the row of the element is called. */
export const isRowCalled = ({ own_row: row = '', stands_by, lone_row }: ElementSelector): boolean =>
  row.includes(',') || Boolean(stands_by) || isListed(lone_row);

/** Or what the rows around that one are called. */
export const isRowTold = (recorded: ElementSelector): boolean =>
  isRowCalled(recorded) || isToldByRowsAround(recorded);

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

/** How far out from a component its row says what it was called; 0 in the component itself. */
export function createDistanceToName(recorded: ElementSelector): (host: Element) => number {
  const name = namesOfRow(recorded);
  const saysName = once((part: Node) => name.length > 0 && mentions(part, name));
  return once((host: Element) => {
    let part: Node | null = membersOf(host).shadowRoot;
    // What the page says anywhere names none of them.
    for (let level = 0; part && part !== document.body && level < notInRow; level++) {
      if (saysName(part)) return level;
      part = part instanceof ShadowRoot ? part.host : membersOf(part).parentNode;
    }
    return notInRow;
  });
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

const fewestHours = 6;

/** "7 AM, 8, 9 …" beside a calendar names nothing that is on in it. */
const isScaleOfHours = (words: readonly string[]): boolean =>
  words.length >= fewestHours && words.every(word => isNumber(word) || /^[ap]m$/.test(word));

function readRow({ own_row: row = '' }: ElementSelector): RecordedRow {
  const [, place = '', called = '', others] = /^(\S*) ?([^,]*)(?:,(.*))?$/.exec(row) ?? [];
  const phrases = called.split(';').map(splitWords);
  if (isScaleOfHours([...phrases.flat(), ...splitWords(others ?? '')]))
    return { place, name: [], others: [] };
  if (others === undefined) return { place, name: [], others: phrases.flat() };
  return { place, name: phrases.filter(phrase => phrase.length), others: splitWords(others) };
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
