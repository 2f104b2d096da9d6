import {
  getTextFromElement,
  isNotDefaultNamespace,
  isUnsaid,
  membersOf,
  parentElementOf,
  textIn,
  xhtmlNamespace,
} from '../../model/page/dom/index.ts';
import { compareStrings, type ElementSelector, PropertyComparator } from '../../model/page/index.ts';
import {
  COMPARED_TEXT_LENGTH,
  normalizeTextFor,
  normalizeTextForMatching,
  normalizeWholeText,
} from '../match/matching.ts';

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
  const expected = toComparedText(recordedText);
  const expectedLetters = withoutSpaces(expected);
  const holds = (shown: string, text: string) => (isContained ? shown.includes(text) : shown === text);
  const result: TextSearchResult = { found: [], foundWithoutSpaces: [] };
  const mayHoldIt = isContained ? () => true : createTestForBeginning(expectedLetters);
  for (const element of elements) {
    if (!mayHoldIt(element)) continue;
    const text = textIn(element);
    const shown = isContained ? normalizeWholeText(text) : readStart(text);
    if (holds(shown, expected)) result.found.push(element);
    if (holds(withoutSpaces(shown), expectedLetters)) result.foundWithoutSpaces.push(element);
  }
  return result;
}

/** Reading what is shown takes long. Nobody asks for a text of more letters, and words that so many hold tell nothing. */
const mostToHold = 1000;
const mostToRead = 500;

/**
 * Finds elements by what people see of them. Some of the text inside them may be hidden. While somebody waits for a text,
 * it is mostly nowhere in the page, and what is not around its words need not be read.
 */
export function searchShownText(elements: Iterable<Element>, wanted: string): Element[] {
  const words = toComparedText(wanted).split(' ');
  const holdsWords = (node: Element) => {
    const text = textIn(node).toLowerCase();
    return words.every(word => text.includes(word));
  };
  if (!holdsWords(membersOf(document).documentElement)) return [];
  const [longest = ''] = words.toSorted((a, b) => b.length - a.length);
  /** Whether what is around the word holds little enough to be read. */
  const around = new Map<Element, boolean>();
  const texts = document.createTreeWalker(document, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    let holder = data.toLowerCase().includes(longest) ? parentElement : null;
    while (holder && !around.has(holder)) {
      const isShort = textIn(holder).length <= mostToHold;
      around.set(holder, isShort);
      holder = isShort ? parentElementOf(holder) : null;
    }
  }
  const holding = [...elements].filter(element => around.get(element) && holdsWords(element));
  const isWanted = createTextTest(wanted);
  return holding.length > mostToRead ? [] : holding.filter(each => isWanted(getTextFromElement(each)));
}

/** The elements beneath the node that have the recorded tag, or all. */
export function getElementsToSearch(
  contextNode: Document | Element,
  { tag_name, namespace_uri }: ElementSelector,
  limitByTag: boolean,
): Iterable<Element> {
  const root = membersOf(contextNode);
  if (!limitByTag || !tag_name) return root.getElementsByTagName('*');
  const isForeign = tag_name.includes(':') || isNotDefaultNamespace(namespace_uri);
  if (isForeign) return root.getElementsByTagNameNS('*', tag_name);
  return root.getElementsByTagNameNS(xhtmlNamespace, tag_name.toLowerCase());
}

/** So many letters at the beginning of a text are as good as all of them to tell where it may stand. */
const tellingLength = 30;

/** How often the page holds the text outside of its scripts. No more elements can show it side by side. */
export function countOccurrences(recordedText: string): number {
  const letters = [...withoutSpaces(toComparedText(recordedText))].slice(0, tellingLength);
  const codePoints = letters.map(letter => `\\u{${letter.codePointAt(0)!.toString(16)}}`);
  const beginning = new RegExp(codePoints.join('[\\s\\u0085\\u180e\\u200b-\\u200d\\u2060]*'), 'giu');
  return textIn(membersOf(document).documentElement).match(beginning)?.length ?? 0;
}

/** Judges an element by its first text. Wrappers share it with what they hold, so one look serves them all. */
function createTestForBeginning(letters: string): (element: Element) => boolean {
  const texts = document.createTreeWalker(document, NodeFilter.SHOW_TEXT);
  let judged: Node | undefined;
  let verdict = false;
  return element => {
    // Most elements hold nothing but a text; there is nothing to walk through.
    const read = membersOf(element);
    if (!read.firstElementChild) return mayBegin(read.textContent ?? '', letters);
    texts.currentNode = element;
    let text = texts.nextNode() as Text | null;
    while (text && text !== judged && (isBlank(text.data) || isUnsaid(text)))
      text = texts.nextNode() as Text | null;
    if (text && text !== judged) {
      judged = text;
      verdict = mayBegin(text.data, letters);
    }
    return text !== null && verdict;
  };
}

function isBlank(text: string): boolean {
  const first = text.trimStart().charAt(0);
  return first === '' || (first > '\u007f' && readStart(text) === '');
}

/** Whether an element that begins with the text may show the letters. Most texts are ruled out by their first ones. */
function mayBegin(text: string, letters: string): boolean {
  let compared = 0;
  for (let at = 0; at < text.length && compared < letters.length; at++) {
    const unit = text.charCodeAt(at);
    if (unit > 127) return letters.startsWith(withoutSpaces(readStart(text)));
    if (unit === 32 || (unit >= 9 && unit <= 13)) continue;
    const isCapital = unit >= 65 && unit <= 90;
    if (letters.charCodeAt(compared++) !== (isCapital ? unit + 32 : unit)) return false;
  }
  return compared > 0;
}

/** What is compared of a text, without going through all of a long one. */
function readStart(text: string): string {
  for (let length = 4 * COMPARED_TEXT_LENGTH; ; length *= 4) {
    const start = normalizeTextForMatching(text.slice(0, length));
    if (start.length === COMPARED_TEXT_LENGTH || length >= text.length) return start;
  }
}

/** Recorded texts carry a backslash before each double quote; the page's texts do not. */
const withoutEscapes = (recordedText: string): string => recordedText.replaceAll('\\"', '"');

const toComparedText = (recordedText: string): string =>
  normalizeTextForMatching(withoutEscapes(recordedText));

/** For texts that are read as they are recorded. */
export function createTextTest(
  wanted: string,
  comparator: PropertyComparator = PropertyComparator.EQUALS,
): (shown: string | undefined) => boolean {
  const toCompared = (text: string) => normalizeTextFor(comparator, withoutEscapes(text));
  const expected = toCompared(wanted);
  return shown => shown !== undefined && compareStrings(expected, toCompared(shown), comparator);
}

function withoutSpaces(text: string): string {
  return text.replaceAll(' ', '');
}
