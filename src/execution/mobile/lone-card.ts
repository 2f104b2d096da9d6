import { isMeasure } from '../../find/recognition/row-names.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../model/page/page-source.ts';
import { isPressed } from './element-selector.ts';
import { isSaidAlike } from './other-words.ts';
import { linesIn, toLines } from './row-texts.ts';
import { isState } from './states.ts';

export const isField = ({ type }: PageSourceElement): boolean =>
  /(EditText|TextField|CompleteTextView)$/.test(type);

const partsIn = (part: PageSourceElement, elements: PageSourceElementsMap): PageSourceElement[] => [
  part,
  ...part.vornMetadata.childrenIds.flatMap(id => partsIn(elements[id]!, elements)),
];

/**
 * Whether what is around an element that had no likes is still the same, though its name has gone. A page may greet somebody
 * else, and still has its titles and fields; a card that says something else is another one.
 */
export function isSamePage(
  { name, texts }: { name: readonly string[]; texts: readonly string[] },
  around: PageSourceElement,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
): boolean {
  const own = linesIn(element, elements);
  const now = linesIn(around, elements);
  if (now.some(text => !own.includes(text) && isSaidAlike(name.join(' '), text))) return true;
  const parts = partsIn(around, elements);
  const buttons = parts.filter(part => isPressed(part, elements)).flatMap(part => linesIn(part, elements));
  const titles = texts
    .flatMap(toLines)
    .filter(text => ![...own, ...buttons].includes(text) && !isMeasure(text) && !isState(text));
  const kept = titles.filter(text => now.includes(text)).length;
  return kept * 2 >= titles.length && kept > (parts.some(isField) ? 0 : 1);
}
