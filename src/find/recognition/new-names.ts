import { getTextAround } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import type { Relative } from './relatives.ts';
import { splitWords } from './words.ts';

/** So near stand neighbours, in words. */
const near = 3;

/** An icon that says "Next page" now is the arrow of a calendar only where that stood. */
export function isOtherByNewName(recorded: ElementSelector, { element, newWords }: Relative): boolean {
  if (!newWords.length) return false;
  const [last] = splitWords(recorded.text_before ?? '').slice(-1);
  const [first] = splitWords(recorded.text_after ?? '');
  const now = getTextAround(element);
  const isBetween =
    splitWords(now.before).slice(-near).includes(last!) ||
    splitWords(now.after).slice(0, near).includes(first!);
  return Boolean(last || first) && !isBetween;
}
