import {
  getIconFromElement,
  getTextAround,
  maybeGetRootNode,
  membersOf,
  removeParentElements,
} from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { findOnlyOneIn } from './areas.ts';
import { type CodeComparison, createCodeComparison, leadsNowhere } from './codes.ts';
import { isInColumn } from './columns.ts';
import { formOf } from './forms.ts';
import { atOnce, type InSteps, mapInSteps } from './in-steps.ts';
import { findOnlyOne } from './kinds.ts';
import { findSameLooks } from './looks.ts';
import {
  hasName,
  isField,
  lettersOfNames,
  nearlySameNames,
  otherNumbers,
  sameKindOfField,
  similarNames,
} from './names.ts';
import {
  countApart,
  hasSameWords,
  type Namesakes,
  readNamesakes,
  rivalsAmong,
  toElement,
} from './namesakes.ts';
import { isOtherByNewName } from './new-names.ts';
import { isOtherByNumber } from './numbered.ts';
import { partOf } from './parts.ts';
import { areOtherIcons } from './pictures.ts';
import { findAlike, isAlike, isNamesake, lookForRelatives, type Relative, type Root } from './relatives.ts';
import type { RowComparison } from './row-comparison.ts';
import { once } from './row-lists.ts';
import { createRowComparison, isRowCalled, sharesNameWithRow } from './rows.ts';
import { findInSection } from './sections.ts';
import { areNested, clearLead, compareSurroundings, readAround } from './surroundings.ts';
import { splitWords } from './words.ts';

/**
 * So much of what was around an element has to be there still: next to nothing around a button, which says only what is
 * done, not with what; little around the only one of its name, more around one of several, and most where one of several
 * is missing, since that may be the recorded one.
 */
const enoughAround = { button: 0.05, only: 0.15, alike: 0.45, fewer: 0.9 };
/** What the name counts beside the surroundings. */
const nameWeight = 0.2;

/** What an element without a name is known by. */
export function hasSameTextAround(recorded: ElementSelector, element: Element): boolean {
  const { text_before: then = '', text_after: afterThen = '' } = recorded;
  if (!readNamesakes(recorded).isTold || !(then || afterThen)) return false;
  const alike = findAlike(recorded, maybeGetRootNode(element) as Root);
  const { before, after } = readAround(element, rivalsAmong(alike));
  return before === then && after === afterThen;
}

const isNearlyNamesake = ({ likeness = 1 }: Relative): boolean => likeness >= nearlySameNames;

interface Candidate extends Relative {
  codes: CodeComparison;
}

/** What is done in another row is done to somebody else. */
const belongsToOther = (row: RowComparison, { kept, changed }: CodeComparison): boolean =>
  row === 'other' || (row === 'gone' && kept <= changed);

/** The element that a person would take for the recorded one; none where it has gone, or where nobody could tell. */
export const recognise = (recorded: ElementSelector, root: Root): Element | undefined =>
  atOnce(recogniseInSteps(recorded, root));

