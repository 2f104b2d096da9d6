import { isNumber } from './names.ts';
import { type Phrase, says } from './row-texts.ts';

/** In shorter words, one letter makes another name: "Ann" and "Anna", "Jan" and "Jon". */
const shortestWord = 5;

/** Whether the row says the name with one slip of the pen mended, and nothing else that was not known: "Pertersen", "Petersen". */
export function isMended(
  name: readonly Phrase[],
  said: readonly Phrase[],
  known: readonly string[],
): boolean {
  const words = said.flat();
  const missing = name.filter(phrase => !says(said, phrase));
  const [slip, another] = missing.flat().filter(word => !words.includes(word));
  if (!slip || another || missing.length !== 1) return false;
  const added = words.filter(word => !known.includes(word) && !isNumber(word));
  const [mended] = added;
  return (
    added.length === 1 &&
    isOneSlip(slip, mended!) &&
    says(
      said,
      missing[0]!.map(word => (word === slip ? mended! : word)),
    )
  );
}

/** One letter more, less or other, or two that changed places. */
export function isOneSlip(a: string, b: string): boolean {
  if (/\p{N}/u.test(a + b) || Math.min(a.length, b.length) < shortestWord) return false;
  let start = 0;
  while (start < a.length && a[start] === b[start]) start++;
  let end = 0;
  while (end < Math.min(a.length, b.length) - start && a.at(-1 - end) === b.at(-1 - end)) end++;
  const [then, now] = [a.slice(start, a.length - end), b.slice(start, b.length - end)];
  if (then.length === 2 && now.length === 2) return then[0] === now[1] && then[1] === now[0];
  return then.length < 2 && now.length < 2;
}

export const isMendedPhrase = (before: Phrase, now: Phrase): boolean => {
  const others = before.filter((word, at) => now[at] !== word);
  return (
    before.length === now.length &&
    others.length === 1 &&
    isOneSlip(others[0]!, now[before.indexOf(others[0]!)]!)
  );
};
