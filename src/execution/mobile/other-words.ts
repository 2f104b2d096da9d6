import { isDay, isMeasure, isState } from './states.ts';

const amounts = /\p{Sc}\s?\d[\d.,]*|\d[\d.,]*\s?(?:\p{Sc}|%)/gu;
const fewestLetters = 3;

/** At the end of a sentence: "Ann liked your photo 2 h". */
const age = /(?<=(?:\S+\s){3})\d+\s?(?:s|sec|min|h|hrs?|d|w|(?:minute|hour|day|week|month)s?)(?: ago)?$/;

/** For six persons it takes more flour. */
const measuredOut = /^[\d.,/½⅓⅔¼¾]+\s?(?:k?g|[mcd]?l|oz|lbs?|cups?|tbsp|tsp|EL|TL)\s+(?=\p{L})/u;

/** "Inbox (3)" may be "Inbox (4)" next time. */
export const withoutCount = (text: string): string =>
  text
    .replace(/\(\d+\)/g, '')
    .replace(age, '')
    .replace(measuredOut, '')
    .trim();

/** "Delete 3 photos?" asks the same of 5. */
export const withoutCounts = (text: string): string => text.replace(/\d+(?=\s\p{Ll}{4})/gu, '');

/** "Photo taken on 3 May 2024" */
const endsWithDay = (text: string): boolean => {
  const day = /(?<=\s)\d.*$/.exec(text)?.[0];
  return day !== undefined && isDay(day);
};

/** "Check out · 3 items" and "Like, 120 likes" say how many, too, and "Seat 12, free" how it is; a photo is of its day and time. */
const withoutDetails = (text: string): string => {
  const parts = text.split(/\n|, | [·•|–-] /);
  const isTime = (part: string) => /^\d{1,2}[:.]\d\d/.test(part);
  if (parts.some(part => isMeasure(part) && isDay(part)) || (parts.some(isTime) && parts.some(endsWithDay)))
    return text;
  const words = parts.filter(part => !isMeasure(part) && (/\d/.test(part) || !isState(part)));
  return words.length ? words.join(' ') : text;
};

const wordsIn = (text: string): string[] =>
  withoutDetails(withoutCount(text))
    .replace(amounts, '')
    .toLowerCase()
    .match(/[\p{L}\p{N}]+/gu) ?? [];

/** "View cart (2) · € 17.00" is the same button with other sums. */
export const isSameButForCount = (before: string, now: string): boolean =>
  wordsIn(before).length > 0 && wordsIn(before).join(' ') === wordsIn(now).join(' ');

/** "1 note", "2 notes". */
const isSameWord = (a: string, b: string): boolean =>
  a === b ||
  (Math.min(a.length, b.length) > fewestLetters && [`${a}s`, `${b}s`].some(word => word === a || word === b));

/** "Keep 3 changes?" asks what "Keep your changes?" did; a blue mug is no green one. */
export function isSaidAlike(before: string, now: string): boolean {
  const [old, present] = [wordsIn(before), wordsIn(now)];
  const kept = old.filter(word => present.some(other => isSameWord(word, other)));
  const isOnlyIn = (word: string, others: readonly string[]) =>
    !isNumber(word) && !others.some(other => isSameWord(word, other));
  const isAboutOther = old.some(word => isOnlyIn(word, present)) && present.some(word => isOnlyIn(word, old));
  return kept.length * 2 >= old.length && !isAboutOther && !hasOtherNumber(old, present);
}

const isNumber = (word: string) => /^\d+$/.test(word);

/** "Table 7" is not "Table 4", nor "2024-05-05" "2024-05-06". */
function hasOtherNumber(old: readonly string[], present: readonly string[]): boolean {
  const [before, now] = [old, present].map(words => words.filter(isNumber));
  const without = (numbers: readonly string[], others: readonly string[]) =>
    others.reduce(
      (left, number) => (left.includes(number) ? left.toSpliced(left.indexOf(number), 1) : left),
      [...numbers],
    );
  return without(before!, now!).length > 0 && without(now!, before!).length > 0;
}

/**
 * A button says what it does: with other words it does something else, and the main button of each dialog may have the same
 * id. It was only renamed where it says more or less than before, or where its id says what it does: "btnSave".
 */
export function isRenamed(before: string, now: string, id: string): boolean {
  const [old, present] = [wordsIn(before), wordsIn(now)];
  const [gone, added] = [
    old.filter(word => !present.includes(word)),
    present.filter(word => !old.includes(word)),
  ];
  if (hasOtherNumber(old, present)) return false;
  if (old.length && present.length && !(gone.length && added.length)) return true;
  const code = id
    .slice(id.lastIndexOf('/') + 1)
    .toLowerCase()
    .replace(/[^\p{L}]/gu, '');
  return [...gone, ...added].some(word => word.length >= fewestLetters && code.includes(word));
}

/** "Order 1044" has become "Order 1045", "€ 4.00" "€ 5.00", and "Follow" "Following". */
export function isSaidOfSame(before: string, now: string): boolean {
  const [figure, other] = [before, now].map(text => text.replace(/\p{Nd}+/gu, '0'));
  const [old, present] = [before, now].map(text =>
    wordsIn(text).filter(word => word.length >= fewestLetters && !isNumber(word)),
  );
  const isSame = (word: string) => present!.some(each => word.startsWith(each) || each.startsWith(word));
  return figure === other || old!.some(isSame);
}
