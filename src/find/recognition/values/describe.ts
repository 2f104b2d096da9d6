import {
  createXPathFromElement,
  getTextsBeside,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  textIn,
} from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';
import { findEntryInCell } from '../rows/cell-entries.ts';
import { columnOf, headRowOver } from '../rows/columns.ts';
import { createRowSearch, isCell } from '../rows/find-row.ts';
import { childrenOfTag, type RowReader, rowsBeside } from '../rows/lists.ts';
import { isName, titles as titlesOfRows } from '../rows/names-in-lists.ts';
import { createRowReader, isCellOfGrid } from '../rows/split-rows.ts';
import { isCondition } from '../words/conditions.ts';
import { isMeasure } from '../words/kinds-of-text.ts';
import {
  buttons,
  cells,
  fields,
  headings,
  mentions,
  phrasesOf,
  secrets,
  textsIn,
  written,
} from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { createGroupReader, spanning } from './groups.ts';
import { labelOf } from './labels.ts';
import { createNumberReader, createRowNaming, isOnBoard } from './row-names.ts';
import { copyWholePage, standsInComponents } from './whole-page.ts';

/** What lies further out names no single value. */
const mostRows = 3;

/**
 * What the text of an element is the value of: its column, its place in the row, its label, what the rows around it are
 * called, the innermost first, and what these stand under: "state > /td[3] >  > txu 4411 > harbour < may".
 */
export function describeValue(element: Element): string {
  const page = createPageReader();
  const rows = page.rowsAround(element);
  const head = page.columnOver(element);
  const label = head ? '' : (labelOf(element) ?? '');
  const spans = page.groups.headsOver(element).filter(each => membersOf(each).matches(spanning));
  const nameOf = createRowNaming(page.groups.linesBeside);
  const around: string[] = [];
  const nameAt = (row: Element, level: number): string => {
    const inside = rows[level - 1] ?? element;
    const entries = isLabelInEach(around[level - 1], row) ? [] : page.entriesBeside(rows[level - 1]);
    const said = readSign(row);
    if (/\p{L}/u.test(said) && !said.includes(wordsIn(element))) return said;
    const head = page.groups
      .headsOver(inside)
      .findLast(each => each !== row && membersOf(row).contains(each));
    const title = head && (headingAbove(head) ?? head);
    const isLeftOut = (text: Text) =>
      [inside, ...spans, ...entries].some(part => membersOf(part).contains(text)) ||
      (page.isEntryInCell(inside) && offersAny(text.parentElement?.closest(cells)));
    if (page.isEntryInCell(row)) return nameInCell(row, inside);
    const isWorded = hasLetters(page.saidBeside(row, inside));
    const called = isWorded ? nameOf(row, isLeftOut, title && titleIn(title)) : [];
    const phrases = called.map(phrase => phrase.join(' '));
    // An order is not the order of "Paid", nor a file that of "120 KB".
    const isNameItself =
      (membersOf(element).matches(titlesOfRows) && phrases.every(isCondition)) ||
      (membersOf(element).matches(`${titlesOfRows}, a`) && phrases.every(isQuantity)) ||
      (membersOf(element).matches(headings) && hasLetters([wordsIn(element)]) && phrases.every(isCount));
    const name = isNameItself ? '' : phrases.join('; ');
    if (!name && entries.length) return '';
    return name || page.ownSignOf(row) || page.numberOf(row, inside) || '';
  };
  for (const [level, row] of rows.entries()) around.push(nameAt(row, level));
  // A label that nothing else has says all, unless it is only what stands there today.
  const isLabelEnough =
    label !== '' &&
    (!around[0] || around[0] === label || isLabelled(around[0], rows[0]!)) &&
    isOnlyLabelled(element, label);
  const isNameEnough = () => Boolean(around[0] && around[1] && isOnBoard(rows[0]!, around[0]));
  const names = isLabelEnough ? [] : isNameEnough() ? around.slice(0, 1) : around;
  const called = (names[0] || label).split('; ').filter(Boolean);
  const heads = page.groups.headsNeeded(
    element,
    called.map(phrase => phrase.split(' ')),
  );
  const titles = new Set(heads.map(titleOf).filter(Boolean));
  const place = titles.size && !rows[0] ? page.placeUnderHead(element) : placeIn(rows[0], element);
  return [[head, place, label, ...names].join(' > '), ...titles].join(' < ');
}

/** The same in or beside web components, where what names the value may stand in another one. */
export function describeValueInPage(element: Element): string | undefined {
  const copy = standsInComponents(element) ? copyWholePage()?.toCopy(element) : undefined;
  return copy && describeValue(copy);
}

const isQuantity = (text: string): boolean => /\p{L}/u.test(text) && isMeasure(text);

/** "38 people helped us" */
const isCount = (text: string): boolean => /^\d+(?: \p{L}+){2,}$/u.test(text);

