import type { Phrase } from './texts.ts';

/** In shorter words, one letter makes another name: "Ann" and "Anna", "Jan" and "Jon". */
const shortestWord = 5;

/** One letter more, less or other, or two that changed places. */
function isOneSlip(a: string, b: string): boolean {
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
