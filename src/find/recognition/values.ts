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
import { controls, partOf } from './element/parts.ts';
import type { Root } from './element/relatives.ts';
import { areNested } from './element/surroundings.ts';
import { createGroupReader, spanning } from './groups.ts';
import { labelOf, type Side } from './labels.ts';
import { columnOf, headRowOver } from './rows/columns.ts';
import { createRowSearch } from './rows/find-row.ts';
import { childrenOfTag, rowsBeside } from './rows/lists.ts';
import { createRowNaming } from './value-names.ts';
import { fields, mentions, phrasesOf, textsIn } from './words/texts.ts';
import { isNumber, splitWords } from './words/words.ts';

/** What lies further out names no single value. */
const mostRows = 3;
const longestRow = 1000;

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
  const around = rows.map((row, level) => {
    const inside = rows[level - 1] ?? element;
    const said = readSign(row);
    if (/\p{L}/u.test(said) && !said.includes(wordsIn(element))) return said;
    const title = page.groups
      .headsOver(inside)
      .findLast(each => each !== row && membersOf(row).contains(each));
    const isLeftOut = (text: Text) => [inside, ...spans].some(part => membersOf(part).contains(text));
    const called = nameOf(row, isLeftOut, title && titleIn(title));
    return called.map(phrase => phrase.join(' ')).join('; ') || page.ownSignOf(row) || '';
  });
  // A label that nothing else has says all, unless it is only what stands there today.
  const isLabelEnough =
    label !== '' &&
    (!around[0] || around[0] === label || isLabelled(around[0], rows[0]!)) &&
    isOnlyLabelled(element, label);
  const names = isLabelEnough ? [] : around;
  const called = (names[0] || label).split('; ').filter(Boolean);
  const heads = page.groups.headsNeeded(
    element,
    called.map(phrase => phrase.split(' ')),
  );
  const titles = new Set(heads.map(titleOf).filter(Boolean));
  const place = titles.size && !rows[0] ? page.placeUnderHead(element) : placeIn(rows[0], element);
  return [[head, place, label, ...names].join(' > '), ...titles].join(' < ');
}

/** Of a row that consists of labels and their values, "A12" is no name: it is the gate. */
function isLabelled(name: string, row: Element): boolean {
  const text = Array.from(textsIn(row)).find(({ data }) => splitWords(data).join(' ') === name);
  const holder = text && parentElementOf(text);
  return Boolean(holder && getTextsBeside(holder, row).before && labelOf(holder));
}

/** Parts of a page may be opened by their titles, which are buttons then. */
const titleIn = (head: Element): Text | undefined =>
  Array.from(textsIn(head, fields)).find(text => splitWords(text.data).length);

/** Without how many there are: "Orders (12)". */
const titleOf = (head: Element): string =>
  splitWords((titleIn(head)?.data ?? '').replace(/\(\d+\)/g, '')).join(' ');

const wordsIn = (element: Element): string => splitWords(membersOf(element).textContent ?? '').join(' ');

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

