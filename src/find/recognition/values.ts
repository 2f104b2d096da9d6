import {
  createXPathFromElement,
  isDisplayed,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  removeParentElements,
  textIn,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { once } from '../selectors/once.ts';
import { keepsItsOwnCodes } from './element/codes.ts';
import { withoutCopies } from './element/copies.ts';
import { isDrawnLike } from './element/looks.ts';
import { hasName, isField } from './element/names.ts';
import { controls, partOf } from './element/parts.ts';
import type { Root } from './element/relatives.ts';
import { areNested } from './element/surroundings.ts';
import { createRowSearch } from './rows/find-row.ts';
import { childrenOfTag } from './rows/lists.ts';
import { isInSameBox } from './rows/lone-rows.ts';
import { isNamedIn } from './values/choices.ts';
import { createPageReader, describeValue, titleOf, wordsIn } from './values/describe.ts';
import { areMarks, isMessage, isStruckOut, labelOf, type Side } from './values/labels.ts';
import { createComparisonOfNames } from './values/rows-around.ts';
import { copyWholePage } from './values/whole-page.ts';
import { isCondition } from './words/conditions.ts';
import { isDay } from './words/dates.ts';
import { mentions, phrasesOf } from './words/texts.ts';
import { isNumber, splitWords } from './words/words.ts';

/** Nobody reads longer ones whole. */
const longestRow = 1000;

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
  const page = recorded.value_in_page === undefined ? undefined : copyWholePage();
  if (!page) return findValueIn(recorded, root);
  const value = findValueIn(inWholePage(recorded), page.root);
  return value && { ...value, element: page.toElement(value.element) };
}

/** Each of many components may have the same codes in it. */
function inWholePage({
  id: _,
  unique_attributes: __,
  value_in_page,
  ...recorded
}: ElementSelector): ElementSelector {
  return { ...recorded, ...(value_in_page !== undefined && { value_of: value_in_page }) };
}

function findValueIn(recorded: ElementSelector, root: Root): Value | undefined {
  const { tag_name: tag, unique_attributes: codes, value_of: of } = recorded;
  if (!tag || !saysValue(recorded)) return undefined;
  const all = Array.from(membersOf(root).querySelectorAll(CSS.escape(tag))).filter(isDisplayed);
  const [coded, ...more] = codes ? all.filter(element => keepsItsOwnCodes(recorded, element)) : [];
  if (coded && !more.length) return { element: coded, isNamed: true };
  if (!of) return undefined;
  const described = findDescribed(recorded, of, all);
  const element = described && (findMark(recorded, of, described) ?? described);
  const isNamed = isNamedIn(of) || (element !== undefined && isInOwnBox(recorded, element));
  // An entry of a list is known by what it says, be it with other numbers.
  const isEntry = () =>
    !splitWords(recorded.text ?? '').every(isNumber) &&
    !isRenumbered(recorded, element!, all) &&
    !isOnlyOfItsClass(recorded, element!, all) &&
    createRowSearch()(element!);
  return !element || (!isNamed && isEntry()) ? undefined : { element, isNamed };
}

/**
 * "Vegan" is known by what it says, however many marks stand beside it by now, and so is a message that another one has come
 * before. "Paid" may be said of the delivery.
 */
function findMark({ text = '', class_name }: ElementSelector, of: string, described: Element) {
  const said = splitWords(text).join(' ');
  const { localName, className } = membersOf(described);
  const all = childrenOfTag(parentElementOf(described), localName);
  const [, countThen] = / of (\d+) > /.exec(of) ?? [];
  const isOneOfMore = () => class_name === className && !isNamedIn(of) && all.length > Number(countThen);
  if (isCondition(said) || !(areMarks(described) || isOneOfMore())) return undefined;
  const isLikeIt = (each: Element) => membersOf(each).className === className || areMarks(each, described);
  return all.find(each => isLikeIt(each) && wordsIn(each) === said);
}

/** One of several messages is not the only one that a chat had before. */
function isInOwnBox(recorded: ElementSelector, element: Element): boolean {
  if (!isInSameBox(recorded, element)) return false;
  const levels = Number(recorded.lone_row!.split(/[ :?]/)[1]);
  const row = createRowSearch()(parentElementOf(element));
  let box: Element | null = element;
  for (let level = 1; level < levels; level++) {
    box = box && parentElementOf(box);
    if (box && box === row) return false;
  }
  return true;
}

const isAtItsPath = ({ xpath }: ElementSelector, element: Element): boolean =>
  createXPathFromElement(element) === xpath;

