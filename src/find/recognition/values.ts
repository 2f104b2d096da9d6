import {
  createXPathFromElement,
  getTextsBeside,
  isDisplayed,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { once } from '../selectors/once.ts';
import { keepsItsOwnCodes } from './element/codes.ts';
import { isDrawnLike } from './element/looks.ts';
import { hasName, isField } from './element/names.ts';
import type { Root } from './element/relatives.ts';
import { areNested } from './element/surroundings.ts';
import { columnOf } from './rows/columns.ts';
import { createRowSearch } from './rows/find-row.ts';
import { createListReader, rowsBeside } from './rows/lists.ts';
import { createNameReader } from './rows/names-in-lists.ts';
import { mentions, phrasesOf } from './words/texts.ts';
import { isNumber, splitWords } from './words/words.ts';

/** What lies further out names no single value. */
const mostRows = 3;
const longestRow = 1000;

/**
 * What the text of an element is the value of: its column, its place in the row, its label, and what the rows around it are
 * called, the innermost first: "state > /td[3] >  > txu 4411 > harbour".
 */
export function describeValue(element: Element): string | undefined {
  const page = createPageReader();
  const listOf = createListReader(once((row: Element) => phrasesOf(row)));
  const rows = page.rowsAround(element);
  const names = rows.map((row, level) => {
    const inside = rows[level - 1] ?? element;
    const called = createNameReader(listOf(row))(row, text => membersOf(inside).contains(text));
    return called.map(phrase => phrase.join(' ')).join('; ') || page.ownSignOf(row) || '';
  });
  const label = labelOf(element) ?? '';
  if (!label && !names.some(Boolean)) return undefined;
  const place = rows[0] ? pathIn(rows[0], element) : '';
  return [columnOf(element) ?? '', place, label, ...names].join(' > ');
}

/** For many elements, as long as the page stands still. */
function createPageReader() {
  const findRow = createRowSearch(row => Boolean(membersOf(row).textContent?.trim()));
  const textsIn = once((row: Element) => phrasesOf(row).map(phrase => phrase.join(' ')));
  const signsIn = once((row: Element) => {
    const said = textsIn(row).flatMap(text => text.split(' '));
    const signs = [row, ...membersOf(row).querySelectorAll(signed)].map(readSign);
    // A sign may say the value, too.
    return signs.filter(sign => /\p{L}/u.test(sign) && !said.includes(sign));
  });
  const own = once((element: Element) => phrasesOf(element).map(phrase => phrase.join(' ')));
  /** Those that say something besides what lies in them. */
  const rowsAround = (element: Element): Element[] => {
    const rows: Element[] = [];
    let inside = element;
    for (
      let row = findRow(parentElementOf(element));
      row && rows.length < mostRows;
      row = findRow(parentElementOf(row))
    ) {
      const more = [...textsIn(row)];
      for (const text of own(inside)) more.splice(more.indexOf(text), 1);
      if (!more.some(text => /\p{L}/u.test(text)) && !signsIn(row).length) continue;
      rows.push(row);
      inside = row;
    }
    return rows;
  };
  const ownSignOf = (row: Element) =>
    signsIn(row).find(sign => !rowsBeside(row).some(other => signsIn(other).includes(sign)));
  return { rowsAround, textsIn, signsIn, ownSignOf };
}

/** Read out, or shown by the pointer: the name of an icon. */
const signed = '[aria-label], [title], img[alt]';

function readSign(element: Element): string {
  const { getAttribute } = membersOf(element);
  const sign = ['aria-label', 'title', 'alt'].map(name => getAttribute.call(element, name)).find(Boolean);
  return splitWords(sign ?? '').join(' ');
}

const pathIn = (row: Element, element: Element): string =>
  createXPathFromElement(element).slice(createXPathFromElement(row).length);

export interface Value {
  element: Element;
  /** By its codes, its row or the words beside it, and not only by where it stands in the page. */
  isNamed: boolean;
}

/**
 * The element that says now what the recorded one said then: the status of an order is what stands behind "Status", whatever
 * it is today. Absent where nobody could tell.
 */
export function findValue(recorded: ElementSelector, root: Root): Value | undefined {
  const { tag_name: tag, xpath = '', unique_attributes: codes, value_of: of } = recorded;
  if (!tag || isField(recorded) || !hasName(recorded)) return undefined;
  const all = Array.from(membersOf(root).querySelectorAll(CSS.escape(tag))).filter(isDisplayed);
  const [coded, ...more] = codes ? all.filter(element => keepsItsOwnCodes(recorded, element)) : [];
  if (coded && !more.length) return { element: coded, isNamed: true };
  if (of) {
    const element = findNamed(recorded, of, all);
    return element && { element, isNamed: true };
  }
  const [only, another] = all.filter(
    element => isDrawnLike(recorded, element) || createXPathFromElement(element) === xpath,
  );
  return only && !another ? { element: only, isNamed: false } : undefined;
}

function findNamed(recorded: ElementSelector, of: string, all: readonly Element[]): Element | undefined {
  const [column = '', place = '', label = '', ...names] = of.split(' > ');
  const isOfSame = createComparison(names);
  const isNearName = createNearness(names);
  let left = all.filter(element => isNearName(element) && isOfSame(element));
  const signs: ((element: Element) => boolean)[] = [
    element => columnOf(element) === column,
    element => (labelOf(element) ?? '') === label,
    element => createXPathFromElement(element).endsWith(place),
    element => isDrawnLike(recorded, element),
    element => createXPathFromElement(element) === recorded.xpath,
  ];
  if (label && !names.some(Boolean)) left = left.filter(signs[1]!);
  for (const hasSign of signs) {
    if (left.length < 2) break;
    const some = left.filter(hasSign);
    if (some.length) left = some;
  }
  return left.length === 1 ? left[0] : undefined;
}

/** Told without asking what rows there are, which takes long. Names that only icons say are left to the comparison. */
function createNearness([innermost = '']: readonly string[]): (element: Element) => boolean {
  const phrases = innermost ? innermost.split('; ').map(phrase => phrase.split(' ')) : [];
  const isSaidIn = once((part: Element) => mentions(part, phrases));
  const isShort = once((part: Element) => (membersOf(part).textContent ?? '').length <= longestRow);
  return element => {
    if (!phrases.length || !isSaidIn(element.ownerDocument.documentElement)) return true;
    let part = parentElementOf(element);
    while (part && isShort(part) && !isSaidIn(part)) part = parentElementOf(part);
    return part !== null && isShort(part);
  };
}

function createComparison(names: readonly string[]): (element: Element) => boolean {
  const page = createPageReader();
  const isCalled = (row: Element | undefined, name: string) =>
    row !== undefined &&
    name
      .split('; ')
      .every(phrase => page.textsIn(row).includes(phrase) || page.signsIn(row).includes(phrase));
  const [innermost = '', ...outer] = names;
  return element => {
    const [own, ...around] = page.rowsAround(element);
    if (innermost && !isCalled(own, innermost)) return false;
    return outer.every(name => !name || around.some(row => isCalled(row, name)));
  };
}

/** Whether what the recorded element said is said of something else: "Paid" behind "Deposit". */
export function isValueOfOther(recorded: ElementSelector, found: Element): boolean {
  const { localName, id } = membersOf(found);
  if (isField(recorded) || !hasName(recorded) || (id && id === recorded.id)) return false;
  const value = findValue(recorded, maybeGetRootNode(found) as Root);
  if (value) return !areNested(value.element, found) && (value.isNamed || localName !== recorded.tag_name);
  return Boolean(recorded.value_of) && localName === recorded.tag_name;
}

/** A label stands no further from its value. */
const mostLevels = 4;
/** They are about whatever was done last, and stand below each other. */
const passing = '[role=alert], [role=status], [aria-live], [class*=toast i], [class*=snackbar i]';
const rows = 'tr, li, [role=row], [role=listitem]';
const headings = 'h1, h2, h3, h4, h5, h6, [role=heading]';

/** It stands just before its value, in the same text or another, or just after where that comes first: "status", "total". */
function labelOf(element: Element): string | undefined {
  const [, ownLabel] = /^([^:：]{2,40})[:：]\s*\S/.exec(membersOf(element).textContent?.trim() ?? '') ?? [];
  if (ownLabel) return splitWords(ownLabel).join(' ');
  if (membersOf(element).matches(headings) || membersOf(element).closest(passing)) return undefined;
  let box = parentElementOf(element);
  for (let level = 0; box && level < mostLevels; level++, box = parentElementOf(box)) {
    const { before, after } = getTextsBeside(element, box);
    const label = before ?? after;
    if (!label) continue;
    if (!before && parentElementOf(label)?.closest(headings)) return undefined;
    // What stands over a column is no label.
    if (parentElementOf(label)?.closest(rows) !== membersOf(element).closest(rows)) return undefined;
    const words = splitWords(label.data);
    return words.every(isNumber) || !isLabel(label, element, box) ? undefined : words.join(' ');
  }
  return undefined;
}

/** It is drawn in another way than its value, unless the two are by themselves in one line. */
function isLabel(text: Text, element: Element, box: Element): boolean {
  const parent = parentElementOf(text)!;
  const { localName, className } = membersOf(element);
  const isAlike = membersOf(parent).localName === localName && membersOf(parent).className === className;
  return !isAlike || (phrasesOf(box).length <= 2 && areInLine(parent, element));
}

function areInLine(one: Element, other: Element): boolean {
  const [a, b] = [one, other].map(each => membersOf(each).getBoundingClientRect());
  return a!.top < b!.bottom && b!.top < a!.bottom;
}