/** For many elements, as long as the page stands still. */
function createPageReader() {
  const groups = createGroupReader();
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
      // What stands in a button is no text of the row.
      for (const text of own(inside)) if (more.includes(text)) more.splice(more.indexOf(text), 1);
      if (!more.some(text => /\p{L}/u.test(text)) && !signsIn(row).length) continue;
      rows.push(row);
      inside = row;
    }
    return rows;
  };
  const ownSignOf = (row: Element) =>
    signsIn(row).find(sign => !rowsBeside(row).some(other => signsIn(other).includes(sign)));
  const columnOver = (element: Element) => {
    const [row] = rowsAround(element);
    return headOver(element, row, row !== undefined && groups.isShifted(row)) ?? '';
  };
  const placeUnderHead = (element: Element) => {
    const lines = groups.linesBeside(element);
    return `/${membersOf(element).localName}[${lines.indexOf(element) + 1}] of ${lines.length}`;
  };
  return { rowsAround, textsIn, signsIn, ownSignOf, columnOver, placeUnderHead, groups };
}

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
  const { tag_name: tag, unique_attributes: codes, value_of: of } = recorded;
  if (!tag || isField(recorded) || !hasName(recorded)) return undefined;
  const all = Array.from(membersOf(root).querySelectorAll(CSS.escape(tag))).filter(isDisplayed);
  const [coded, ...more] = codes ? all.filter(element => keepsItsOwnCodes(recorded, element)) : [];
  if (coded && !more.length) return { element: coded, isNamed: true };
  if (!of) return undefined;
  const element = findDescribed(recorded, of, all);
  const isNamed = isNamedIn(of);
  // An entry of a list is known by what it says.
  const isEntry = () => !splitWords(recorded.text ?? '').every(isNumber) && createRowSearch()(element!);
  return !element || (!isNamed && isEntry()) ? undefined : { element, isNamed };
}

const isNamedIn = (of: string): boolean => of.includes(' < ') || of.split(' > ').slice(2).some(Boolean);

function findDescribed(recorded: ElementSelector, of: string, all: readonly Element[]): Element | undefined {
  const [described = '', ...titles] = of.split(' < ');
  const [column = '', place = '', label = '', ...names] = described.split(' > ');
  const [path = ''] = place.split(' of ');
  const page = createPageReader();
  const isOfSame = createComparison(names, page);
  const isNearName = createNearness(names);
  const hasHead = (element: Element) => page.columnOver(element) === column;
  const side = sideOf(label, recorded);
  const hasLabel = (element: Element) => (labelOf(element, side) ?? '') === label;
  const standsUnder = (element: Element) => {
    const heads = page.groups.headsOver(element).map(titleOf);
    return titles.every(title => heads.includes(title));
  };
  const isInPlace = (element: Element) =>
    createXPathFromElement(element).endsWith(path) ||
    (titles.length > 0 && page.placeUnderHead(element) === place);
  const [first = '', second] = splitWords(recorded.text ?? '');
  const beginsSo = (element: Element) =>
    second !== undefined && !isNumber(first) && wordsIn(element).split(' ')[0] === first;
  const needs: ((element: Element) => boolean)[] = [
    isNearName,
    isOfSame,
    ...(column ? [hasHead] : []),
    ...(label && !names.some(Boolean) ? [hasLabel] : []),
    // Nothing else tells it from what stands beside it.
    ...(column
      ? []
      : [
          (element: Element) =>
            (label && hasLabel(element)) ||
            isMadeAlike(recorded, element, place) ||
            (titles.length > 0 && isInPlace(element)),
        ]),
    ...(isNamedIn(of) ? [] : [isInPlace]),
    element => !membersOf(element).querySelector('input, select, textarea'),
    ...(titles.length ? [standsUnder] : []),
  ];
  const signs = [
    ...(column ? [] : [hasLabel]),
    beginsSo,
    isInPlace,
    (element: Element) => isDrawnLike(recorded, element),
  ];
  let left = all.filter(element => needs.every(isMet => isMet(element)));
  // A row may hold several, each with a name of its own.
  if (label && left.length > 1) left = left.filter(hasLabel);
  for (const hasSign of signs) {
    if (left.length < 2) break;
    const some = left.filter(hasSign);
    if (some.length) left = some;
  }
  return left.length === 1
    ? left[0]
    : left.find(element => createXPathFromElement(element) === recorded.xpath);
}

/** On which side of its value the label stood. */
function sideOf(label: string, { text_before = '', text_after = '' }: ElementSelector): Side | undefined {
  const [before, after] = [text_before, text_after].map(text => splitWords(text).join(' '));
  if (!label || before!.endsWith(label)) return label ? 'before' : undefined;
  return after!.startsWith(label) ? 'after' : undefined;
}

