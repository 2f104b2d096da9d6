import { elementsAtPoint, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { holdsPlaces } from '../press-place.ts';
import { hasWords, type SpokenNames, shownName, wordsIn } from './given-names.ts';
import { rowsAround } from './spoken-grid.ts';
import { wordsOfMakers } from './spoken-icons.ts';
import { alikeBeside } from './spoken-series.ts';

const besidePixels = 6;
const thickestLine = 200;
const fewestColumns = 3;
/** Each may lie in boxes of its own. */
const mostBoxes = 4;
/** Calendars put the part that scrolls into many. */
const mostBoxesOut = 12;
/** Heads that stay in view lie in what is scrolled. The lowest says most: the day, and not the month. */
const headPixels = [72, 56, 40, 24, 8, -besidePixels];
/** A day may be written in the middle of its column. */
const asidePixels = [0, -12, 12, -24, 24];
/** Between two hours there are lines without a name. */
const upwardPixels = [0, 10, 20, 30, 40, 50, 60, 70];
/** Heads that stand over less are a menu of the page. */
const mostOfArea = 0.8;

const boxOf = (element: Element): DOMRect => membersOf(element).getBoundingClientRect();

function boxAround(elements: readonly Element[]): DOMRect {
  const boxes = elements.map(boxOf);
  const [left, top] = [Math.min(...boxes.map(box => box.left)), Math.min(...boxes.map(box => box.top))];
  const [right, bottom] = [
    Math.max(...boxes.map(box => box.right)),
    Math.max(...boxes.map(box => box.bottom)),
  ];
  return new DOMRect(left, top, right - left, bottom - top);
}

/** With those beside it, wherever in their boxes they lie. */
function severalWith(part: Element, fewest: number): Element[] | undefined {
  let box: Element | null = part;
  for (let level = 0; box && level < mostBoxes; level++, box = parentElementOf(box)) {
    const alike = alikeBeside(box);
    if (alike.length >= fewest) return alike;
  }
  return undefined;
}

/** Of a timetable, to which a line through all of its days belongs, or the column of one of them. */
function areaOf(part: Element): DOMRect | undefined {
  const box = boxOf(part);
  if (Math.min(box.width, box.height) > thickestLine) return undefined;
  if (box.width >= 2 * box.height) return box;
  const columns = box.height >= 2 * box.width ? severalWith(part, fewestColumns) : undefined;
  const area = columns && boxAround(columns);
  return area && area.width >= fewestColumns * box.width * mostOfArea ? area : undefined;
}

function isHead(element: Element): boolean {
  if (membersOf(element).matches('thead *, th, [role=columnheader]')) return true;
  let part: Element | null = element;
  for (let level = 0; part && level < mostBoxes; level++, part = parentElementOf(part)) {
    const said = wordsOfMakers(part);
    if (said.some(word => /^head(?:er|ing)?$/.test(word)) || (said.includes('day') && said.includes('name')))
      return true;
  }
  return false;
}

/** Where things lie by their time, what stands over a place and before it: the day and the hour. */
export function headsAt(part: Element, { clientX: x, clientY: y }: MouseEvent): SpokenNames | undefined {
  if (hasWords(membersOf(part).textContent) && !holdsPlaces(part)) return undefined;
  const area = areaOf(part);
  const over = area && headOver(part, area, x, y);
  const spoken_name = over && shownName(over);
  if (!spoken_name) return undefined;
  const isHour = (each: Element) => {
    const { width, height } = boxOf(each);
    const isOne = width * 2 <= area!.width && height <= thickestLine / 2;
    return isOne && !membersOf(each).contains(part) && hasWords(wordsIn(each));
  };
  for (const up of upwardPixels) {
    const before = elementsAtPoint(area!.left - besidePixels, y - up).find(isHour);
    const spoken_row = before && shownName(before);
    if (spoken_row) return { spoken_name, spoken_row };
  }
  return { spoken_name };
}

function headOver(part: Element, area: DOMRect, x: number, y: number): Element | undefined {
  const isOver = (head: Element) => {
    const { bottom, width } = boxOf(head);
    if (bottom > y || width * 2 > area.width || !hasWords(wordsIn(head)) || !isHead(head)) return false;
    const { left, right } = boxAround(severalWith(head, 2) ?? [head]);
    return Math.min(right, area.right) - Math.max(left, area.left) >= area.width * mostOfArea;
  };
  let last: number | undefined;
  let box = rowsAround(part) ?? parentElementOf(part);
  for (let level = 0; box && level < mostBoxesOut; level++, box = parentElementOf(box)) {
    const { top } = boxOf(box);
    const isKnown = top === last;
    last = top;
    // It may have been scrolled away.
    if (isKnown || !elementsAtPoint(x, top + 3).includes(box)) continue;
    for (const down of headPixels)
      for (const aside of asidePixels) {
        const found = elementsAtPoint(x + aside, top + down).find(isOver);
        if (found) return found;
      }
  }
  return undefined;
}
