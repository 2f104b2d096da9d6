import { getTextFromElement, membersOf, removeParentElements } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { bothSides, createLineComparison, readLine, wasBeside } from './between.ts';
import { createCodeComparison } from './element/codes.ts';
import { createFormComparison } from './element/forms.ts';
import { compareNames, hasName, isField, namesOf } from './element/names.ts';
import { partOf, playsSamePart } from './element/parts.ts';
import { type Root, readNames, readPart } from './element/relatives.ts';
import { isRowCalled } from './rows/compare-rows.ts';
import { isSameRow } from './rows/verdict.ts';
import type { Search } from './search.ts';

/** Of equal fields in a line, those further away tell which it is. */
const mostEqualBeside = 3;
/** "Prev" and "Previous", "Docs" and "Documentation". */
const sameStart = 3;
/** Scripts write so where they have no name to write. */
const emptyNames: unknown[] = [undefined, 'null', 'undefined', 'false'];
/** What opens a list or a calendar is a button to one release of a library, and a field to the next. */
const opening = '[role=combobox], [aria-haspopup]';

/**
 * What stands between the recorded neighbours where the recorded element stood is that one, also if it has got a name, is
 * called so in other words, or says with another role what it is.
 */
export function findRenamed(
  { recorded: { aria_label, ...others }, then, namesakes, compareRow, ofKind }: Search,
  root: Root,
): Element | undefined {
  const recorded = emptyNames.includes(aria_label) ? others : { ...others, aria_label };
  const line = recorded.stood_between ? readLine(root) : [];
  if (!line.length) return undefined;
  const countSides = createLineComparison(recorded, line);
  const isInItsRow = (element: Element) =>
    isRowCalled(recorded) ? isSameRow(compareRow(element)) : !['other', 'gone'].includes(compareRow(element));
  const between = line.filter(element => countSides(element) === bothSides && isInItsRow(element));
  if (isField(recorded) && namesakes.length && namesakes.length === then.count) {
    const countAll = createLineComparison(recorded, line, mostEqualBeside);
    return findOnly(
      between.filter(element => countAll(element) === bothSides && isCalledSo(recorded, element)),
    );
  }
  const opener = findOpener(recorded, root, element => countSides(element) > 0);
  if (opener) return opener;
  const only = ofKind && hasName(recorded) && countSides(ofKind) > 0 ? ofKind : findOnly(between);
  if (!only || namesakes.some(({ element }) => element === only)) return undefined;
  const isNew = !wasBeside(recorded, only) && !createCodeComparison(recorded, [])(only).changed;
  return isNew && createFormComparison(recorded)(only) && mayBeCalledSoNow(recorded, only, only === ofKind)
    ? only
    : undefined;
}

const findOnly = ([only, another]: readonly Element[]): Element | undefined => (another ? undefined : only);

const read = (element: Element): ElementSelector => ({ ...readPart(element), ...readNames(element) });

const isCalledSo = (recorded: ElementSelector, element: Element): boolean =>
  hasName(recorded)
    ? compareNames(recorded, read(element)) === 1
    : Boolean(recorded.text) && recorded.text === getTextFromElement(element);

function findOpener(
  recorded: ElementSelector,
  root: Root,
  isBeside: (element: Element) => boolean,
): Element | undefined {
  if (!['pressed', 'select'].includes(partOf(recorded))) return undefined;
  const openers = Array.from(membersOf(root).querySelectorAll(opening)).filter(
    element =>
      isBeside(element) && !playsSamePart(recorded, readPart(element)) && isCalledSo(recorded, element),
  );
  return findOnly(removeParentElements(openers));
}

function mayBeCalledSoNow(recorded: ElementSelector, found: Element, isOnlyOfKind: boolean): boolean {
  const now = read(found);
  const names = namesOf(now).flat();
  if (!playsSamePart(recorded, now) || !names.length) return false;
  // An icon that is written out by now may be another one.
  if (!hasName(recorded))
    return isField(recorded) || (!recorded.text && !/\p{L}/u.test(getTextFromElement(found)));
  const isKept = (word: string) => names.some(other => word === other || isShortFor(word, other));
  const [before = []] = namesOf(recorded);
  return isOnlyOfKind ? before.some(isKept) : before.every(isKept);
}

function isShortFor(a: string, b: string): boolean {
  const [short, long] = a.length < b.length ? [a, b] : [b, a];
  return short.length >= sameStart && long.startsWith(short.slice(0, Math.max(sameStart, short.length - 1)));
}
