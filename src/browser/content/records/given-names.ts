import { headRowOver, isHelp } from '../../../find/index.ts';
import {
  cells,
  getSlotTextFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  renderedText,
} from '../../../model/page/dom/index.ts';
import { compactWhitespace, type ElementSelector, truncateText } from '../../../model/page/index.ts';
import { isOutsidePage } from '../key-reader.ts';

export type SpokenNames = Pick<
  ElementSelector,
  'spoken_kind' | 'spoken_name' | 'spoken_owner' | 'spoken_place' | 'spoken_row' | 'spoken_value'
>;

export const called = (name: string | undefined): SpokenNames => (name ? { spoken_name: name } : {});

/** Nobody reads a longer one. */
const longestName = 60;

export const hasWords = (text: string | null | undefined): boolean => /[\p{L}\p{N}]/u.test(text ?? '');

export const shortName = (text: string | null | undefined): string | undefined => {
  const name = compactWhitespace(text ?? '').replace(/\s*:$/, '');
  return hasWords(name) && name.length <= longestName ? name : undefined;
};

/** So much is no name, whatever of it can be seen: nothing is laid out to find out. */
const longestRead = 500;
/** A list shows one of its options, and none of them is a name for what is around it. */
const unread = 'script, style, noscript, template, select';

export const holdsList = (element: Element): boolean => membersOf(element).querySelector('select') !== null;

/** What people read in it; of a drawing, all that is written there; of a large part of the page, how it begins. */
export const wordsIn = (element: Element): string => {
  const { textContent } = membersOf(element);
  if ((textContent?.length ?? 0) <= longestRead && !holdsList(element))
    return renderedText(element) ?? textContent ?? '';
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  let read = '';
  while (read.length <= longestRead && texts.nextNode()) {
    const { data, parentElement } = texts.currentNode as Text;
    if (data.trim() && !parentElement?.closest(unread)) read += `${data}\n`;
  }
  return read;
};

/** What is a pixel large, or beside the page, is there for those who cannot see it. */
export function isForListeners(text: Node, element: Element): boolean {
  for (let at = parentElementOf(text); at && at !== element; at = parentElementOf(at)) {
    const { width, height } = membersOf(at).getBoundingClientRect();
    if (Math.max(width, height) <= 1 || isOutsidePage(at)) return true;
  }
  return false;
}

/** Some components say everything twice: to be seen, and to be read out. A number alone says less than what is read out. */
function wordsSaidTwice(element: Element, text: string): string | undefined {
  const words = text.match(/[\p{L}\p{N}]+/gu) ?? [];
  const hasParts = membersOf(element).childElementCount > 0 && element.localName !== 'select';
  const mayRepeat = hasParts || new Set(words).size < words.length || isHelp(text);
  if (!mayRepeat || text.length > longestRead) return undefined;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  // What the page itself writes into a component.
  const [seen, heard]: [string[], string[]] = [[getSlotTextFromElement(element) ?? ''].filter(hasWords), []];
  while (texts.nextNode()) {
    const data = compactWhitespace((texts.currentNode as Text).data);
    if (data) (isForListeners(texts.currentNode, element) ? heard : seen).push(data);
  }
  const said = [seen, heard].map(each => [...new Set(each)].join(' '));
  const isRepeated = heard.length > 0 || new Set(seen).size < seen.length || isHelp(text);
  return isRepeated ? said.find(each => /\p{L}/u.test(each)) : undefined;
}

/** Nobody reads on. */
const longestShown = 40;

/** As much of it as fits, up to the end of a part or else of a word. */
function cutAt(breaks: RegExp, text: string): string {
  const [first = '', ...others] = text.trim().split(breaks).map(compactWhitespace);
  let shown = first;
  for (const part of others) {
    if (`${shown} ${part}`.length > longestShown) break;
    shown = `${shown} ${part}`;
  }
  return truncateText(shown, longestShown);
}

/** The least between two words. */
const gapPixels = 2;

const written: Record<string, (text: string) => string> = {
  uppercase: text => text.toUpperCase(),
  lowercase: text => text.toLowerCase(),
  capitalize: text => text.replace(/(?<!\S)\p{L}/gu, letter => letter.toUpperCase()),
};

/**
 * Of several texts: the browser gives those of boxes beside each other without a gap, and of a drawing all in one, but a word
 * of which the first letters are marked in two.
 */