/** "Teacher" stands in the lines of each child, and "Ann" in one list alone. */
const isLabelInEach = (name = '', row: Element): boolean =>
  name !== '' && rowsBeside(row).some(other => mentions(other, [name.split(' ')]));

const offersAny = (cell: Element | null | undefined): boolean =>
  Boolean(cell && membersOf(cell).querySelector(`a, ${buttons}`));

/** It may be on several times, and is told by its row and its column together. */
function nameInCell(cell: Element, inside: Element): string {
  const texts = Array.from(textsIn(cell)).filter(text => !membersOf(inside).contains(text));
  const name = texts.find(({ data }) => /\p{L}/u.test(data) && isName({ text: data.trim() }));
  return name ? splitWords(name.data).join(' ') : '';
}

/** Of a row that consists of labels and their values, "A12" is no name: it is the gate. */
function isLabelled(name: string, row: Element): boolean {
  const text = Array.from(textsIn(row)).find(({ data }) => splitWords(data).join(' ') === name);
  const holder = text && parentElementOf(text);
  const { querySelector, querySelectorAll } = membersOf(row);
  const isOfPairs = querySelector.call(row, 'td') && querySelectorAll.call(row, 'th').length > 1;
  if (isOfPairs && holder?.closest('th')) return true;
  return Boolean(holder && getTextsBeside(holder, row).before && labelOf(holder));
}

/** Parts of a page may be opened by their titles, which are buttons then. */
const titleIn = (head: Element): Text | undefined =>
  Array.from(textsIn(head, fields)).find(text => splitWords(text.data).length);

/** What stands between a title and the value, such as who wrote the book, is no title itself. */
function headingAbove(part: Element): Element | undefined {
  let node: Element | null = part;
  while (node && !membersOf(node).matches(headings)) node = membersOf(node).previousElementSibling;
  return node ?? undefined;
}

/** What holds all parts of a row. */
function boxAround([first, ...others]: readonly Element[]): Element | null {
  let box = parentElementOf(first!);
  while (box && !others.every(other => membersOf(box!).contains(other))) box = parentElementOf(box);
  return box;
}

/** Without how many there are: "Orders (12)". */
export const titleOf = (head: Element): string =>
  splitWords((titleIn(head)?.data ?? '').replace(/\(\d+\)/g, '')).join(' ');

export const wordsIn = (element: Element): string => splitWords(textIn(element)).join(' ');

/** Of more than so many it takes long to ask each. */
const mostToAsk = 300;

function isOnlyLabelled(element: Element, label: string): boolean {
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const all = Array.from(root.querySelectorAll(CSS.escape(membersOf(element).localName)));
  return all.length <= mostToAsk && !all.some(other => other !== element && labelOf(other) === label);
}

/** A cell of an earlier row may stand beside this one. */
function headAcross(cell: HTMLTableCellElement): string {
  const { left, right } = membersOf(cell).getBoundingClientRect();
  const middle = (left + right) / 2;
  const head = Array.from(headRowOver(cell)?.cells ?? []).find(each => {
    const box = membersOf(each).getBoundingClientRect();
    return box.left <= middle && middle < box.right;
  });
  return head ? wordsIn(head) : '';
}

/** Where cells stand in no rows, the first line may say what is in each column: words over numbers, in more than one of them. */
function headOverPart(element: Element, row: Element, { listOf, partsOf }: RowReader): string | undefined {
  const [first, ...others] = listOf(row);
  if (!first || first === row || others.length < 2) return undefined;
  const heads = partsOf(first).map(wordsIn);
  const lines = others.slice(0, 5).map(other => partsOf(other).map(wordsIn));
  const isOverNumbers = (_: string, at: number) => lines.every(cells => /\p{N}/u.test(cells[at] ?? ''));
  const isHead = heads.every(words => !/\p{N}/u.test(words)) && heads.filter(isOverNumbers).length > 1;
  return isHead ? heads[partsOf(row).findIndex(part => membersOf(part).contains(element))] : undefined;
}

/** Some tables have heads that look like any other cells: words over numbers, in more than one column. */
function headOver(element: Element, row: Element | undefined, isShifted: boolean): string | undefined {
  const cell = membersOf(element).closest<HTMLElement>('td, [role=gridcell], [role=cell]');
  // On a phone each cell stands below the other, and says its head itself.
  const { label = cell?.dataset.title ?? '' } = cell?.dataset ?? {};
  const above = isShifted && cell instanceof HTMLTableCellElement ? headAcross(cell) : columnOf(element);
  const head = above || splitWords(label).join(' ');
  if (head || !row) return head;
  const [first, ...others] = childrenOfTag(parentElementOf(row), membersOf(row).localName);
  if (!first || first === row || others.length < 2) return undefined;
  const sample = others.slice(0, 5).map(other => Array.from(membersOf(other).children, wordsIn));
  const heads = Array.from(membersOf(first).children, wordsIn);
  const isHead = (words: string, at: number) =>
    /\p{L}/u.test(words) && !/\p{N}/u.test(words) && sample.every(cells => /\p{N}/u.test(cells[at] ?? ''));
  const at = Array.from(membersOf(row).children).findIndex(cell => membersOf(cell).contains(element));
  return heads.filter(isHead).length > 1 && isHead(heads[at] ?? '', at) ? heads[at] : undefined;
}

