import { isNotDefaultNamespace } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { COMPARED_TEXT_LENGTH, normalizeTextForMatching } from '../match/matching.ts';

export interface TextSearchResult {
  /** Elements that hold the text, case and kind of white space aside; the outer ones first. */
  found: Element[];
  /** Those that hold it when no spaces count, as where a page puts words of several elements side by side. */
  foundWithoutSpaces: Element[];
}

/**
 * Finds elements by the text inside them. Of most it takes a look at the beginning of their first text; only those
 * that begin like the recorded text are read.
 */
export function searchText(
  elements: Iterable<Element>,
  recordedText: string,
  isContained: boolean,
): TextSearchResult {
  const expected = normalizeTextForMatching(withPlainQuotes(recordedText));
  const expectedLetters = withoutSpaces(expected);
  const holds = (shown: string, text: string) => (isContained ? shown.includes(text) : shown === text);
  const result: TextSearchResult = { found: [], foundWithoutSpaces: [] };
  const mayHoldIt = isContained ? () => true : createTestForBeginning(expectedLetters);
  for (const element of elements) {
    if (!mayHoldIt(element)) continue;
    const shown = readStart(element.textContent ?? '');
    if (holds(shown, expected)) result.found.push(element);
    if (holds(withoutSpaces(shown), expectedLetters)) result.foundWithoutSpaces.push(element);
  }
  return result;
}

/** The elements beneath the node that have the recorded tag, or all. */
export function getElementsToSearch(
  contextNode: Node,
  { tag_name, namespace_uri }: ElementSelector,
  limitByTag: boolean,
): Iterable<Element> {
  const beneath = contextNode as ParentNode;
  if (!limitByTag || !tag_name) return beneath.querySelectorAll('*');
  const isForeign = isNotDefaultNamespace(namespace_uri);
  return [...beneath.querySelectorAll(CSS.escape(tag_name))].filter(
    element => isNotDefaultNamespace(element.namespaceURI) === isForeign,
  );
}

/** Judges an element by its first text. Wrappers share it with what they hold, so one look serves them all. */
function createTestForBeginning(letters: string): (element: Element) => boolean {
  const texts = document.createTreeWalker(document, NodeFilter.SHOW_TEXT);
  let judged: Node | undefined;
  let verdict = false;
  return element => {
    texts.currentNode = element;
    let text = texts.nextNode() as Text | null;
    while (text && text !== judged && isBlank(text.data)) text = texts.nextNode() as Text | null;
    if (text && text !== judged) {
      judged = text;
      verdict = beginsWith(text.data, letters);
    }
    return text !== null && verdict;
  };
}

function isBlank(text: string): boolean {
  const first = text.trimStart().charAt(0);
  return first === '' || (first > '\u007f' && readStart(text) === '');
}

/** Most texts are ruled out by their first letter; only an ASCII letter can be judged by itself. */
function beginsWith(text: string, letters: string): boolean {
  const first = text.trimStart().charAt(0);
  if (first <= '\u007f' && first.toLowerCase() !== letters.charAt(0)) return false;
  return letters.startsWith(withoutSpaces(readStart(text)));
}

/** What is compared of a text, without going through all of a long one. */
function readStart(text: string): string {
  for (let length = 4 * COMPARED_TEXT_LENGTH; ; length *= 4) {
    const start = normalizeTextForMatching(text.slice(0, length));
    if (start.length === COMPARED_TEXT_LENGTH || length >= text.length) return start;
  }
}

/** Recorded texts carry a backslash before each double quote; the page's texts do not. */
function withPlainQuotes(text: string): string {
  return text.replaceAll('\\"', '"');
}

function withoutSpaces(text: string): string {
  return text.replaceAll(' ', '');
}
