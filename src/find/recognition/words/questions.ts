import { isCondition } from './conditions.ts';
import { isDateInAny, isDayFromNow, languages } from './dates.ts';
import { getsNew, saysDeed } from './deeds.ts';
import { isNumber, wordsOfName } from './words.ts';

/** Whether a button does what is asked above it, or takes back what is told beside it. `isOnly`: there is no other to press. */
export function isDoneBy(button: string, question: string, isOnly: boolean): boolean {
  const words = wordsOfName(button);
  const isAll = (deed: 'cancels' | 'closes') => words.length > 0 && words.every(word => saysDeed(deed, word));
  if (isAll('closes') || (isAll('cancels') && !isOnly)) return false;
  const isTold = (text: string) => saysDeed('takes away', text) || saysDeed('sends, pays or undoes', text);
  const isAsked = isTold(question) || mark.test(question);
  return isTold(button) || (saysDeed('agrees', button) && isAsked) || isAskedFor(button, question);
}

/** In words. */
const longestTitle = 4;
const mark = /[?？]/;
/** Each text of a box is told from the next one so. */
const between = ' | ';

/** "Forget" below "Forget Omar's watch?", in any language, "Void" below "Void invoice", or "Pair" below "“Lamp” would like to pair". */
function isAskedFor(button: string, question: string): boolean {
  const words = wordsOfName(button);
  // What the button itself says is no title.
  const isTitle = (text: string) =>
    wordsOfName(text).length > words.length && words.every((word, at) => wordsOfName(text)[at] === word);
  const asked = question
    .split(between)
    .filter(text => mark.test(text) || /[“„«‹"「『]/.test(text) || isTitle(text));
  const isIn = (text: string) => words.every(word => wordsOfName(text).includes(word));
  return words.length > 0 && !saysDeed('looks at', button) && !getsNew(button) && asked.some(isIn);
}

/** What stands in quotes, and what is written like a name within a sentence, unlike "12 MB". */
const names =
  /[“„«‹"「『]([^“”„«»‹›"「」『』]+)[”“»›"」』]|(?<=[\p{L}\p{N},] )(\p{Lu}(?=\S*\p{Ll})[\p{L}\p{M}’'-]+)/gu;

const namesIn = (text: string): string[] =>
  Array.from(text.matchAll(names), ([, quoted, name]) => wordsOfName(quoted ?? name ?? '')).flat();

/** "Actions for Kay Garland" */
export const namesSomebody = (text: string): boolean => namesIn(text).length > 0;

const quotedIn = (text: string): string[] =>
  Array.from(text.matchAll(names), ([, quoted = '']) => wordsOfName(quoted)).flat();

/** How many there are, when, and how something is says nothing of whom it is about, unless that is called so: “Running 2025”. */
function lastingIn(text: string): string[] {
  const quoted = quotedIn(text);
  const isPassing = (word: string) => isCondition(word) || isDateInAny(word, languages);
  return wordsOfName(text).filter(word => !isNumber(word) && (quoted.includes(word) || !isPassing(word)));
}

/** "photo", "photos" */
const isSameWord = (a: string, b: string): boolean =>
  a === b ||
  (Math.min(a.length, b.length) > 2 &&
    Math.abs(a.length - b.length) < 3 &&
    (a.startsWith(b) || b.startsWith(a)));

/** "Last used today in Leeds" says of whatever is asked about when it was there. */
function isCircumstance(text: string): boolean {
  const words = wordsOfName(text);
  const isDate = (word = '') => isDateInAny(word, languages);
  return words.some(
    (word, at) => isDayFromNow(word) || (isNumber(word) && (isDate(words[at - 1]) || isDate(words[at + 1]))),
  );
}

const wordsAsWritten = (text: string): string[] => text.match(/[\p{L}\p{N}\p{M}’'-]+/gu) ?? [];

/** "Omars Uhr vergessen?", "Nilas Uhr vergessen?": some languages write all things like names. */
function hasOtherName(before: string, now: string): boolean {
  const [old, present] = [wordsAsWritten(before), wordsAsWritten(now)];
  const at = old.findIndex((word, index) => word !== present[index]);
  const isOnlyOne = old.length > 1 && old.toSpliced(at, 1).join() === present.toSpliced(at, 1).join();
  const isName = (word = '') => /^\p{Lu}\p{L}{2}/u.test(word) && !saysDeed('takes away', word);
  return at >= 0 && isOnlyOne && isName(old[at]) && isName(present[at]);
}

/** Where nothing is asked, a box is about what stands above its buttons: "Garden talk". */
function isOtherTitle(before: string, now: string): boolean {
  const [then, there] = [lastingIn(before), lastingIn(now)];
  const isShort = [then, there].every(({ length }) => length > 0 && length <= longestTitle);
  return isShort && !then.some(word => there.includes(word)) && !/[.!…。！]$/u.test(now);
}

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
  const [parts, others] = [before, now].map(text => text.split(between));
  const lasting = parts!.filter(text => !isCircumstance(text));
  const named = lasting.flatMap(namesIn);
  const all = named.length ? named : namesIn(before);
  if (without(all, there).length) return true;
  if (lasting.some(text => others!.some(other => hasOtherName(text, other)))) return true;
  const isSameRecord = parts!.some(text => /\d{3}/.test(text) && others!.includes(text));
  if (all.length || isSameRecord) return false;
  if (![before, now].some(text => mark.test(text)) && isOtherTitle(parts![0]!, others![0]!)) return true;
  return then[0] === there[0] || 2 * (then.length - gone.length) >= then.length;
}