export function wordsAsDrawn(element: Element): string | undefined {
  if ((membersOf(element).textContent?.length ?? 0) > longestRead) return undefined;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  const parts: string[] = [];
  let before: DOMRect | undefined;
  while (texts.nextNode()) {
    const { data, parentElement: parent } = texts.currentNode as Text;
    if (!data.trim() || !parent?.checkVisibility({ visibilityProperty: true }) || parent.closest(unread))
      continue;
    range.selectNodeContents(texts.currentNode);
    const boxes = [...range.getClientRects()];
    const [box] = boxes;
    if (!box) continue;
    const isInLine = before && box.top < before.bottom && before.top < box.bottom;
    const isBeside = isInLine && Math.abs(box.left - before!.right) < gapPixels;
    const isOneWord = isBeside && !isForListeners(texts.currentNode, element);
    const text = written[getComputedStyle(parent).textTransform]?.(data) ?? data;
    if (isOneWord) parts.push(parts.pop() + text);
    else parts.push(text);
    before = boxes.at(-1);
  }
  return parts.length ? parts.join('\n') : undefined;
}

/** By what an element shows, or the text in which only that is: its first words, if there are many. */
export function shownName(element: Element, said = wordsIn(element)): string | undefined {
  const text = (membersOf(element).childElementCount ? wordsAsDrawn(element) : undefined) ?? said;
  const name = compactWhitespace(wordsSaidTwice(element, text) ?? text).replace(/\s*:$/, '');
  if (!hasWords(name) || name.length <= longestShown) return hasWords(name) ? name : undefined;
  const atPart = cutAt(/[\n\t]+/, text);
  const isTelling = atPart.length > longestShown / 3 && atPart.length < longestShown;
  return `${isTelling ? atPart : cutAt(/\s+/, name)}…`;
}

const firstOf = (texts: readonly (string | null | undefined)[]) =>
  texts.map(shortName).find(name => name && !isHelp(name));

/** Pages that draw their tips themselves keep the words there: "data-tooltip", "data-bs-original-title". */
const tips = /^data-(?:[a-z]+-)?(?:original-)?(?:tip|tippy|title|tooltip)(?:-content|-text)?$/;

/** What the page calls it, for those who cannot see it or rest the pointer there. */
export function toldName(element: Element): string | undefined {
  const own = membersOf(element);
  const label = own.getAttribute('aria-label');
  // Editors also tell there how to get help.
  const tip = own.getAttributeNames().find(name => tips.test(name));
  const told = [
    label,
    label?.split('. ')[0],
    ...['title', 'label', tip ?? ''].map(name => own.getAttribute(name)),
  ];
  return firstOf([[...new Set(labelsOf(element).map(compactWhitespace))].join(' '), ...told]);
}

/** What the page calls it, or what only its drawing or a wider window says. */
export const givenName = (element: Element): string | undefined =>
  toldName(element) ??
  firstOf([membersOf(element).querySelector('title')?.textContent, membersOf(element).textContent]);

/** What the picture in it is called. */
export function pictureName(element: Element): string | undefined {
  const picture = membersOf(element).querySelector('[role=img][aria-label], img[alt]');
  return shortName(picture?.getAttribute('aria-label') ?? picture?.getAttribute('alt'));
}

export function labelsOf(element: Element): string[] {
  const own = membersOf(element);
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const ids = own.getAttribute('aria-labelledby')?.trim().split(/\s+/) ?? [];
  const labels = ids.map(id => root.querySelector(`[id="${CSS.escape(id)}"]`));
  if (own.id) labels.push(root.querySelector(`label[for="${CSS.escape(own.id)}"]`));
  return labels.map(label => (label && membersOf(label).textContent) ?? '');
}

/** By its number, or else by what it stands over. */
function headInGrid(cell: Element, grid: Element | null): Element | undefined {
  const heads = [...(grid?.querySelectorAll('[role=columnheader]') ?? [])];
  const at = cell.getAttribute('aria-colindex');
  if (at) return heads.find(head => head.getAttribute('aria-colindex') === at);
  const { left, right } = membersOf(cell).getBoundingClientRect();
  return heads.find(head => {
    const box = membersOf(head).getBoundingClientRect();
    return box.left <= (left + right) / 2 && (left + right) / 2 < box.right;
  });
}

/** What the head of the table says above the element. */
export function columnOf(element: Element): string | undefined {
  const cell = membersOf(element).closest<HTMLElement>(cells);
  if (!cell) return undefined;
  const table = membersOf(cell).closest('table, [role=grid], [role=treegrid], [role=table]');
  const head =
    cell instanceof HTMLTableCellElement ? headRowOver(cell)?.cells[cell.cellIndex] : headInGrid(cell, table);
  // The tick that chooses all rows names none of them.
  if (!head || head === cell || head.querySelector('[type=checkbox], [role=checkbox]')) return undefined;
  // Tables whose head stays in view show a copy of it, and hide their own.
  return shortName(wordsIn(head) || head.textContent);
}
