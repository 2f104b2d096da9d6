import { isLaidOut, parentElementOf } from '../../model/page/dom/index.ts';
import { toPlainLetters } from '../recognition/words/words.ts';

const lettersOf = (text: string): string => toPlainLetters(text).replace(/\s/g, '');

/** Whether the element says just that as soon as some of its hidden words are shown, as they are under the pointer. */
export function saysUnderPointer(element: Element, text: string): boolean {
  let left = lettersOf(text);
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const said = lettersOf((texts.currentNode as Text).data);
    if (left.startsWith(said)) left = left.slice(said.length);
    else if (isShown(parentElementOf(texts.currentNode)!)) return false;
  }
  return !left;
}

const isShown = (element: Element): boolean => isLaidOut(element, { visibilityProperty: true });