const hasLetters = (texts: readonly string[]): boolean => texts.some(text => /\p{L}/u.test(text));

/** For many elements, as long as the page stands still. */
export function createPageReader() {
  const groups = createGroupReader();
  const findRow = createRowSearch(
    row => Boolean(textIn(row).trim()),
    part => isCell(part) && !groups.isBelowHead(part),
    // What a label says besides the name of its box is a value: "39 (22)".
    '',
  );
  const rowReader = createRowReader();
  const { partsOf } = rowReader;
  const textsOf = once((element: Element) => phrasesOf(element).map(phrase => phrase.join(' ')));
  /** In whatever boxes it is drawn. */
  const phrasesIn = once((row: Element) => partsOf(row).flatMap(textsOf));
  const signsIn = once((row: Element) => {
    const said = phrasesIn(row).flatMap(text => text.split(' '));
    const signs = partsOf(row).flatMap(part => [
      ...writtenIn(part),
      ...[part, ...membersOf(part).querySelectorAll(signed)].map(readSign),
    ]);
    // A sign may say the value, too.
    return signs.filter(sign => /\p{L}/u.test(sign) && !said.includes(sign));
  });
  const saidBeside = (row: Element, inside: Element): string[] => {
    const more = [...phrasesIn(row)];
    // What stands in a button is no text of the row.
    for (const text of textsOf(inside)) if (more.includes(text)) more.splice(more.indexOf(text), 1);
    return more;
  };
  /** The other rows of its list, whose names are no name of what the list lies in. */
  const entriesBeside = (row: Element | undefined) =>
    row && !isEntryInCell(row) ? [row, ...rowsBeside(row)].flatMap(partsOf) : [];
  const numberOf = createNumberReader();
  const entryInCellAround = once(findEntryInCell);
  const isEntryInCell = (row: Element) => entryInCellAround(row) === row;
  /** Those that say something besides what lies in them. */
  const rowsAround = (element: Element): Element[] => {
    const cell = entryInCellAround(element);
    const rows = cell ? [cell] : [];
    let inside = cell ?? element;
    // The cell of a grid that has no rows is a part of one itself.
    const isPart = isCellOfGrid(inside, partsOf(inside));
    for (
      let row = findRow(isPart ? inside : parentElementOf(inside));
      row && rows.length < mostRows;
      row = findRow(boxAround(partsOf(row)))
    ) {
      if (!hasLetters(saidBeside(row, inside)) && !signsIn(row).length && !numberOf(row, inside)) continue;
      rows.push(row);
      inside = row;
    }
    return rows;
  };
  const ownSignOf = (row: Element) =>
    signsIn(row).find(sign => !rowsBeside(row).some(other => signsIn(other).includes(sign)));
  const columnOver = (element: Element) => {
    const row = rowsAround(element).find(each => !isEntryInCell(each));
    const head = headOver(element, row, row !== undefined && groups.isShifted(row));
    return head || (row && partsOf(row).length > 1 && headOverPart(element, row, rowReader)) || '';
  };
  const placeUnderHead = (element: Element) => {
    const lines = groups.linesBeside(element);
    return `/${membersOf(element).localName}[${lines.indexOf(element) + 1}] of ${lines.length}`;
  };
  return {
    entriesBeside,
    isEntryInCell,
    rowsAround,
    phrasesIn,
    saidBeside,
    numberOf,
    signsIn,
    ownSignOf,
    columnOver,
    placeUnderHead,
    groups,
  };
}

/** An article of a bill, which is edited there. */
const writtenIn = (row: Element): string[] =>
  Array.from(
    membersOf(row).querySelectorAll<HTMLInputElement>(`:is(${written}):not(${secrets})`),
    ({ value }) => splitWords(value).join(' '),
  );

/** Read out, or shown by the pointer: the name of an icon. */
const signed = '[aria-label], [title], img[alt]';

function readSign(element: Element): string {
  const { getAttribute } = membersOf(element);
  const sign = ['aria-label', 'title', 'alt'].map(name => getAttribute.call(element, name)).find(Boolean);
  return splitWords(sign ?? '').join(' ');
}

/** With how many of its tag stand there: "/p[1] of 2". */
function placeIn(row: Element | undefined, element: Element): string {
  const path = createXPathFromElement(element).slice(row ? createXPathFromElement(row).length : 0);
  return `${path} of ${childrenOfTag(parentElementOf(element), membersOf(element).localName).length}`;
}