export function* recogniseInSteps(recorded: ElementSelector, root: Root): InSteps<Element | undefined> {
  // A page has but one.
  if (recorded.tag_name === 'body') return membersOf(root).querySelector('body') ?? undefined;
  const then = readNamesakes(recorded);
  const relatives = (yield* lookForRelatives(recorded, root)).filter(
    relative => !isOtherByNumber(recorded, relative),
  );
  const codesWithin = createCodeComparison(recorded, relatives.filter(isNamesake).map(toElement));
  const compareRow = once(createRowComparison(recorded));
  yield* mapInSteps(relatives.filter(isAlike), ({ element }) => compareRow(element));
  const isOfOther = (candidate: Candidate) =>
    isAlike(candidate) && belongsToOther(compareRow(candidate.element), candidate.codes);
  const all = yield* mapInSteps(relatives, relative =>
    Object.assign(relative, { codes: codesWithin(relative.element) }),
  );
  const others = new Set(all.filter(isOfOther));
  // Where each row has one, it counts how many there are, and which of them it was.
  const isInEachRow = (then.count ?? 1) > 1 && isRowCalled(recorded);
  const isOneOfMany = isInEachRow || !recorded.own_row;
  const isItsRowThere = all.some(candidate => isAlike(candidate) && !others.has(candidate));
  const candidates = isOneOfMany && isItsRowThere ? all : all.filter(candidate => !others.has(candidate));
  const namesakes = candidates.filter(isNamesake);
  const wasCalled = hasName(recorded);
  const isCalledWithRow = (candidate: Candidate) =>
    isAlike(candidate) &&
    (!wasCalled || (!isField(recorded) && sharesNameWithRow(recorded, candidate.element)));
  const calledSo =
    [isNamesake, isNearlyNamesake, isCalledWithRow]
      .map(isSo => candidates.filter(isSo))
      .find(some => some.length) ?? [];
  const isOneOfMore = isInEachRow || (isOneOfMany && (then.count ?? 1) > 1);
  const inItsRow = isOneOfMore ? calledSo.filter(({ element }) => compareRow(element) === 'same') : [];
  const ofKind = recorded.only_kind ? findOnlyOne(recorded.only_kind, root) : undefined;
  const found =
    findOnlyNamesake(recorded, then, candidates, ofKind) ??
    findOnlyOf(candidates.filter(candidate => isCodeKept(recorded, candidate))) ??
    findByMark(recorded, candidates, compareRow) ??
    findOnlyOf(inItsRow) ??
    findOnlyOf(inItsRow.filter(({ element }) => isInColumn(element, recorded.own_column))) ??
    (wasCalled && !calledSo.some(isNearlyNamesake) ? findOnlyOf(calledSo) : undefined) ??
    namesakes.find(({ element }) => element === ofKind) ??
    findInArea(recorded, namesakes) ??
    findUnderHeading(recorded, then, namesakes) ??
    findByPlace(recorded, then, candidates, ofKind, compareRow) ??
    findOnlyFrame(recorded, candidates);
  return found && (others.has(found) || isOtherByNewName(recorded, found)) ? undefined : found?.element;
}

/** Many forms ask for a user name, and their makers call it so in each. */
const isCodeKept = (recorded: ElementSelector, { element, codes }: Candidate): boolean =>
  codes.kept > codes.changed && (partOf(recorded) !== 'written' || keepsNeighbours(recorded, element));

/** What has no name is known by what its makers call it, in the page or at least in its row, unless it shows another icon. */
function findByMark(
  { own_mark: mark, icon_id: icon = '' }: ElementSelector,
  candidates: readonly Candidate[],
  compareRow: (element: Element) => RowComparison,
): Candidate | undefined {
  if (!mark) return undefined;
  const isMarked = ({ element, codes }: Candidate) =>
    membersOf(element).matches(mark) &&
    !codes.changed &&
    !belongsToOther(compareRow(element), codes) &&
    !areOtherIcons(icon, getIconFromElement(element) ?? '');
  const marked = candidates.filter(isMarked);
  return findOnlyOf(marked) ?? findOnlyOf(marked.filter(({ element }) => compareRow(element) === 'same'));
}

