import { headRowOver } from '../../../find/index.ts';
import {
  cells,
  getTextFromElement,
  maybeGetRootNode,
  membersOf,
  parentElementOf,
  renderedText,
} from '../../../model/page/dom/index.ts';
import { compactWhitespace } from '../../../model/page/index.ts';
import { isOutsidePage } from '../key-reader.ts';

/** Nobody reads a longer one. */
const longestName = 60;

export const hasWords = (text: string | null | undefined): boolean => /[\p{L}\p{N}]/u.test(text ?? '');

export const shortName = (text: string | null | undefined): string | undefined => {
  const name = compactWhitespace(text ?? '').replace(/\s*:$/, '');
  return hasWords(name) && name.length <= longestName ? name : undefined;
};

/** So much is no name, whatever of it can be seen: nothing is laid out to find out. */
const longestRead = 500;

/** What people read in it; of a drawing, all that is written there. */
export const wordsIn = (element: Element): string => {
  const { textContent } = membersOf(element);
  const isLong = (textContent?.length ?? 0) > longestRead;
  return (isLong ? undefined : renderedText(element)) ?? textContent ?? '';
};

/** What is a pixel large, or beside the page, is there for those who cannot see it. */
function isForListeners(text: Node, element: Element): boolean {
  for (let at = parentElementOf(text); at && at !== element; at = parentElementOf(at)) {
    const { width, height } = membersOf(at).getBoundingClientRect();
    if (Math.max(width, height) <= 1 || isOutsidePage(at)) return true;
  }
  return false;
}

/** Some components say everything twice: to be seen, and to be read out. A number alone says less than what is read out. */
export function wordsSaidTwice(element: Element, text: string): string | undefined {
  const words = text.match(/[\p{L}\p{N}]+/gu) ?? [];
  if (new Set(words).size === words.length || text.length > longestRead) return undefined;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const [seen, heard]: [string[], string[]] = [[], []];
  while (texts.nextNode()) {
    const { data } = texts.currentNode as Text;
    (isForListeners(texts.currentNode, element) ? heard : seen).push(data);
  }
  if (!heard.length) return undefined;
  return firstOf([seen, heard].map(each => each.join(' ')).filter(each => /\p{L}/u.test(each)));
}

/** How to use something is no name for it. */
export const isHelp = (text: string | undefined): boolean => /\bpress\b.*\bto\b/i.test(text ?? '');

const firstOf = (texts: readonly (string | null | undefined)[]) => texts.map(shortName).find(Boolean);

/** What the page calls it, for those who cannot see it or rest the pointer there. */
export function toldName(element: Element): string | undefined {
  const own = membersOf(element);
  const label = own.getAttribute('aria-label');
  // Editors also tell there how to get help.
  const told = [label, label?.split('. ')[0], own.getAttribute('title')];
  return firstOf([labelsOf(element).join(' '), ...told]);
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
  return labels.map(label => label?.textContent ?? '');
}

/** What the head of the table says above the element. */
export function columnOf(element: Element): string | undefined {
  const cell = membersOf(element).closest<HTMLElement>(cells);
  if (!cell) return undefined;
  const table = membersOf(cell).closest('table, [role=grid], [role=treegrid], [role=table]');
  const at = cell.getAttribute('aria-colindex');
  const head =
    cell instanceof HTMLTableCellElement
      ? headRowOver(cell)?.cells[cell.cellIndex]
      : at && table?.querySelector(`[role=columnheader][aria-colindex="${CSS.escape(at)}"]`);
  // Tables whose head stays in view show a copy of it, and hide their own.
  return head && head !== cell ? shortName(getTextFromElement(head) || head.textContent) : undefined;
}
