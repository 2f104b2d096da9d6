import { removeParentElements } from '../../model/page/dom/index.ts';
import { keepsNeighbours } from './kept-neighbours.ts';
import { type Namesakes, toElement } from './namesakes.ts';
import { partOf } from './parts.ts';
import { isNamesake } from './relatives.ts';
import { type Candidate, findOnlyOf, isNearlyNamesake, type Search } from './search.ts';
import { compareSurroundings, enoughAround } from './surroundings.ts';

/** Was nobody else called so, and is nobody else now, then it is the element, wherever it stands. */
export function findOnlyNamesake({ recorded, then, candidates, ofKind }: Search): Candidate | undefined {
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
