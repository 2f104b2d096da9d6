import { elementsAtPoint, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { hasWords, shownName, wordsIn } from './given-names.ts';

const besidePixels = 6;
const nearPixels = 8;
const mostBoxes = 8;
/** Hours may have a line for each quarter. */
const mostCells = 4;

type Side = 'left' | 'top';

/** As wide as the cell that it stands over, or as high as the one that it stands before, or a few of them. */
function isHeadOf(head: Element, cell: DOMRect, side: Side): boolean {
  const box = membersOf(head).getBoundingClientRect();
  const [start, end, size] =
    side === 'top' ? (['left', 'right', 'width'] as const) : (['top', 'bottom', 'height'] as const);
  return (
    box[start] <= cell[start] + nearPixels &&
    box[end] >= cell[end] - nearPixels &&
    box[size] <= cell[size] * mostCells + nearPixels
  );
}

/** What holds the rows: above a cell there are others like it. */
export function rowsAround(element: Element): Element | null {
  const table = membersOf(element).closest('table');
  if (table) return table;
  let part = parentElementOf(element);
  while (part && getComputedStyle(part).overflowY === 'visible') part = parentElementOf(part);
  return part;
}

/** Calendars and some tables have their heads elsewhere: what stands at the edge of the part that shows the cells. */
export function headBeside(element: Element, side: Side): string | undefined {
  const cell = membersOf(element).getBoundingClientRect();
  const [x, y] = [(cell.left + cell.right) / 2, (cell.top + cell.bottom) / 2];
  let part = rowsAround(element);
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const { left, top } = membersOf(part).getBoundingClientRect();
    const found =
      side === 'top' ? elementsAtPoint(x, top - besidePixels) : elementsAtPoint(left - besidePixels, y);
    const head = found.find(
      each => !membersOf(each).contains(element) && isHeadOf(each, cell, side) && hasWords(wordsIn(each)),
    );
    if (head) return shownName(head);
  }
  return undefined;
}
