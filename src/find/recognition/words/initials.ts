/**
 * "KG" in the place of a picture of Kay Garland, or of Garland, Kay. One letter is that only just before the name: the block
 * "B" is not called after Ben. `all`: what is said beside it, in small letters.
 */
export function isInitials(words: string, all: readonly string[]): boolean {
  if (!/^\p{L}{1,3}$/u.test(words)) return false;
  const others = words.length > 1 ? all : all.slice(all.indexOf(words) + 1).slice(0, 1);
  return others.some(other => other !== words && sorted(startsOf(other)) === sorted([...words]));
}

const startsOf = (words: string): string[] => words.split(' ').map(([first = '']) => first);
const sorted = (letters: readonly string[]): string => letters.toSorted().join('');
