import {
  getIconFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  textIn,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { atOnce, type InSteps, mapInSteps } from '../selectors/in-steps.ts';
import { once } from '../selectors/once.ts';
import { hasLeftGap, isBetween, standsElsewhere, wasBeside } from './between.ts';
import { findOnlyNamesake } from './by-name.ts';
import { findByPlace } from './by-place.ts';
import { isBystander, looksAsBefore, sharedRowWithEqual, wasThereBeside } from './bystanders.ts';
import { findOnlyOneIn } from './element/areas.ts';
import { createCodeComparison, hasCountedAddress, keepsItsOwnCodes } from './element/codes.ts';
import { standsAsNear, standsFurther } from './element/kept-neighbours.ts';
import { findOnlyOne } from './element/kinds.ts';
import { findSameLooks } from './element/looks.ts';
import { hasName, isField, similarNames } from './element/names.ts';
import { hasSameWords, readNamesakes, rivalsAmong, toElement } from './element/namesakes.ts';
import { partOf } from './element/parts.ts';
import { areOtherColours, areOtherIcons, wordsOfDrawing } from './element/pictures.ts';
import {
  findAlike,
  isAlike,
  isNamesake,
  lookForRelatives,
  type Root,
  readNames,
} from './element/relatives.ts';
import { findInSection } from './element/sections.ts';
import { readAround } from './element/surroundings.ts';
import { createMarkComparison } from './marks.ts';
import { isOtherByNewName, isOtherByNumber } from './other-names.ts';
import { findRenamed } from './renamed.ts';
import { isInColumn } from './rows/columns.ts';
import { createRowComparison, isRowTold, sharesNameWithRow } from './rows/compare-rows.ts';
import { withoutDrawnCodes } from './rows/drawn-codes.ts';
import { withoutMonth } from './rows/linkage.ts';
import { childrenOfTag } from './rows/lists.ts';
import { findCalledSo } from './rows/pressed-rows.ts';
import { isSameRow } from './rows/verdict.ts';
import { belongsToOther, type Candidate, findOnlyOf, isNearlyNamesake, type Search } from './search.ts';
import { opensChoices } from './values/choices.ts';
import { findValue } from './values.ts';

/** What an element without a name is known by. */
export function hasSameTextAround(recorded: ElementSelector, element: Element): boolean {
  const { text_before: then = '', text_after: afterThen = '' } = recorded;
  if (!readNamesakes(recorded).isTold || !(then || afterThen)) return false;
  const alike = findAlike(recorded, maybeGetRootNode(element) as Root);
  const { before, after } = readAround(element, rivalsAmong(alike));
  return before === then && after === afterThen;
}

/** The element that a person would take for the recorded one; none where it has gone, or where nobody could tell. */
export const recognise = (recorded: ElementSelector, root: Root): Element | undefined =>
  atOnce(recogniseInSteps(recorded, root));

export function* recogniseInSteps(then: ElementSelector, root: Root): InSteps<Element | undefined> {
  const recorded = withoutMonth(withoutDrawnCodes(then, root));
  // A page has but one.
  const { tag_name: tag = '' } = recorded;
  if (['html', 'body'].includes(tag)) return membersOf(root).querySelector(tag) ?? undefined;
  const search = yield* lookAround(recorded, root);
  return findShowing(search, root) ?? recogniseAmong(search, root);
}

function recogniseAmong(search: Search, root: Root): Element | undefined {
  const { recorded } = search;
  let found: Candidate | undefined;
  for (const find of finders) found ??= find(search);
  if (!found) {
    const called = findCalledSo(recorded, root) ?? findRenamed(search, root);
    const isOther =
      called && (recorded.row_linkage ?? recorded.lone_row) && search.compareRow(called) === 'other';
    return !called || isOther || (recorded.own_name && wasThereBeside(recorded, called)) ? undefined : called;
  }
  const isOnlyNamesake = search.then.count === 1 && isNamesake(found);
  if (!isOnlyNamesake && hasLeftGap(recorded, root, found)) return undefined;
  if (isSomebodyElse(search, found)) return undefined;
  if (search.others.has(found) || isOtherByNewName(recorded, found)) return undefined;
  return boxWithItsCodes(recorded, found.element) ?? found.element;
}

const mostBoxes = 4;

/** It says more by now, as once tools have come up in it, and only a part of it says what it said. */
function boxWithItsCodes(recorded: ElementSelector, found: Element): Element | undefined {
  if (!recorded.unique_attributes || partOf(recorded) !== 'shown') return undefined;
  let box: Element | null = found;
  for (let level = 0; box && level < mostBoxes; level++, box = parentElementOf(box))
    if (membersOf(box).localName === recorded.tag_name && keepsItsOwnCodes(recorded, box)) return box;
  return undefined;
}

const openers = '[aria-haspopup], [role=combobox]';
const numbersIn = ':is(td, [role=gridcell], [role=cell])';

/**
 * What opens a list may show what was chosen there last, and the cell of a sheet what was written there: it is known by what
 * that is the value of.
 */
function findShowing({ recorded, compareRow }: Search, root: Root): Element | undefined {
  const { tag_name: tag, role, text = '' } = recorded;
  const isChoice = opensChoices(recorded);
  const isNumber = (tag === 'td' || role?.endsWith('cell')) && /^[\p{N}\p{Sc}\s.,%+-]+$/u.test(text);
  const { element, isNamed } = ((isChoice || isNumber) && findValue(recorded, root)) || {};
  const isIt =
    isNamed &&
    membersOf(element!).matches(isNumber ? numbersIn : openers) &&
    !['other', 'gone'].includes(compareRow(element!));
  return isIt ? element : undefined;
}

/** Of several that look the same, another one may be missing: then the found one has to be told from the rest. */
function isSomebodyElse(search: Search, found: Candidate): boolean {
  const { recorded, then, compareRow, namesakes, others, inItsRow } = search;
  const { element, codes } = found;
  const { own_area: area, stands_by } = recorded;
  // Where one is missing, its neighbour stands by its words, too.
  const mayTakeItsPlace = stands_by
    ? isBystander(recorded, element) || standsFurther(recorded, element)
    : !isRowTold(recorded) && isBystander(recorded, element);
  const hasRowOfItsOwn = recorded.own_column || !sharedRowWithEqual(recorded);
  if (recorded.row_linkage && inItsRow.length > 1 && found === findAtPlaceInRow(search)) return false;
  const isToldByRow = recorded.row_linkage && hasRowOfItsOwn && !mayTakeItsPlace;
  if (isToldByRow && isSameRow(compareRow(element))) return false;
  // They only look different now.
  const areComplete = namesakes.length >= (then.count ?? Number.POSITIVE_INFINITY);
  const isInItsRow = () =>
    isRowTold(recorded) && isSameRow(compareRow(element)) && (!stands_by || standsAsNear(recorded, element));
  const isInItsArea = () => area && findOnlyOneIn(area, namesakes.map(toElement)) === element;
  const isRowItsOwn = () => !stands_by && isInItsRow() && !sharedRowWithEqual(recorded);
  const isOneMissing = then.alike > 1 && namesakes.some(each => !others.has(each)) && !areComplete;
  // A new release draws all of them in another way.
  const isTold = () =>
    codes.kept ||
    isInItsArea() ||
    isRowItsOwn() ||
    looksAsBefore(recorded, element) ||
    isBetween(recorded, element);
  if (isOneMissing && !isTold()) return true;
  // What had no name may have got the one of its neighbour.
  const isNewlyNamed =
    !hasName(recorded) && (found.likeness ?? 0) <= similarNames && hasName(readNames(element));
  if (isNewlyNamed && !codes.kept && (wasBeside(recorded, element) || standsElsewhere(recorded, element)))
    return true;
  return wasThereBeside(
    recorded,
    element,
    isToldByRow =>
      !codes.changed && Boolean(areComplete || codes.kept || isInItsArea() || (isToldByRow && isInItsRow())),
  );
}

/** The surest signs come first: whom one of them tells is it, and no other is asked. */
const finders: readonly ((search: Search) => Candidate | undefined)[] = [
  findOnlyNamesake,
  findByCodes,
  findByMark,
  findInItsRow,
  findOnlyOfKind,
  findInArea,
  findUnderHeading,
  findByPlace,
  findInOrder,
  findOnlyFrame,
  findCount,
];

function* lookAround(recorded: ElementSelector, root: Root): InSteps<Search> {
  const then = readNamesakes(recorded);
  const relatives = (yield* lookForRelatives(recorded, root)).filter(
    relative => recorded.row_linkage || !isOtherByNumber(recorded, relative),
  );
  const codesWithin = createCodeComparison(recorded, relatives.filter(isNamesake).map(toElement));
  const compareRow = once(createRowComparison(recorded));
  yield* mapInSteps(relatives.filter(isAlike), ({ element }) => compareRow(element));
  const isDrawnOtherwise = createDrawingComparison(recorded, then.count);
  const isOfOther = (candidate: Candidate) =>
    isAlike(candidate) &&
    (isDrawnOtherwise(candidate.element) || belongsToOther(compareRow(candidate.element), candidate.codes));
  const all = yield* mapInSteps(relatives, relative =>
    Object.assign(relative, { codes: codesWithin(relative.element) }),
  );
  const others = new Set(all.filter(isOfOther));
  // Where each row has one, it counts how many there are, and which of them it was.
  const candidates = then.count === 1 ? all.filter(candidate => !others.has(candidate)) : all;
  const wasCalled = hasName(recorded);
  const isCalledAfterRow = (candidate: Candidate) =>
    isAlike(candidate) &&
    (!wasCalled || (!isField(recorded) && sharesNameWithRow(recorded, candidate.element)));
  // In the place of a row without a name, another one may stand.
  const isTold = isRowTold(recorded) || !recorded.own_row;
  const isOneOfMany = (isTold && (then.count ?? 1) > 1) || (recorded.row_linkage && then.sameWords > 1);
  // "Select item 3" may be the fourth by now.
  const calledSo = [isNamesake, isNearlyNamesake, isCalledAfterRow, hasSameWords]
    .map(isSo => candidates.filter(isSo))
    .find(some => some.length);
  const isInItsRow = (candidate: Candidate) =>
    isSameRow(compareRow(candidate.element)) && !others.has(candidate);
  return {
    recorded,
    then,
    candidates,
    others,
    namesakes: candidates.filter(isNamesake),
    ofKind: recorded.only_kind ? findOnlyOne(recorded.only_kind, root) : undefined,
    inItsRow: (isOneOfMany && calledSo?.filter(isInItsRow)) || [],
    compareRow,
  };
}

/** Of several icons in a row, each does something else. One that is alone there may show how things are. */
function createDrawingComparison(recorded: ElementSelector, count = 1): (element: Element) => boolean {
  const { drawn_words: drawing, icon_id, own_row = '' } = recorded;
  const [, rows = count] = /^\d+\/(\d+) .*,/.exec(own_row) ?? [];
  if (!drawing || icon_id || hasName(recorded)) return () => false;
  const areOthers = count <= Number(rows) ? areOtherColours : areOtherIcons;
  return once((element: Element) => areOthers(drawing, wordsOfDrawing(element)));
}

/** The makers of a list may call all that can be ticked in it by one name. */
function findByCodes({ recorded, candidates, compareRow }: Search): Candidate | undefined {
  const isOfOther = ({ element }: Candidate) => Boolean(recorded.lone_row) && compareRow(element) === 'other';
  const isOtherInList = (candidate: Candidate) =>
    !isAlike(candidate) && (hasCountedAddress(candidate.element) || isOfOther(candidate));
  const isKept = ({ codes }: Candidate) => codes.kept > codes.changed;
  return findOnlyOf(candidates.filter(candidate => isKept(candidate) && !isOtherInList(candidate)));
}

/** Such as what sends the form. */
function findOnlyOfKind({ namesakes, ofKind }: Search): Candidate | undefined {
  return namesakes.find(({ element }) => element === ofKind);
}

function findInItsRow(search: Search): Candidate | undefined {
  return findOnlyOf(search.inItsRow) ?? findAtPlaceInRow(search);
}

/** The second of two, where each row had as many of them as this one has now: both teams of a match have a field. */
function findAtPlaceInRow({ recorded, then, inItsRow }: Search): Candidate | undefined {
  const { own_row: row = '', own_column: column, row_linkage: linkage = '' } = recorded;
  const { place, count = 0 } = then;
  const [, at, rows] = /^(\d+)\/(\d+)/.exec(row) ?? [];
  const each = inItsRow.length;
  // Some rows are lists of their own.
  const isEven =
    Number(rows) > 1
      ? count === Number(rows) * each && Math.ceil(place / each) === Number(at)
      : count === (Number.parseInt(linkage, 10) + 1) * each;
  const found = isEven ? inItsRow[(place - 1) % each] : undefined;
  return found && isInColumn(found.element, column) ? found : undefined;
}

/** Outside of rows, as long as none was added or taken away: on either side of a date stands an arrow. */
function findInOrder({ recorded, then, namesakes }: Search): Candidate | undefined {
  const { own_row, row_linkage, lone_row, stands_by } = recorded;
  const found = namesakes.length === then.count ? namesakes[then.place - 1] : undefined;
  const isInRow = own_row ?? row_linkage ?? lone_row ?? stands_by;
  return found && !isInRow && !found.codes.changed && isBetween(recorded, found.element) ? found : undefined;
}

/** What has no name is known by what its makers call it, unless it shows another icon. */
function findByMark({ recorded, candidates, compareRow }: Search): Candidate | undefined {
  const { icon_id: icon = '' } = recorded;
  const isCalledSo = recorded.own_mark || !hasName(recorded) ? createMarkComparison(recorded) : undefined;
  if (!isCalledSo) return undefined;
  const isMarked = ({ element, codes }: Candidate) =>
    isCalledSo(element) &&
    !codes.changed &&
    !belongsToOther(compareRow(element), codes) &&
    !areOtherIcons(icon, getIconFromElement(element) ?? '');
  // Fields may share a hint that says how they are used. A label says for what.
  const isCalledOtherwise = (candidate: Candidate) =>
    recorded.label && !candidate.isNameless && !isAlike(candidate);
  const marked = candidates.filter(candidate => isMarked(candidate) && !isCalledOtherwise(candidate));
  return findOnlyOf(marked);
}

/** Few pages have more than one frame, and nobody sees its title. One with another title shows something else. */
function findOnlyFrame({ recorded, candidates }: Search): Candidate | undefined {
  if (recorded.tag_name !== 'iframe') return undefined;
  const frames = candidates.filter(
    ({ element, codes, isNameless }) =>
      isNameless &&
      !codes.changed &&
      membersOf(element).localName === 'iframe' &&
      isOfSameSite(recorded, element),
  );
  const alike = findSameLooks(recorded, frames.map(toElement));
  return findOnlyOf(alike ? frames.filter(({ element }) => alike.includes(element)) : frames);
}

/** The votes for an idea are no name, and change. Its row has one. */
function findCount({ recorded, candidates, compareRow }: Search): Candidate | undefined {
  const signs = signsOfCount(recorded.text);
  if (partOf(recorded) !== 'pressed' || signs === undefined || !isRowTold(recorded)) return undefined;
  const counts = candidates.filter(({ element }) => signsOfCount(textIn(element)) === signs);
  const inItsRow = counts.filter(({ element }) => isSameRow(compareRow(element)));
  const rows = Map.groupBy(counts, ({ element }) => parentElementOf(element));
  const isComplete = [...rows.values()].every(row => row.length <= inItsRow.length);
  const found = findOnlyOf(inItsRow) ?? (isComplete ? inItsRow.find(isInRecordedPlace) : undefined);
  return found?.codes.changed ? undefined : found;

  /** As the odds of a match, of which each row has three. */
  function isInRecordedPlace({ element }: Candidate): boolean {
    const { localName } = membersOf(element);
    const place = childrenOfTag(parentElementOf(element), localName).indexOf(element) + 1;
    return Boolean(recorded.xpath?.endsWith(`/${localName}[${place}]`));
  }
}

/** What stands beside the only number: "👍" of "👍 5", nothing of "3.60". Absent where it says more. */
function signsOfCount(text: string | null = ''): string | undefined {
  const [before, after, more] = (text ?? '').split(/\p{N}+(?:[.,]\p{N}+)*/u);
  const signs = `${before}${after}`.trim();
  return after === undefined || more !== undefined || /\p{L}/u.test(signs) ? undefined : signs;
}

/** A frame without an address of its own is filled by the page. */
function isOfSameSite({ src = '' }: ElementSelector, frame: Element): boolean {
  const siteOf = (address: string) =>
    (URL.canParse(address, document.baseURI) && new URL(address, document.baseURI).host) || location.host;
  return siteOf(src) === siteOf(membersOf(frame).getAttribute('src') ?? '');
}

/** "Home" of the menu is not "Home" of the page. */
function findInArea({ recorded, namesakes }: Search): Candidate | undefined {
  const { own_area: area } = recorded;
  const element = area && findOnlyOneIn(area, namesakes.map(toElement));
  return namesakes.find(candidate => candidate.element === element && !candidate.codes.changed);
}

/** Where one is missing, the others may have come under its heading. */
function findUnderHeading({ recorded, then, namesakes }: Search): Candidate | undefined {
  const { own_section: section } = recorded;
  if (!section || namesakes.length < (then.count ?? 0)) return undefined;
  const element = findInSection(section, namesakes.map(toElement));
  return namesakes.find(candidate => candidate.element === element && !candidate.codes.changed);
}