/** Few pages have more than one frame, and nobody sees its title. One with another title shows something else. */
function findOnlyFrame(recorded: ElementSelector, candidates: readonly Candidate[]): Candidate | undefined {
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

/** A frame without an address of its own is filled by the page. */
function isOfSameSite({ src = '' }: ElementSelector, frame: Element): boolean {
  const siteOf = (address: string) =>
    (URL.canParse(address, document.baseURI) && new URL(address, document.baseURI).host) || location.host;
  return siteOf(src) === siteOf(membersOf(frame).getAttribute('src') ?? '');
}

/** Was nobody else called so, and is nobody else now, then it is the element, wherever it stands. */
function findOnlyNamesake(
  recorded: ElementSelector,
  then: Namesakes,
  candidates: readonly Candidate[],
  ofKind: Element | undefined,
): Candidate | undefined {
  const { count, sameWords } = then;
  if (count !== 1 && (!count || sameWords !== 1)) return undefined;
  const only =
    findOnlyApart(then, candidates.filter(isNamesake)) ??
    (sameWords === 1 ? findOnlyOf(candidates.filter(isNearlyNamesake)) : undefined);
  if (only?.likeness === undefined || only.codes.changed) return undefined;
  const isButton = recorded.tag_name !== 'a' && partOf(recorded) === 'pressed' && only.element !== ofKind;
  const { text_before: before = '', text_after: after = '' } = recorded;
  // Many forms of a page ask for an email address, each in its own words.
  const isReworded = partOf(recorded) === 'written' && (only.likeness < 1 || Boolean(recorded.caption));
  const around =
    isButton || isReworded
      ? compareSurroundings({ before, after }, [only.element]).get(only.element)
      : undefined;
  if (isReworded && !keepsNeighbours(recorded, only.element)) return undefined;
  const least = isReworded ? enoughAround.only : enoughAround.button;
  return around === undefined || around >= least ? only : undefined;
}

/** Boxes in boxes that say the same are one thing to people, and the pointer meets the innermost. */
function findOnlyApart({ place, count }: Namesakes, namesakes: readonly Candidate[]): Candidate | undefined {
  const [innermost, another] = removeParentElements(namesakes.map(toElement));
  if (another) return undefined;
  return namesakes.length === count
    ? namesakes[place - 1]
    : namesakes.find(({ element }) => element === innermost);
}

const findOnlyOf = ([only, another]: readonly Candidate[]): Candidate | undefined =>
  another ? undefined : only;

/** "Home" of the menu is not "Home" of the page. */
function findInArea(
  { own_area: area }: ElementSelector,
  namesakes: readonly Candidate[],
): Candidate | undefined {
  const element = area && findOnlyOneIn(area, namesakes.map(toElement));
  return namesakes.find(candidate => candidate.element === element && !candidate.codes.changed);
}

/** Where one is missing, the others may have come under its heading. */
function findUnderHeading(
  { own_section: section }: ElementSelector,
  { count = 0 }: Namesakes,
  namesakes: readonly Candidate[],
): Candidate | undefined {
  if (!section || namesakes.length < count) return undefined;
  const element = findInSection(section, namesakes.map(toElement));
  return namesakes.find(candidate => candidate.element === element && !candidate.codes.changed);
}

/** By what is around them; and where that is the same, by their order, as long as none was added or taken away. */
function findByPlace(
  recorded: ElementSelector,
  then: Namesakes,
  candidates: readonly Candidate[],
  ofKind: Element | undefined,
  compareRow: (element: Element) => RowComparison,
): Candidate | undefined {
  const { place, count, isTold } = then;
  const namesakes = candidates.filter(isNamesake);
  const alike = candidates.filter(isAlike);
  // Many forms of a page ask for an email address, each in its own words.
  const isOfOtherForm = ({ element }: Candidate) => isField(recorded) && !keepsNeighbours(recorded, element);
  const similar = alike.filter(candidate => !isNamesake(candidate) && !isOfOtherForm(candidate));
  const sameWords = similar.filter(hasSameWords);
  // "Save as" may have stood beside "Save" all the time.
  const isNew = (some: readonly Candidate[], before: number) =>
    count ? countApart(some) > before - count : !namesakes.length;
  const areComplete = !count || count === 1 || namesakes.length === count;
  // "Cancel subscription" is no "Cancel" as long as "Save" stands there without it. A link does nothing but lead somewhere.
  const mayStandAnywhere = count !== 1 || (recorded.href && !leadsNowhere(recorded.href));
  const isAtHome = (candidate: Candidate) =>
    mayStandAnywhere || !candidate.isLonger || keepsNeighbours(recorded, candidate.element);
  const grown = similar.filter(candidate => !hasSameWords(candidate) && isAtHome(candidate));
  const kindred = namesakes.length
    ? []
    : candidates.filter(
        candidate =>
          candidate.element === ofKind &&
          !isOfOtherForm(candidate) &&
          (!isAlike(candidate) || isAtHome(candidate)),
      );
  const mayBeIt = [
    ...new Set([
      ...namesakes,
      ...(isNew(similar, then.alike) ? grown : []),
      ...(isNew(sameWords, then.sameWords) ? sameWords : []),
      ...kindred,
    ]),
  ].filter(
    // A field that has lost its name and its codes has nothing left to be known by.
    ({ codes, isNameless, likeness }) =>
      !codes.changed || (areComplete && !isNameless && likeness !== sameKindOfField),
  );
  const isAlone = then.alike === 1 && countApart(alike) <= 1;
  const isOneMissing = namesakes.length < (count ?? 0) && count !== 1;
  const leastAround = ({ likeness = 1 }: Candidate) => {
    if (isOneMissing) return enoughAround.fewer;
    const isOnly = count === 1 && likeness >= (isAlone ? similarNames : otherNumbers);
    return isOnly ? enoughAround.only : enoughAround.alike;
  };
  const isPlaceKept = !count || namesakes.length === count;
  const atPlace = isPlaceKept ? namesakes[place - 1] : undefined;
  // With a row more, or one less, the same place is another's.
  const inPlace = atPlace && (isTold || compareRow(atPlace.element) === 'same') ? atPlace : undefined;
  const elements = rivalsAmong(alike);
  const isInPlace = inPlace && !inPlace.codes.changed && isWhereItWas(recorded, inPlace.element, elements);
  const around = isTold ? recorded : {};
  return (
    tellByText(recorded, around, mayBeIt, elements, leastAround, isInPlace ? inPlace : undefined) ??
    (isAlone && isBare(around) ? findOnlyOf(mayBeIt) : undefined)
  );
}

/** So near stand neighbours, in words. */
const near = 3;

/** Whether the element stands between what it stood between, as far as that is still in the page. */
function keepsNeighbours(recorded: ElementSelector, element: Element): boolean {
  const name = lettersOfNames(recorded);
  const wordsBesideName = (text = '') => splitWords(text).filter(word => !name.includes(word));
  const then = [wordsBesideName(recorded.text_before).at(-1), wordsBesideName(recorded.text_after)[0]];
  const page = getTextAround(element, undefined, Number.POSITIVE_INFINITY);
  const [before, after] = [wordsBesideName(page.before), wordsBesideName(page.after)];
  const isKept = (word: string | undefined, beside: readonly string[]) =>
    word === undefined || beside.includes(word) || !(before.includes(word) || after.includes(word));
  const standsBetween = ([first, second]: typeof then) =>
    isKept(first, before.slice(-near)) && isKept(second, after.slice(0, near));
  if (isField(recorded)) {
    const inForm = splitWords(membersOf(formOf(element)).textContent ?? '');
    return then.some(word => word !== undefined && isKept(word, inForm)) || !then.some(Boolean);
  }
  return standsBetween(then) || standsBetween(then.toReversed());
}

/** As in a component that holds nothing else. */
const isBare = ({ text_before, text_after }: ElementSelector): boolean => !text_before && !text_after;

/** In another order, somebody else stands in the recorded place. */
function isWhereItWas(recorded: ElementSelector, element: Element, alike: readonly Element[]): boolean {
  const { text_before: before = '', text_after: after = '' } = recorded;
  const around = compareSurroundings({ before, after }, [element], alike).get(element);
  return around === undefined ? !before && !after : around >= enoughAround.alike;
}

/** Of two boxes that say the same, the pointer meets the inner one. */
const innermostFirst = ({ element: a }: Relative, { element: b }: Relative): number =>
  Number(membersOf(a).contains(b)) - Number(membersOf(b).contains(a));

function tellByText(
  recorded: ElementSelector,
  { text_before: before = '', text_after: after = '' }: ElementSelector,
  candidates: readonly Candidate[],
  alike: readonly Element[],
  leastAround: (candidate: Candidate) => number,
  inPlace: Candidate | undefined,
): Candidate | undefined {
  const around = compareSurroundings({ before, after }, candidates.map(toElement), alike);
  // Of an element that was recorded by itself nothing else is known.
  if (!around.size)
    return inPlace ?? (recorded.namesakes || candidates.length > 1 ? undefined : candidates[0]);

  const aroundIt = ({ element }: Candidate) => around.get(element) ?? 0;
  const rate = (candidate: Candidate) => aroundIt(candidate) + nameWeight * ((candidate.likeness ?? 1) - 1);
  const [best, ...others] = candidates.toSorted((a, b) => rate(b) - rate(a) || innermostFirst(a, b));
  if (!best || aroundIt(best) < leastAround(best)) return undefined;
  const next = others.find(({ element }) => !areNested(element, best.element));
  if (!next || rate(best) - rate(next) >= clearLead) return best;
  return inPlace && rate(best) - rate(inPlace) < clearLead ? inPlace : undefined;
}
