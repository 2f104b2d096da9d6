import {
  createXPathFromElement,
  elementAtOwnPath,
  getTextsBeside,
  isDisplayed,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { keepsItsOwnCodes } from './codes.ts';
import { isInColumn } from './columns.ts';
import { createRowSearch } from './find-row.ts';
import { isDrawnLike } from './looks.ts';
import { hasName, isField, isNumber } from './names.ts';
import type { Root } from './relatives.ts';
import { isSameRow } from './row-comparison.ts';
import { once } from './row-lists.ts';
import { mentions, phrasesOf } from './row-texts.ts';
import { createRowComparison, isRowCalled, namesOfRow } from './rows.ts';
import { areNested } from './surroundings.ts';
import { splitWords } from './words.ts';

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
  const { tag_name: tag, xpath = '', unique_attributes: codes } = recorded;
  if (!tag || isField(recorded) || !hasName(recorded)) return undefined;
  const all = Array.from(membersOf(root).querySelectorAll(CSS.escape(tag))).filter(isDisplayed);
  const [coded, ...more] = codes ? all.filter(element => keepsItsOwnCodes(recorded, element)) : [];
  if (coded && !more.length) return { element: coded, isNamed: true };
  if (isRowCalled(recorded) || recorded.row_linkage) {
    const element = findInRow(recorded, all);
    return element && { element, isNamed: true };
  }
  const atPath = elementAtOwnPath(xpath, root);
  const inPlace = atPath && all.includes(atPath) ? atPath : undefined;
  const labels = all.map(element => ({ element, comparison: compareLabels(recorded, element) }));
  const labelled = labels.filter(({ comparison }) => comparison === 'same').map(({ element }) => element);
  if (labelled.length) {
    const element = labelled.length === 1 ? labelled[0] : labelled.find(each => each === inPlace);
    return element && { element, isNamed: true };
  }
  if (!inPlace || compareLabels(recorded, inPlace) === 'other') return undefined;
  // An entry of a list is known by what it says.
  const isAmount = splitWords(recorded.text ?? '').every(isNumber);
  if (!isAmount && createRowSearch()(inPlace)) return undefined;
  const isMade = all.length === 1 || isDrawnLike(recorded, inPlace);
  return isMade ? { element: inPlace, isNamed: false } : undefined;
}

/** Known by its column, its place in the row, its label, or how it is drawn: the first that only one has. */
function findInRow(recorded: ElementSelector, all: readonly Element[]): Element | undefined {
  const { xpath = '', own_column: column } = recorded;
  const own = withoutOwnWords(recorded);
  const compareRow = createRowComparison(own);
  const findRow = createRowSearch();
  const names = namesOfRow(own);
  // To compare rows takes long.
  const saysName = once((row: Element) => !names.length || names.some(name => mentions(row, [name])));
  const isInItsRow = once((element: Element) => {
    const row = findRow(parentElementOf(element));
    return (!row || saysName(row)) && isSameRow(compareRow(element));
  });
  const isInPlace = (element: Element) => {
    const row = findRow(parentElementOf(element));
    const pathInRow = row && createXPathFromElement(element).slice(createXPathFromElement(row).length);
    return pathInRow !== undefined && xpath.endsWith(pathInRow);
  };
  const inItsRow = all.filter(isInItsRow);
  const signs: ((element: Element) => boolean)[] = [
    element => column !== undefined && isInColumn(element, column),
    isInPlace,
    element => compareLabels(recorded, element) === 'same',
    element => isDrawnLike(recorded, element),
  ];
  for (const hasSign of signs) {
    const [only, another] = inItsRow.filter(hasSign);
    if (only && !another) return only;
  }
  return undefined;
}

/** Its row is known by what the others say. */
function withoutOwnWords({
  own_column: _,
  row_linkage: linkage,
  ...recorded
}: ElementSelector): ElementSelector {
  const own = splitWords(recorded.text ?? '').join(' ');
  const [others = '', ...said] = linkage?.split(/(?<=^\d+): |; /) ?? [];
  const left = said.filter(sign => !sign.endsWith(` ${own}`));
  return left.length ? { ...recorded, row_linkage: `${others}: ${left.join('; ')}` } : recorded;
}

/** Whether what the recorded element said is said of something else: "Paid" behind "Deposit". */
export function isValueOfOther(recorded: ElementSelector, found: Element): boolean {
  const { localName, id } = membersOf(found);
  if (isField(recorded) || !hasName(recorded) || (id && id === recorded.id)) return false;
  const isAlike = localName === recorded.tag_name;
  const value = findValue(recorded, maybeGetRootNode(found) as Root);
  if (value) return !areNested(value.element, found) && (value.isNamed || !isAlike);
  return isAlike && !isRowCalled(recorded) && compareLabels(recorded, found) === 'other';
}

/** A label stands no further from its value. */
const mostLevels = 4;
/** They are about whatever was done last, and stand below each other. */
const passing = '[role=alert], [role=status], [aria-live], [class*=toast i], [class*=snackbar i]';
const rows = 'tr, li, [role=row], [role=listitem]';
const headings = 'h1, h2, h3, h4, h5, h6, [role=heading]';

/** What an element is the value of stands just before it, or just after it where it comes first: "Status", "Total:". */
function compareLabels(
  { text_before: before = '', text_after: after = '' }: ElementSelector,
  element: Element,
): 'same' | 'other' | 'none' {
  if (membersOf(element).matches(headings) || membersOf(element).closest(passing)) return 'none';
  let box = parentElementOf(element);
  for (let level = 0; box && level < mostLevels; level++, box = parentElementOf(box)) {
    const beside = getTextsBeside(element, box);
    const label = beside.before ?? beside.after;
    if (!label) continue;
    // What stands over a column is no label.
    if (parentElementOf(label)?.closest(rows) !== membersOf(element).closest(rows)) return 'none';
    const words = splitWords(label.data);
    if (!words.some(word => !isNumber(word)) || !isLabel(label, element, box)) return 'none';
    const isSame = beside.before
      ? endsWith(splitWords(before), words)
      : endsWith(splitWords(after).reverse(), words.toReversed());
    if (isSame) return 'same';
    return parentElementOf(label)?.closest(headings) ? 'none' : 'other';
  }
  return 'none';
}

/** It is drawn in another way than its value, unless the two are by themselves. */
function isLabel(text: Text, element: Element, box: Element): boolean {
  const parent = parentElementOf(text)!;
  const { localName, className } = membersOf(element);
  const isAlike = membersOf(parent).localName === localName && membersOf(parent).className === className;
  return !isAlike || phrasesOf(box).length <= 2;
}

const endsWith = (words: readonly string[], end: readonly string[]): boolean =>
  words.length >= end.length && end.every((word, at) => words[words.length - end.length + at] === word);
