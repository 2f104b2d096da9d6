import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { once } from '../../selectors/once.ts';
import { isCondition } from '../words/conditions.ts';
import { isMeasure } from '../words/kinds-of-text.ts';
import { buttons, cells, hasWords, phrasesOf } from '../words/texts.ts';
import { childrenOfTag, type RowReader } from './lists.ts';
import { isMadeLike } from './next-row.ts';

/** The boxes of a grid lie no further apart. */
const mostLevels = 8;
/** Longer lists take long to measure. */
const mostRows = 1000;
/** In pixels: lines between boxes, and what is rounded. */
const leeway = 2;
/** They may say the same of any row. */
const notSigns = ['class', 'style', 'role', 'tabindex'];

/** As people see it. */
interface Drawn {
  element: Element;
  left: number;
  right: number;
  top: number;
  bottom: number;
  middle: number;
  height: number;
}

/** A part of a row in a box beside the one that holds another part of it. */
interface Line {
  part: Drawn;
  box: Drawn;
  own: Drawn;
}

/**
 * A grid may draw its rows in several boxes: pinned columns stand in one of their own, and so may each column, or each cell.
 * All parts of a row, from left to right. For many rows, as long as the page stands still.
 */
export const createPartReader = (): ((row: Element) => readonly Element[]) => createRowReader().partsOf;

export function createRowReader(): RowReader {
  const gridsIn = once((list: ParentNode | null) =>
    once((tag: string) => readGrid(childrenOfTag(list, tag))),
  );
  const gridAround = (row: Element) => gridsIn(membersOf(row).parentNode)(membersOf(row).localName);
  const partsOf = (row: Element) => gridAround(row).partsOf.get(row) ?? [row];
  return {
    partsOf,
    listOf: row => gridAround(row).lists.find(rows => rows.includes(row)) ?? [row],
    phrasesIn: once((row: Element) => partsOf(row).flatMap(part => phrasesOf(part))),
  };
}

/** Of a grid that has columns, or nothing at all, around its cells. */
export const isCellOfGrid = (part: Element, [first, second]: readonly Element[]): boolean =>
  second !== undefined &&
  (membersOf(part).matches(cells) || parentElementOf(first!) === parentElementOf(second));

interface Grid {
  /** One list, but where cells stand in no rows: then each column is one. */
  lists: readonly (readonly Element[])[];
  partsOf: ReadonlyMap<Element, readonly Element[]>;
}

function readGrid(list: readonly Element[]): Grid {
  const whole: Grid = { lists: [list], partsOf: new Map() };
  const [first, last] = [...list.slice(0, 1), ...list.slice(1).slice(-1)].map(measure);
  // Cells of a row stand beside each other, and so do most things that are no rows.
  const isLine = first && last && first.height > 0 && isInLine(first, last);
  const lines = isLine || list.length > mostRows ? undefined : readLines(list);
  const sample = lines && findInSight(lines.map(([start]) => start!));
  if (!lines || !sample) return whole;
  const rows = lines.map(([start]) => start!);
  const aligned = linesBeside(sample).flatMap(line => {
    const { localName, parentNode } = membersOf(line.part.element);
    const beside = readLines(childrenOfTag(parentNode as ParentNode, localName)) ?? [];
    const isAligned =
      beside.length === lines.length && rows.every((row, at) => isInLine(row, beside[at]![0]!));
    return isAligned ? { ...line, lines: beside } : [];
  });
  const others: typeof aligned = [];
  // Each column may be next to one that is known already.
  for (let known = -1; known < others.length; ) {
    known = others.length;
    const further = aligned.filter(line => !others.includes(line));
    others.push(...further.filter(line => continuesRow(sample, rows, line, others)));
  }
  const isFlat = lines[0]!.length > 1;
  if (!others.length && !isFlat) return whole;
  const own = { part: sample, box: others[0]?.own ?? sample, lines };
  const fromLeft = [own, ...others].toSorted((a, b) => startOf(a) - startOf(b));
  const partsAt = lines.map((_, at) => fromLeft.flatMap(each => each.lines[at]!.map(toElement)));
  return {
    lists: isFlat ? lines[0]!.map((_, column) => lines.map(line => line[column]!.element)) : [list],
    partsOf: new Map(lines.flatMap((line, at) => line.map(({ element }) => [element, partsAt[at]!]))),
  };
}

const toElement = ({ element }: Drawn): Element => element;

/**
 * What stands in one line, from top to bottom: rows, or cells without any. Absent where it is neither, as cards are that stand
 * beside each other.
 */
function readLines(list: readonly Element[]): Drawn[][] | undefined {
  const lines: Drawn[][] = [];
  for (const row of downwards(list)) {
    const line = lines.at(-1);
    if (line && row.top < line[0]!.middle) line.push(row);
    else lines.push([row]);
  }
  for (const line of lines) line.sort((a, b) => a.left - b.left);
  const [first] = lines;
  const isEven = lines.every(
    line =>
      line.length === first!.length &&
      (line.length === 1 || line.every(({ left }, at) => Math.abs(left - first![at]!.left) <= leeway)),
  );
  const areCells = () =>
    first!.some(({ element }) => membersOf(element).matches(cells)) ||
    first!.some((_, at) => lines.every(line => !hasWords(line[at]!.element))) ||
    haveColumns(lines);
  return isEven && (first?.length === 1 || (lines.length > 1 && areCells())) ? lines : undefined;
}

