import { membersOf, removeParentElements } from '../../model/page/dom/index.ts';
import { keepsNeighbours } from './element/kept-neighbours.ts';
import { type Namesakes, toElement } from './element/namesakes.ts';
import { partOf } from './element/parts.ts';
import { isNamesake } from './element/relatives.ts';
import { compareSurroundings, enoughAround } from './element/surroundings.ts';
import { type Candidate, findOnlyOf, isNearlyNamesake, type Search } from './search.ts';

/** Was nobody else called so, and is nobody else now, then it is the element, wherever it stands. */
export function findOnlyNamesake({ recorded, then, candidates, ofKind }: Search): Candidate | undefined {
  const { count, sameWords } = then;
  // What stood beside a field tells it from others that had no name either.
  if (count !== 1 && (!count || sameWords !== 1) && !recorded.caption) return undefined;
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
  const [innermost, ...others] = removeParentElements(namesakes.map(toElement));
  if (!others.every(other => opensListOf(innermost!, other))) return undefined;
  return namesakes.length === count
    ? namesakes[place - 1]
    : namesakes.find(({ element }) => element === innermost);
}

/** A button that has a list may be two by now, with one name: the other half only opens the list. */
const opensListOf = (button: Element, other: Element): boolean =>
  membersOf(button).nextElementSibling === other &&
  membersOf(other).nextElementSibling === null &&
  membersOf(other).matches('[aria-haspopup]') &&
  !membersOf(button).matches('[aria-haspopup]');
