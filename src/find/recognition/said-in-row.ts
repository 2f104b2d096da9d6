import type { Root } from './relatives.ts';
import { mentions, type Phrase, phrasesOf, says } from './row-texts.ts';
import { toPlainLetters } from './words.ts';

/** Whether any row of the page is called so, whatever can be done in it. */
export function isSaidInRow(
  name: readonly Phrase[],
  page: Root,
  findRow: (start: Element | null) => Element | undefined,
): boolean {
  // The longest word is the rarest.
  const [rarest = ''] = name.flat().toSorted((a, b) => b.length - a.length);
  const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    if (!toPlainLetters(data).includes(rarest)) continue;
    const row = findRow(parentElement);
    if (row && mentions(row, name) && name.every(phrase => says(phrasesOf(row), phrase))) return true;
  }
  return false;
}