/** Below their heads, some columns hold nothing but names, and others sums, days or states. Each card says several things. */
function haveColumns([, ...lines]: readonly Drawn[][]): boolean {
  if (lines.length < 2) return false;
  const columns = lines[0]!.map((_, at) => lines.map(line => textIn(line[at]!.element).trim()));
  const isOfKind = (text: string) => isMeasure(text) || isCondition(text);
  return (
    columns.some(texts => texts.every(isOfKind)) &&
    columns.some(texts => !texts.some(isOfKind) && new Set(texts).size === texts.length) &&
    lines.every(line => line.every(({ element }) => phrasesOf(element).length < 2))
  );
}

/** As they are seen, and without what lies over all of them: lists that draw only a part of their rows have them in any order. */
function downwards(list: readonly Element[]): Drawn[] {
  const drawn = list
    .map(measure)
    .filter(({ height }) => height > 0)
    .toSorted((a, b) => a.middle - b.middle || a.height - b.height);
  const covers = (row: Drawn, other = row) => row.height > other.height + leeway && holdsLine(row, other);
  return drawn.filter((row, at) => !covers(row, drawn[at - 1]) && !covers(row, drawn[at + 1]));
}

/** The one in the middle of what has not been scrolled away: there the boxes beside it are, too. */
function findInSight(rows: readonly Drawn[]): Drawn | undefined {
  let [top, bottom] = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY];
  let box = rows[0] ? parentElementOf(rows[0].element) : null;
  for (let level = 0; box && level < mostLevels; level++, box = parentElementOf(box)) {
    const drawn = measure(box);
    if (drawn.height) [top, bottom] = [Math.max(top, drawn.top), Math.min(bottom, drawn.bottom)];
  }
  const distance = ({ middle }: Drawn) => Math.abs(middle - (top + bottom) / 2);
  return rows.toSorted((a, b) => distance(a) - distance(b))[0];
}

/** What stands at the same height as a row, in the boxes beside those that it lies in. */
function linesBeside(row: Drawn): Line[] {
  const lines: Line[] = [];
  let box = parentElementOf(row.element);
  for (let level = 0; box && level < mostLevels; level++) {
    const around = parentElementOf(box);
    if (!around || membersOf(box).localName === 'body') break;
    for (const beside of membersOf(around).children) {
      const part = beside === box ? undefined : findLineIn(beside, row);
      if (part) lines.push({ part, box: measure(beside), own: measure(box) });
    }
    box = around;
  }
  return lines;
}

function findLineIn(element: Element, row: Drawn): Drawn | undefined {
  const part = measure(element);
  if (part.height && !holdsLine(part, row)) return undefined;
  if (part.height && isInLine(part, row)) return part;
  const { children } = membersOf(element);
  for (const child of children.length > mostRows ? [] : children) {
    const found = findLineIn(child, row);
    if (found) return found;
  }
  return undefined;
}

/** What else is drawn on its line may be an entry of another list, such as the next column of a board. */
function continuesRow(
  row: Drawn,
  rows: readonly Drawn[],
  { part, box, own }: Line,
  known: readonly Line[],
): boolean {
  if (offersSame(row.element, part.element)) return liesOver(part, box, row, own);
  const next = rows.find(other => other !== row);
  if (!next && !isMadeLike(row.element, part.element)) return false;
  // Nothing but buttons is no entry of its own.
  const isBare = [row, part].some(({ element }) => !hasWords(element));
  const isSame = (name: string) => next && isSign(name, row.element, part.element, next.element);
  const areClose = () =>
    [{ part: row, box: own }, ...known].some(each =>
      areFlush(within(each.part, each.box), within(part, box)),
    ) && rows.every(({ top }, at) => at === 0 || top - rows[at - 1]!.bottom <= leeway);
  return isBare || signsOf(row.element).some(isSame) || areClose();
}

const offersSame = (row: Element, part: Element): boolean => {
  const [own, its] = [row, part].map(each =>
    Array.from(membersOf(each).querySelectorAll(`a, ${buttons}`), button => button.textContent?.trim()),
  );
  return own!.some(name => name && its!.includes(name));
};

/** Drawn again for a column that stays in view. */
function liesOver(part: Drawn, box: Drawn, row: Drawn, own: Drawn): boolean {
  const [over, under] = [within(part, box), within(row, own)];
  return Math.min(over.right, under.right) - Math.max(over.left, under.left) > leeway;
}

const signsOf = (row: Element): string[] =>
  membersOf(row)
    .getAttributeNames()
    .filter(name => !notSigns.includes(name));

/** The makers of a grid call all parts of a row the same, and those of the next one otherwise. */
function isSign(name: string, row: Element, part: Element, next: Element): boolean {
  const [own, its, others] = [row, part, next].map(each => membersOf(each).getAttribute(name));
  return Boolean(own) && own === its && own !== others;
}

const within = ({ left, right }: Drawn, box: Drawn) => ({
  left: Math.max(left, box.left),
  right: Math.min(right, box.right),
});

/** Nothing but a line stands between them. */
const areFlush = (a: Pick<Drawn, 'left' | 'right'>, b: Pick<Drawn, 'left' | 'right'>): boolean =>
  Math.max(a.left - b.right, b.left - a.right) <= leeway;

const startOf = ({ part, box }: Pick<Line, 'part' | 'box'>): number => within(part, box).left;

const isInLine = (a: Drawn, b: Drawn): boolean =>
  Math.abs(a.middle - b.middle) <= leeway && a.height <= 2 * b.height;

const holdsLine = (part: Drawn, { middle }: Drawn): boolean => part.top < middle && middle < part.bottom;

function measure(element: Element): Drawn {
  const { left, right, top, bottom, height } = membersOf(element).getBoundingClientRect();
  return { element, left, right, top, bottom, height, middle: (top + bottom) / 2 };
}
