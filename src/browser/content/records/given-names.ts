import { headRowOver } from '../../../find/index.ts';
import {
  cells,
  getTextFromElement,
  maybeGetRootNode,
  membersOf,
  renderedText,
} from '../../../model/page/dom/index.ts';
import { compactWhitespace } from '../../../model/page/index.ts';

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
