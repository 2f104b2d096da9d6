import { getTextAround, membersOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { hasName } from './names.ts';
import type { Relative } from './relatives.ts';
import { textsIn } from './row-texts.ts';
import { splitWords } from './words.ts';

/** So near stand neighbours, in words. */
const near = 3;

const onlyWords = /^[\p{L}\p{N}\s]+$/u;

/** What is only read out has no size. */
const isSeen = ({ parentElement }: Text): boolean => (parentElement?.getBoundingClientRect().width ?? 0) > 1;

/**
 * An icon that says "Next page" now is the arrow of a calendar only where that stood. One that is written out by now says no
 * more than it was drawn with: a bin is no "Delete account".
 */
export function isOtherByNewName(recorded: ElementSelector, { element, newWords }: Relative): boolean {
  if (!newWords.length) return false;
  if (!membersOf(element).querySelector('svg, img, i')) {
    const shown = Array.from(textsIn(element)).filter(isSeen);
    const said = shown.map(({ data }) => data).join(' ');
    if (onlyWords.test(said) && newWords.some(word => splitWords(said).includes(word))) return true;
  }
  if (hasName(recorded)) return false;
  const [last] = splitWords(recorded.text_before ?? '').slice(-1);
  const [first] = splitWords(recorded.text_after ?? '');
  const now = getTextAround(element);
  const isBetween =
    splitWords(now.before).slice(-near).includes(last!) ||
    splitWords(now.after).slice(0, near).includes(first!);
  return Boolean(last || first) && !isBetween;
}
