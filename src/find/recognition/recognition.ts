import type { TextAround } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { type CodeComparison, compareCodes, uniqueAttributesOf } from './codes.ts';
import { findOnlyOne, onlyKindOf } from './kinds.ts';
import { sameWords, similarNames } from './names.ts';
import { findRelatives, isNamesake, type Relative, type Root } from './relatives.ts';
import { compareSurroundings, readAround } from './surroundings.ts';

/**
 * So much of what was around an element has to be there still: little around the only one of its name, more around one
 * of several or one with a similar name, and most where one of several is missing, since that may be the recorded one.
 */
const enoughAround = { sameName: 0.15, alike: 0.45, fewer: 0.8 };
/** So much has to speak for one against the next, or nobody could tell which it is. */
const clearLead = 0.1;
/** What the name counts beside the surroundings. */
const nameWeight = 0.2;

/** The selector with all that a person would tell the element by, besides its looks. */
export function withSigns(selector: ElementSelector, element: Element): ElementSelector {
  const alike = findRelatives(selector, element.getRootNode() as Root).filter(isAlike);
  const namesakes = alike.filter(isNamesake).map(relative => relative.element);
  const place = namesakes.indexOf(element) + 1 || 1;
  const { before, after } = readAround(
    element,
    alike.map(relative => relative.element),
  );
  const uniqueAttributes = uniqueAttributesOf(selector, element).join(' ');
  const onlyKind = onlyKindOf(element);
  const signs = {
    ...selector,
    namesakes: [place, namesakes.length || 1, alike.length || 1].join('/'),
    ...(uniqueAttributes && { unique_attributes: uniqueAttributes }),
    ...(onlyKind && { only_kind: onlyKind }),
  };
  const isTold = isToldByText({ before, after }, element, namesakes);
  return {
    ...signs,
    ...(!isTold && { namesakes: `${signs.namesakes}/${equalAround}` }),
    ...(before && { text_before: before }),
    ...(after && { text_after: after }),
  };
}

/** The mark of an element that is told from others of its name by its place only. */
const equalAround = 'equal';

/** What an element without a name is known by. */
export function hasSameTextAround(recorded: ElementSelector, element: Element): boolean {
  const { text_before: then = '', text_after: afterThen = '' } = recorded;
  if (!readNamesakes(recorded).isTold || !(then || afterThen)) return false;
  const alike = findRelatives(recorded, element.getRootNode() as Root).filter(isAlike);
  const { before, after } = readAround(
    element,
    alike.map(relative => relative.element),
  );
  return before === then && after === afterThen;
}

function isToldByText(text: TextAround, element: Element, namesakes: readonly Element[]): boolean {
  const around = compareSurroundings(text, namesakes);
  const others = namesakes.filter(other => other !== element).map(other => around.get(other) ?? 0);
  return others.length === 0 || (around.get(element) ?? 0) - Math.max(...others) >= clearLead;
}

interface Namesakes {
  /** How many were called the same, and which of them it was. */
  place: number;
  count?: number;
  /** How many had at least a similar name. */
  alike?: number;
  /** What stood around it told it from the others. */
  isTold: boolean;
}

function readNamesakes({ namesakes = '' }: ElementSelector): Namesakes {
  const [place = 0, count, alike] = namesakes.split('/').map(Number);
  return {
    place,
    ...(count && { count }),
    ...(alike && { alike }),
    isTold: !namesakes.endsWith(equalAround),
  };
}

const isAlike = ({ likeness = 1 }: Relative): boolean => likeness >= similarNames;

/** The element that a person would take for the recorded one; none where it has gone, or where nobody could tell. */
export function recognise(recorded: ElementSelector, root: Root): Element | undefined {
  const { place, count, alike: alikeThen = 1, isTold } = readNamesakes(recorded);
  const candidates = findRelatives(recorded, root).map(relative => ({
    ...relative,
    codes: compareCodes(recorded, relative.element),
  }));
  const namesakes = candidates.filter(isNamesake);
  const [only, another] = namesakes;
  const isOnly = count === 1 && only?.likeness !== undefined && !another;
  if (isOnly && !only.codes.changed) return only.element;

  const told = candidates.filter(({ codes }) => codes.kept > codes.changed);
  if (told.length === 1) return told[0]!.element;
  const similar = candidates.filter(candidate => isAlike(candidate) && !isNamesake(candidate));
  // "Save as" may have stood beside "Save" all the time.
  const isNew = count ? similar.length > alikeThen - count : !namesakes.length;
  const ofKind = recorded.only_kind ? findOnlyOne(recorded.only_kind, root) : undefined;
  const kindred = namesakes.length ? [] : candidates.filter(({ element }) => element === ofKind);
  const areComplete = !count || count === 1 || namesakes.length === count;
  const mayBeIt = [...new Set([...namesakes, ...(isNew ? similar : []), ...kindred])].filter(
    // A field that has lost its name and its codes has nothing left to be known by.
    ({ codes, isNameless }) => !codes.changed || (areComplete && !isNameless),
  );
  const leastAround = ({ likeness = 1 }: Candidate) => {
    if (!areComplete) return enoughAround.fewer;
    return count === 1 && likeness >= sameWords ? enoughAround.sameName : enoughAround.alike;
  };
  const inPlace = !count || namesakes.length === count ? namesakes[place - 1] : undefined;
  const alike = candidates.filter(isAlike).map(({ element }) => element);
  const inSamePlace = inPlace && !inPlace.codes.changed && isWhereItWas(recorded, inPlace.element, alike);
  const around = isTold ? recorded : {};
  return tellByPlace(recorded, around, mayBeIt, alike, leastAround, inSamePlace ? inPlace : undefined)
    ?.element;
}

/** In another order, somebody else stands in the recorded place. */
function isWhereItWas(recorded: ElementSelector, element: Element, alike: readonly Element[]): boolean {
  const { text_before: before = '', text_after: after = '' } = recorded;
  return (compareSurroundings({ before, after }, [element], alike).get(element) ?? 1) >= enoughAround.alike;
}

interface Candidate extends Relative {
  codes: CodeComparison;
}

/** By what is around them; and where that is the same, by their order, as long as none was added or taken away. */
function tellByPlace(
  recorded: ElementSelector,
  { text_before: before = '', text_after: after = '' }: ElementSelector,
  candidates: readonly Candidate[],
  alike: readonly Element[],
  leastAround: (candidate: Candidate) => number,
  inPlace: Candidate | undefined,
): Candidate | undefined {
  const elements = candidates.map(({ element }) => element);
  const around = compareSurroundings({ before, after }, elements, alike);
  // Of an element that was recorded by itself nothing else is known.
  if (!around.size)
    return inPlace ?? (recorded.namesakes || candidates.length > 1 ? undefined : candidates[0]);

  const aroundIt = ({ element }: Candidate) => around.get(element) ?? 0;
  const rate = (candidate: Candidate) => aroundIt(candidate) + nameWeight * ((candidate.likeness ?? 1) - 1);
  const [best, next] = candidates.toSorted((a, b) => rate(b) - rate(a));
  if (!best || aroundIt(best) < leastAround(best)) return undefined;
  if (!next || rate(best) - rate(next) >= clearLead) return best;
  return inPlace && rate(best) - rate(inPlace) < clearLead ? inPlace : undefined;
}
