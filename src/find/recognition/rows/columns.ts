import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { isDate } from '../words/dates.ts';
import { buttons } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';

/** What the head of a table says above the element. */
export function columnOf(element: Element): string | undefined {
  const cell = cellOf(element);
  return (cell ? headsOver(cell)[cell.cellIndex] : headInGrid(element)) || undefined;
}

/** Grids made of boxes have no cells to count: the head is what stands over the element. */
function headInGrid(element: Element): string | undefined {
  const grid = membersOf(element).closest(':has([role=columnheader])');
  if (!grid) return undefined;
  const { left, right } = membersOf(element).getBoundingClientRect();
  const [middle, top] = [(left + right) / 2, topAtRest(element, grid)];
  const head = Array.from(membersOf(grid).querySelectorAll('[role=columnheader]')).find(each => {
    const box = membersOf(each).getBoundingClientRect();
    return box.left <= middle && middle < box.right && box.bottom <= top + 1;
  });
  return head && toHead(textIn(head));
}

/** The rows of a grid scroll away behind its head. */
function topAtRest(element: Element, grid: Element): number {
  let { top } = membersOf(element).getBoundingClientRect();
  let at: Element | null = element;
  while (at && at !== grid) {
    at = parentElementOf(at);
    if (at) top += membersOf(at).scrollTop;
  }
  return top;
}

export const isInColumn = (element: Element, recorded = ''): boolean =>
  (columnOf(element) ?? '') === toHead(recorded);

/** Whether another one that is called the same stands in another cell of the row. */
export function sharesRow(element: Element, namesakes: readonly Element[]): boolean {
  const row = cellOf(element)?.parentElement;
  return Boolean(row && namesakes.some(other => other !== element && membersOf(row).contains(other)));
}

/** In a table of rights the row says for whom, the column for what. The days of a week are others in the next. */
export function isInOtherColumn(element: Element, column: string): boolean {
  const recorded = toHead(column);
  const cell = cellOf(element);
  const heads = cell ? headsOver(cell) : [];
  const head = cell && heads[cell.cellIndex];
  if (!head || head === recorded) return false;
  return heads.includes(recorded) || ![head, recorded].every(each => isDate(each, element));
}

const heads = 'thead *, :has(th + th), :has([role=columnheader] + [role=columnheader])';

const cellOf = (element: Element): HTMLTableCellElement | null => membersOf(element).closest('td');

/** The first row of a table that has no head is one like the others, unless it names what is compared below. */
export function headRowOver(cell: HTMLTableCellElement): HTMLTableRowElement | undefined {
  const head = membersOf(cell).closest('table')?.rows[0];
  const row = membersOf(cell).closest('tr');
  if (!head || !row || head === row) return undefined;
  return membersOf(head).matches(heads) || namesColumns(head, row) ? head : undefined;
}

/** "Buy now" stands below each of the phones, and says nothing of which. */
function namesColumns(head: HTMLTableRowElement, row: HTMLTableRowElement): boolean {
  const [said, ...others] = textsBesideFirst(row);
  if (!said || !others.length || others.some(other => other !== said)) return false;
  const isPressed = (cell: Element) => membersOf(cell).querySelector(`${buttons}, a`) !== null;
  const names = textsBesideFirst(head);
  const areNames = names.every(Boolean) && new Set([said, ...names]).size > names.length;
  return areNames && Array.from(row.cells).slice(1).every(isPressed);
}

const textsBesideFirst = (row: HTMLTableRowElement): string[] =>
  Array.from(row.cells, cell => toHead(textIn(cell))).slice(1);

const headsOver = (cell: HTMLTableCellElement): string[] =>
  Array.from(headRowOver(cell)?.cells ?? [], head => toHead(textIn(head)));

const toHead = (text: string): string => splitWords(text).join(' ');