/** Entries of a list are made alike: who is signed in stands in no list, though a picture is beside the name. */
const isOnlyOfItsClass = (recorded: ElementSelector, element: Element, all: readonly Element[]): boolean =>
  Boolean(recorded.class_name) &&
  isAtItsPath(recorded, element) &&
  all.every(each => (membersOf(each).className === recorded.class_name) === (each === element));

/** "Line 4, column 12" has become "Line 9, column 1", and stands nowhere else. */
function isRenumbered(recorded: ElementSelector, element: Element, all: readonly Element[]): boolean {
  const [then, now] = [recorded.text, textIn(element)].map(text => splitWords(text ?? ''));
  const [figure, other] = [then!, now!].map(words => words.filter(word => !isNumber(word)).join(' '));
  const isSaid = () => all.some(each => wordsIn(each) === then!.join(' '));
  return figure === other && isAtItsPath(recorded, element) && !isSaid();
}

function findDescribed(recorded: ElementSelector, of: string, all: readonly Element[]): Element | undefined {
  const [described = '', ...titles] = of.split(' < ');
  const [column = '', place = '', label = '', ...names] = described.split(' > ');
  const [path = ''] = place.split(' of ');
  const page = createPageReader();
  const isOfSame = createComparisonOfNames(names, page);
  const isNearName = createNearness(names);
  const hasHead = (element: Element) => page.columnOver(element) === column;
  const side = sideOf(label, recorded);
  const labelNow = once((element: Element) => labelOf(element, side) ?? '');
  const isLabelled = (element: Element) => labelNow(element) === label;
  const isLabelThere = once((elements: readonly Element[]) => elements.some(isLabelled));
  /** "Phone" may be "Phone number" by now, where all else is as it was. */
  const isReworded = (element: Element) =>
    isAtItsPath(recorded, element) &&
    !saysOther(recorded, element) &&
    haveSameWords(label, labelNow(element)) &&
    !isLabelThere(all);
  const hasLabel = (element: Element) => isLabelled(element) || isReworded(element);
  const standsUnder = (element: Element) => {
    const heads = page.groups.headsOver(element).map(titleOf);
    return titles.every(title => heads.includes(title));
  };
  const isInPlace = (element: Element) =>
    createXPathFromElement(element).endsWith(path) ||
    (titles.length > 0 && page.placeUnderHead(element) === place);
  const isInItsBox = once((element: Element) => isInSameBox(recorded, element));
  const countThen = Number(place.split(' of ')[1]);
  const after = `${splitWords(recorded.text_after ?? '').join(' ')} `;
  /** In a row that has lost a part, what stood behind it is in its place now. */
  const isNextOne = (element: Element) => {
    const { localName } = membersOf(element);
    if (localName === 'dd' || childrenOfTag(parentElementOf(element), localName).length >= countThen)
      return false;
    const [then, now] = [recorded.text, textIn(element)].map(text => kindOfText(text ?? '', element));
    return after.startsWith(`${wordsIn(element)} `) || (then !== now && !sharesClass(recorded, element));
  };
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
          (element: Element) => !isNextOne(element),
        ]),
    ...(isNamedIn(of) ? [] : [(element: Element) => isInPlace(element) || isInItsBox(element)]),
    element => element.localName === 'label' || !membersOf(element).querySelector('input, select, textarea'),
    ...(titles.length ? [standsUnder] : []),
  ];
  const signs = [
    isInItsBox,
    ...(column ? [] : [hasLabel]),
    beginsSo,
    isInPlace,
    (element: Element) => isDrawnLike(recorded, element),
  ];
  let left = withoutFormer(
    recorded,
    all.filter(element => needs.every(isMet => isMet(element))),
  );
  // A row may hold several, each with a name of its own.
  if (label && left.length > 1) left = left.filter(hasLabel);
  for (const hasSign of signs) {
    if (left.length < 2) break;
    const some = left.filter(hasSign);
    if (some.length) left = some;
  }
  // A box around it says the same, or more.
  const [only, another] = withoutCopies(removeParentElements(left), element => element);
  return only && !another ? only : left.find(element => isAtItsPath(recorded, element));
}

const former = /(?:^|[-_\s])(?:old|was|former|previous|crossed|strike\w*)(?:[-_\s]|$)/i;

/** What is struck out is what it said before, unless it was that which was recorded. */
function withoutFormer({ class_name = '' }: ElementSelector, found: Element[]): Element[] {
  const present = found.filter(element => !isStruckOut(element));
  const isDrawnSo = (element: Element) => membersOf(element).className === class_name;
  if (former.test(class_name)) return found.filter(element => isStruckOut(element) || isDrawnSo(element));
  return present.length && (present.some(isDrawnSo) || !found.some(isDrawnSo)) ? present : found;
}

