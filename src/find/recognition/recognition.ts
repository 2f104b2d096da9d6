import type { ElementSelector } from '../../model/page/index.ts';
import { type CodeComparison, compareCodes, uniqueAttributesOf } from './codes.ts';
import { findOnlyOne, onlyKindOf } from './kinds.ts';
import { similarNames } from './names.ts';
import { findRelatives, isNamesake, type Relative, type Root } from './relatives.ts';
import { compareSurroundings, readAround, splitWords } from './surroundings.ts';

/** So much of what was around an element has to be there still, if that is to say which one it is. */
const enoughAround = 0.45;
/** Where one of those that are called the same is missing, it may be the recorded one. */
const enoughAroundOfFewer = 0.8;
/** So much has to speak for one against the next, or nobody could tell which it is. */
const clearLead = 0.1;
/** What the name counts beside the surroundings. */
const nameWeight = 0.2;

/** The selector with all that a person would tell the element by, besides its looks. */
export function withSigns(selector: ElementSelector, element: Element): ElementSelector {
  const relatives = findRelatives(selector, element.getRootNode() as Root);
  const namesakes = relatives.filter(isNamesake).map(relative => relative.element);
  const place = namesakes.indexOf(element) + 1 || 1;
  const { before, after } = readAround(
    element,
    relatives.filter(isAlike).map(relative => relative.element),
  );
  const uniqueAttributes = uniqueAttributesOf(selector, element).join(' ');
  const onlyKind = onlyKindOf(element);
  return {
    ...selector,
    namesakes: `${place} of ${Math.max(namesakes.length, 1)}`,
    ...(before && { text_before: before }),
    ...(after && { text_after: after }),
    ...(uniqueAttributes && { unique_attributes: uniqueAttributes }),
    ...(onlyKind && { only_kind: onlyKind }),
  };
}

const isAlike = ({ likeness = 1 }: Relative): boolean => likeness >= similarNames;

/** The element that a person would take for the recorded one; none where it has gone, or where nobody could tell. */
export function recognise(recorded: ElementSelector, root: Root): Element | undefined {
  const relatives = findRelatives(recorded, root);
  const namesakes = relatives.filter(isNamesake);
  const [place, count] = (recorded.namesakes ?? '').split(' of ').map(Number);
  const isNamed = relatives.some(({ likeness }) => likeness !== undefined);
  if (isNamed && count === 1 && namesakes.length === 1) return namesakes[0]!.element;

  const codes = new Map(relatives.map(({ element }) => [element, compareCodes(recorded, element)]));
  const told = relatives.filter(({ element }) => isTold(codes.get(element)!));
  if (told.length === 1) return told[0]!.element;
  const ofKind = recorded.only_kind ? findOnlyOne(recorded.only_kind, root) : undefined;
  const candidates = relatives
    .filter(relative => isAlike(relative) || (!namesakes.length && relative.element === ofKind))
    .map(relative => ({ ...relative, codes: codes.get(relative.element)! }));
  // Whoever was the only one of its name may have a similar one now; of several, one may be missing.
  const areComplete = count === undefined || count === 1 || namesakes.length === count;
  const inPlace = areComplete
    ? candidates.find(({ element }) => element === namesakes[place! - 1]?.element)
    : undefined;
  return tellByPlace(recorded, candidates, areComplete, inPlace)?.element;
}

const isTold = ({ kept, changed }: CodeComparison): boolean => kept > changed;

interface Candidate extends Relative {
  codes: CodeComparison;
}

/** By what is around them; and where that is the same, by their order, as long as none was added or taken away. */
function tellByPlace(
  recorded: ElementSelector,
  candidates: readonly Candidate[],
  areComplete: boolean,
  inPlace: Candidate | undefined,
): Candidate | undefined {
  const { text_before: before = '', text_after: after = '' } = recorded;
  const around = compareSurroundings(
    { before, after },
    candidates.map(({ element }) => element),
  );
  const told = inPlace && !inPlace.codes.changed ? inPlace : undefined;
  if (around.size === 0)
    return told ?? (!recorded.namesakes && candidates.length === 1 ? candidates[0] : undefined);

  const likeness = ({ element }: Candidate) => around.get(element) ?? 0;
  const rate = (candidate: Candidate) => likeness(candidate) + nameWeight * ((candidate.likeness ?? 1) - 1);
  const [best, next] = candidates.toSorted((a, b) => rate(b) - rate(a));
  if (!best || likeness(best) < (areComplete ? enoughAround : enoughAroundOfFewer)) return undefined;
  if (!areComplete && best.codes.changed) return undefined;
  if (best.likeness !== 1 && wasBeside(recorded, best.element)) return undefined;
  if (!next || rate(best) - rate(next) >= clearLead) return best;
  return told && rate(best) - rate(told) < clearLead ? told : undefined;
}

/** Somebody else who was there already, such as "Save as" beside "Save". */
function wasBeside({ text_before = '', text_after = '' }: ElementSelector, element: Element): boolean {
  const name = splitWords(element.textContent ?? '').join(' ');
  const texts = [text_before, text_after].map(text => ` ${splitWords(text).join(' ')} `);
  return name !== '' && texts.some(text => text.includes(` ${name} `));
}