/** Classes may say the value, too: "tx-pending". What has no others stands among as many as before. */
function isMadeAlike(
  { class_name = '', text = '' }: ElementSelector,
  element: Element,
  place: string,
): boolean {
  const { classList, localName } = membersOf(element);
  const then = withoutValue(class_name.split(/\s+/).filter(Boolean), text);
  const now = withoutValue(Array.from(classList), membersOf(element).textContent ?? '');
  if (then.length || now.length) return then.some(name => now.includes(name));
  if (class_name || classList.length) return true;
  return place.endsWith(` of ${childrenOfTag(parentElementOf(element), localName).length}`);
}

function withoutValue(classes: readonly string[], text: string): string[] {
  const said = splitWords(text).filter(word => word.length > 2);
  return classes.filter(name => !said.some(word => name.toLowerCase().includes(word)));
}

/** Told without asking what rows there are, which takes long. Names that only icons say are left to the comparison. */
function createNearness([innermost = '']: readonly string[]): (element: Element) => boolean {
  const phrases = innermost ? innermost.split('; ').map(phrase => phrase.split(' ')) : [];
  const isSaidIn = once((part: Element) => mentions(part, phrases));
  const isShort = once((part: Element) => (membersOf(part).textContent ?? '').length <= longestRow);
  return element => {
    if (!phrases.length || !isSaidIn(element.ownerDocument.body)) return true;
    let part = parentElementOf(element);
    while (part && isShort(part) && !isSaidIn(part)) part = parentElementOf(part);
    return part !== null && isShort(part);
  };
}

function createComparison(
  names: readonly string[],
  page: ReturnType<typeof createPageReader>,
): (element: Element) => boolean {
  return element => {
    const rows = page.rowsAround(element);
    const titles = once(() => page.groups.headsOver(element).map(titleOf));
    const isCalled = (row: Element | undefined, name: string) =>
      row !== undefined &&
      name
        .split('; ')
        .every(phrase =>
          [page.textsIn(row), page.signsIn(row), titles(row)].some(said => said.includes(phrase)),
        );
    return names.every((name, level) => !name || isCalled(rows[level], name));
  };
}

/** Whether what the recorded element said is said of something else: "Paid" behind "Deposit". */
export function isValueOfOther(recorded: ElementSelector, found: Element): boolean {
  const { localName, id } = membersOf(found);
  if (isField(recorded) || !hasName(recorded) || (id && id === recorded.id)) return false;
  const value = findValue(recorded, maybeGetRootNode(found) as Root);
  if (value && areNested(value.element, found)) return false;
  if (value && (value.isNamed || localName !== recorded.tag_name)) return true;
  const { value_of: of } = recorded;
  if (of === undefined) return false;
  if (isNamedIn(of) && localName === recorded.tag_name) return true;
  // What stood by itself, such as a message, is not said by an entry of a list.
  const [then, now] = [of, describeValue(found)].map(namesIn);
  return then!.length
    ? !then!.some(name => now!.includes(name))
    : now!.length > 0 || !isHeldAlike(recorded, found);
}

const namesIn = (of: string): string[] => {
  const [described = '', ...titles] = of.split(' < ');
  const [column = '', , ...names] = described.split(' > ');
  return [column, ...names, ...titles].filter(Boolean);
};

const holders = /\/(?:a|button|dd|li|td)(?=\[)/g;

function isHeldAlike({ xpath = '' }: ElementSelector, found: Element): boolean {
  const held = createXPathFromElement(found).match(holders) ?? [];
  return held.every(holder => xpath.includes(holder));
}

/** Whether a text that was to be there says something else. What has a code of its own is known by that. */
export function saysOther(recorded: ElementSelector, found: Element): boolean {
  const isText = partOf(recorded) === 'shown' && !membersOf(found).matches(controls);
  if (!isText || !recorded.text || keepsItsOwnCodes(recorded, found) || phrasesOf(found).length > 1)
    return false;
  return splitWords(recorded.text).join(' ') !== wordsIn(found);
}
