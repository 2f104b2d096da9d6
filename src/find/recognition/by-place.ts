import { membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { leadsNowhere } from './element/codes.ts';
import { keepsNeighbours } from './element/kept-neighbours.ts';
import { isField, otherNumbers, sameKindOfField, similarNames } from './element/names.ts';
import { countApart, hasSameWords, rivalsAmong, toElement } from './element/namesakes.ts';
import { isAlike, isNamesake, type Relative } from './element/relatives.ts';
import { areNested, clearLead, compareSurroundings, enoughAround } from './element/surroundings.ts';
import { isSameRow } from './rows/verdict.ts';
import { type Candidate, findOnlyOf, type Search } from './search.ts';

/** What the name counts beside the surroundings. */
const nameWeight = 0.2;

/** By what is around them; and where that is the same, by their order, as long as none was added or taken away. */
export function findByPlace({
  recorded,
  then,
  candidates,
  others,
  namesakes,
  ofKind,
  compareRow,
}: Search): Candidate | undefined {
  const { place, count, isTold } = then;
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
      !codes.changed ||
      (areComplete && !isNameless && likeness !== sameKindOfField && (isTold || !recorded.href)),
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
  const isOfRow = atPlace && !others.has(atPlace) && (isTold || isSameRow(compareRow(atPlace.element)));
  const inPlace = isOfRow ? atPlace : undefined;
  const elements = rivalsAmong(alike);
  const isInPlace = inPlace && !inPlace.codes.changed && isWhereItWas(recorded, inPlace.element, elements);
  const around = isTold ? recorded : {};
  return (
    tellByText(recorded, around, mayBeIt, elements, leastAround, isInPlace ? inPlace : undefined) ??
    (isAlone && isBare(around) ? findOnlyOf(mayBeIt) : undefined)
  );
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
  // Beside the words, the box around them may do nothing.
  const isBoxAround = inPlace && areNested(inPlace.element, best.element);
  if (!next || rate(best) - rate(next) >= clearLead) return isBoxAround ? inPlace : best;
  return inPlace && rate(best) - rate(inPlace) < clearLead ? inPlace : undefined;
}
