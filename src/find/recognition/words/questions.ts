import { isCondition } from './conditions.ts';
import { isDateInAny, languages } from './dates.ts';
import { saysDeed } from './deeds.ts';
import { isNumber, wordsOfName } from './words.ts';

/** Whether a button does what is asked above it, or takes back what is told beside it. `isOnly`: there is no other to press. */
export function isDoneBy(button: string, question: string, isOnly: boolean): boolean {
  const words = wordsOfName(button);
  const isAll = (deed: 'cancels' | 'closes') => words.length > 0 && words.every(word => saysDeed(deed, word));
  if (isAll('closes') || (isAll('cancels') && !isOnly)) return false;
  const isTold = (text: string) => saysDeed('takes away', text) || saysDeed('sends, pays or undoes', text);
  return isTold(button) || (saysDeed('agrees', button) && isTold(question));
}

/** What stands in quotes, and what is written like a name within a sentence. */
const names = /[“„«‹"「『]([^“”„«»‹›"「」『』]+)[”“»›"」』]|(?<=[\p{L}\p{N},] )(\p{Lu}[\p{L}\p{M}’'-]+)/gu;

const namesIn = (text: string): string[] =>
  Array.from(text.matchAll(names), ([, quoted, name]) => wordsOfName(quoted ?? name ?? '')).flat();

/** How many there are, when, and how something is says nothing of whom it is about. */
const lastingIn = (text: string): string[] =>
  wordsOfName(text).filter(word => !isNumber(word) && !isCondition(word) && !isDateInAny(word, languages));

/** "photo", "photos" */
const isSameWord = (a: string, b: string): boolean =>
  a === b ||
  (Math.min(a.length, b.length) > 2 &&
    Math.abs(a.length - b.length) < 3 &&
    (a.startsWith(b) || b.startsWith(a)));

/**
 * "Remove Lena Fischer?" and "Remove Omar Haddad?" are about two people. "Delete order 1204?" is about whatever a test has just
 * made, and who is still named is asked about in other words.
 */
export function isAboutOther(before: string, now: string): boolean {
  const [then, there] = [lastingIn(before), lastingIn(now)];
  const without = (words: readonly string[], others: readonly string[]) =>
    words.filter(word => !others.some(other => isSameWord(word, other)));
  const gone = without(then, there);
  if (!gone.length || !without(there, then).length) return false;
  const named = namesIn(before);
  if (named.length) return without(named, there).length > 0;
  return then[0] === there[0] || 2 * (then.length - gone.length) >= then.length;
}
