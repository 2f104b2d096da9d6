import { elementsAtPoint, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { hasWords, type SpokenNames, shownName, wordsIn } from './given-names.ts';
import { wordsOfMakers } from './spoken-icons.ts';
import { alikeBeside } from './spoken-series.ts';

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
function rowsAround(element: Element): Element | null {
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

/** Calendars put the part that scrolls into many. */
const mostBoxesOut = 12;
const headParts = 'thead *, th, [role=columnheader]';
const makersHead = ['head', 'header', 'heading'];
/** Heads that stay in view lie in what is scrolled. The lowest says most: the day, and not the month. */
const headPixels = [72, 56, 40, 24, 8, -besidePixels];
/** A day may be written in the middle of its column. */
const asidePixels = [0, -12, 12, -24, 24];
const stepPixels = 10;
/** Between two hours there are lines without a name. */
const furthestSteps = 8;

const fewestHeads = 2;
const highestLine = 100;
/** Of the line, for a row of heads that is about it, and not a menu of the page. */
const mostOfLine = 0.8;

/** Whether it is one of several that stand over the whole line. */
function spansWith(head: Element, { left, right, width }: DOMRect): boolean {
  let part: Element | null = head;
  for (let level = 0; part && level < 4; level++, part = parentElementOf(part)) {
    const alike = alikeBeside(part);
    if (alike.length < fewestHeads) continue;
    const boxes = alike.map(each => membersOf(each).getBoundingClientRect());
    const [start, end] = [Math.min(...boxes.map(box => box.left)), Math.max(...boxes.map(box => box.right))];
    return Math.min(end, right) - Math.max(start, left) >= width * mostOfLine;
  }
  return false;
}

const isHead = (element: Element): boolean => {
  if (membersOf(element).matches(headParts)) return true;
  let part: Element | null = element;
  for (let level = 0; part && level < 3; level++, part = parentElementOf(part))
    if (wordsOfMakers(part).some(word => makersHead.includes(word))) return true;
  return false;
};

/** Of a line through several days or weeks, what stands over the place that was pressed, and before it: the day and the hour. */
export function headsAt(line: Element, { clientX: x, clientY: y }: MouseEvent): SpokenNames | undefined {
  const own = membersOf(line);
  const box = own.getBoundingClientRect();
  const { left, width, height } = box;
  if (hasWords(own.textContent) || height > highestLine || width < height * 2) return undefined;
  const isOver = (head: Element) => {
    const { bottom, width: ownWidth } = membersOf(head).getBoundingClientRect();
    const isOne = bottom <= y && ownWidth * 2 <= width && hasWords(wordsIn(head));
    return isOne && isHead(head) && spansWith(head, box);
  };
  let over: Element | undefined;
  let last: number | undefined;
  let part = rowsAround(line) ?? parentElementOf(line);
  for (let level = 0; part && !over && level < mostBoxesOut; level++, part = parentElementOf(part)) {
    const { top } = membersOf(part).getBoundingClientRect();
    const isKnown = top === last;
    last = top;
    // It may have been scrolled away.
    if (isKnown || !elementsAtPoint(x, top + 3).includes(part)) continue;
    for (const down of headPixels)
      for (const aside of asidePixels) over ??= elementsAtPoint(x + aside, top + down).find(isOver);
  }
  const column = over && shownName(over);
  if (!column) return undefined;
  for (let step = 0; step < furthestSteps; step++) {
    const before = elementsAtPoint(left - besidePixels, y - step * stepPixels).find(
      each =>
        !membersOf(each).contains(line) &&
        membersOf(each).getBoundingClientRect().width * 2 <= width &&
        hasWords(wordsIn(each)),
    );
    const row = before && shownName(before);
    if (row) return { spoken_name: column, spoken_row: row };
  }
  return { spoken_name: column };
}
