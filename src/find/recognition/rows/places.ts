import { isSeat } from '../words/kinds-of-text.ts';
import { splitWords } from '../words/words.ts';

/** "Kay Garland", "Mrs P. Adler", "Mimi" */
const properName = /^\p{Lu}[\p{L}'’-]*\.?(?:\s\p{Lu}[\p{L}'’-]*\.?){0,3}$/u;
const enoughToTell = 3;

/**
 * A place may be written like a name, and so is who has it just now: "Cedar, Kay Garland". Nobody can tell then which of the
 * two a row is called by. What takes more words than a name is no place. Both: what each row says there.
 */
export function mayBePlaces(places: readonly string[], people: readonly string[]): boolean {
  const mostWords = (texts: readonly string[]) => Math.max(...texts.map(text => splitWords(text).length));
  return (
    places.length >= enoughToTell &&
    !places.some(text => /^\p{Ll}/u.test(text)) &&
    people.every(text => properName.test(text)) &&
    !people.some(isCounted) &&
    (mostWords(places) <= mostWords(people) || areCounted(places))
  );
}

/** "A 4", "102", "12B", and with what they are called "Bed 2". "3b" may be a class with its teacher. */
const spot = /^(?:(\p{L}{3,}) |\p{L}{1,2} ?)?\p{N}{1,3}$/u;
export const isNumberedSpot = (text: string): boolean => spot.test(text) || isSeat(text);
const spotOrSeat = /^(?:(\p{L}{3,}) |\p{L}{1,2} ?)?\p{N}{1,3}\p{L}?$/u;
export const mayBeSpot = (text: string): boolean => spotOrSeat.test(text);

/**
 * Whether who had one spot has another one now. "Group 3" may itself be what is meant, and who leads it a detail: it takes a
 * whole name there, and nothing that speaks for the group.
 */
export function hasOtherSpot(who: string, before: string, now: string, mayBeMeant: boolean): boolean {
  const [then, later] = [before, now].map(text => spotOrSeat.exec(text.toLowerCase()));
  const isAlike = then && later && then[0] !== later[0] && then[1] === later[1];
  return Boolean(isAlike && properName.test(who) && (!then[1] || (who.includes(' ') && !mayBeMeant)));
}

/** "Room 101", "North 2", "T1", "A" */
const isCounted = (text: string): boolean => /^(?:\p{L}+ )?(?:\p{L}|\p{L}{0,2}\p{N}{1,3}\p{L}?)$/u.test(text);
export const areCounted = (texts: readonly string[]): boolean => texts.every(isCounted);

/** A guest may have two rooms. */
export const mayHaveSeveral = (people: readonly string[]): boolean =>
  new Set(people).size > people.length / 2 && people.every(text => text.includes(' '));