/** One has all the words of the other. */
function haveSameWords(one: string, other: string): boolean {
  const [few, many] = [one, other].map(text => text.split(' ')).sort((a, b) => a.length - b.length);
  return few!.every(word => word && many!.includes(word));
}

/** On which side of its value the label stood. */
function sideOf(label: string, { text_before = '', text_after = '' }: ElementSelector): Side | undefined {
  const [before, after] = [text_before, text_after].map(text => splitWords(text).join(' '));
  if (!label || before!.endsWith(label)) return label ? 'before' : undefined;
  return after!.startsWith(label) ? 'after' : undefined;
}

/** What has no classes of its own stands among as many as before. */
function isMadeAlike(recorded: ElementSelector, element: Element, place: string): boolean {
  const { classList, localName } = membersOf(element);
  return (
    sharesClass(recorded, element) ??
    (Boolean(recorded.class_name || classList.length) ||
      place.endsWith(` of ${childrenOfTag(parentElementOf(element), localName).length}`))
  );
}

/** Classes may say the value, too: "tx-pending". Nothing where neither has others. */
function sharesClass({ class_name = '', text = '' }: ElementSelector, element: Element): boolean | undefined {
  const [before, present] = [class_name.split(/\s+/).filter(Boolean), membersOf(element).classList];
  if (before.some(name => present.contains(name))) return true;
  const then = withoutValue(before, text);
  const now = withoutValue(Array.from(present), textIn(element));
  return then.length || now.length ? then.some(name => now.includes(name)) : undefined;
}

const kindOfText = (text: string, element: Element): 'day' | 'amount' | 'words' => {
  if (isDay(text.trim(), element)) return 'day';
  return /\p{N}/u.test(text) ? 'amount' : 'words';
};

function withoutValue(classes: readonly string[], text: string): string[] {
  const said = splitWords(text).filter(word => word.length > 2);
  return classes.filter(name => !said.some(word => name.toLowerCase().includes(word)));
}

/** Told without asking what rows there are, which takes long. Names that only icons say are left to the comparison. */
function createNearness([innermost = '']: readonly string[]): (element: Element) => boolean {
  const phrases = innermost ? innermost.split('; ').map(phrase => phrase.split(' ')) : [];
  const isSaidIn = once((part: Element) => mentions(part, phrases));
  const isShort = once((part: Element) => textIn(part).length <= longestRow);
  return element => {
    if (!phrases.length || !isSaidIn(element.ownerDocument.body)) return true;
    let part = parentElementOf(element);
    while (part && isShort(part) && !isSaidIn(part)) part = parentElementOf(part);
    return part !== null && isShort(part);
  };
}

/** A star is no name, but may say of a field that it has to be filled in. */
export const saysValue = (recorded: ElementSelector): boolean =>
  !isField(recorded) && (hasName(recorded) || (partOf(recorded) === 'shown' && Boolean(recorded.text)));

/** Whether what the recorded element said is said of something else: "Paid" behind "Deposit". */
export function isValueOfOther(recorded: ElementSelector, found: Element): boolean {
  const page = recorded.value_in_page === undefined ? undefined : copyWholePage();
  const copy = page?.toCopy(found);
  return copy ? isOfOther(inWholePage(recorded), copy) : isOfOther(recorded, found);
}

function isOfOther(recorded: ElementSelector, found: Element): boolean {
  const { localName, id } = membersOf(found);
  if (!saysValue(recorded) || (id && id === recorded.id)) return false;
  const value = findValueIn(recorded, maybeGetRootNode(found) as Root);
  if (value && areNested(value.element, found)) return false;
  if (value && (value.isNamed || localName !== recorded.tag_name)) return true;
  const { value_of: of } = recorded;
  if (of === undefined) return false;
  if (isNamedIn(of) && localName === recorded.tag_name) return true;
  // What stood by itself, such as a message, is not said by an entry of a list.
  const [then, now] = [of, describeValue(found)].map(namesIn);
  if (then!.length) return !then!.some(name => now!.includes(name));
  return partOf(recorded) === 'shown' && (now!.length > 0 || !isHeldAlike(recorded, found));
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
  if (!isText || !recorded.text || phrasesOf(found).length > 1) return false;
  if (keepsItsOwnCodes(recorded, found) && !isMessage(found)) return false;
  const [then, now] = [recorded.text, textIn(found)].map(text => splitWords(text.replace(/\(\d+\)/g, '')));
  return then!.join(' ') !== now!.join(' ');
}
