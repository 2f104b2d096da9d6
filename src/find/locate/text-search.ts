import { getTagNameFromElement, isNotDefaultNamespace } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { COMPARED_TEXT_LENGTH, normalizeTextForMatching } from '../match/matching.ts';

type ElementTest = (element: Element) => boolean;

export interface TextSearchResult {
  /** Elements that hold the text, case and kind of white space aside; the outer ones first. */
  found: Element[];
  /** Those that hold it when no spaces count, as where a page puts words of several elements side by side. */
  foundWithoutSpaces: Element[];
}

/**
 * Finds elements beneath a node by the text inside them, in one walk through the page's texts. Each element is met
 * once, at its first text; where that does not begin like the recorded text, nothing around it needs a look.
 */
export function searchText(
  contextNode: Node,
  recordedText: string,
  isContained: boolean,
  accepts: ElementTest,
): TextSearchResult {
  const expected = normalizeTextForMatching(withPlainQuotes(recordedText));
  const expectedLetters = withoutSpaces(expected);
  const result: TextSearchResult = { found: [], foundWithoutSpaces: [] };
  const texts = document.createTreeWalker(contextNode, NodeFilter.SHOW_TEXT);
  for (let text = texts.nextNode() as Text | null; text; text = texts.nextNode() as Text | null) {
    if (!isContained && !mayBeginWith(text.data, expectedLetters.charAt(0))) continue;
    const start = withoutSpaces(readStart(text.data));
    if (start && (isContained || expectedLetters.startsWith(start))) {
      addElementsFrom(text, findTextBefore(texts));
    }
  }
  return result;

  function addElementsFrom(firstText: Text, before: Node | null): void {
    const found: Element[] = [];
    const foundWithoutSpaces: Element[] = [];
    let element = firstText.parentElement;
    while (element && element !== contextNode && !element.contains(before)) {
      const shown = readStart(element.textContent ?? '');
      const letters = withoutSpaces(shown);
      if (!isContained && !expectedLetters.startsWith(letters)) break;
      if (accepts(element)) {
        if (isContained ? shown.includes(expected) : shown === expected) found.unshift(element);
        if (isContained ? letters.includes(expectedLetters) : letters === expectedLetters) {
          foundWithoutSpaces.unshift(element);
        }
      }
      element = element.parentElement;
    }
    result.found.push(...found);
    result.foundWithoutSpaces.push(...foundWithoutSpaces);
  }
}

/** Accepts the elements of the recorded tag, or all. */
export function createTagTest(selector: ElementSelector, limitByTag: boolean): ElementTest {
  const tag = limitByTag && selector.tag_name?.toLowerCase();
  if (!tag) return () => true;
  const isForeign = isNotDefaultNamespace(selector.namespace_uri);
  return element =>
    getTagNameFromElement(element) === tag && isNotDefaultNamespace(element.namespaceURI) === isForeign;
}

/** A quick look that rules out most texts of a page. Only ASCII letters can be judged by it. */
function mayBeginWith(text: string, letter: string): boolean {
  const first = text.trimStart().charAt(0);
  return first > '\u007f' || first.toLowerCase() === letter;
}

/** The nearest text that is not blank; the walk goes on from where it was. */
function findTextBefore(texts: TreeWalker): Node | null {
  const { currentNode } = texts;
  let before = texts.previousNode() as Text | null;
  while (before && !readStart(before.data)) before = texts.previousNode() as Text | null;
  texts.currentNode = currentNode;
  return before;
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
