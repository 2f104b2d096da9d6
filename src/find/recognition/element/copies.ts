import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';

const rows = 'tr, [role=row], li';
const mostLevels = 12;
/** In pixels: what is rounded. */
const leeway = 2;

/**
 * Tables may draw their rows again for the columns that stay in view. Of a button or a text and its copy, people have the one
 * that lies over the other.
 */
export function withoutCopies<T>(all: readonly T[], toElement: (each: T) => Element): readonly T[] {
  const inRows = all.map(toElement).filter(element => membersOf(element).closest(rows));
  if (inRows.length < 2) return all;
  const lines = Map.groupBy(inRows, element => Math.round(boxOf(element).middle / leeway));
  const covered = new Set(
    [...lines.values()].flatMap(line =>
      line.length < 2 ? [] : line.filter(each => line.some(other => isCoveredBy(each, other))),
    ),
  );
  return covered.size ? all.filter(each => !covered.has(toElement(each))) : all;
}

function isCoveredBy(element: Element, other: Element): boolean {
  const [own, its] = [element, other].map(each => membersOf(each).closest(rows)!);
  const [said, saidThere] = [own!, its!].map(row => textIn(row).replace(/\s+/g, ''));
  if (own === its || !isSameIn(own!, its!, element, other)) return false;
  if (!(said!.includes(saidThere!) || saidThere!.includes(said!))) return false;
  const [isSeen, isOtherSeen] = [element, other].map(isInSight);
  return isSeen === isOtherSeen ? isLaidOver(its!, own!) : !isSeen!;
}

/** A copy may lack the other columns. */
function isSameIn(row: Element, itsRow: Element, element: Element, other: Element): boolean {
  const { localName, innerHTML } = membersOf(element);
  const hasAll = membersOf(row).childElementCount === membersOf(itsRow).childElementCount;
  const [place, itsPlace] = [
    [row, element],
    [itsRow, other],
  ].map(([around, inside]) =>
    Array.from(membersOf(around!).children).findIndex(cell => membersOf(cell).contains(inside!)),
  );
  return (
    membersOf(other).localName === localName &&
    membersOf(other).innerHTML === innerHTML &&
    (!hasAll || place === itsPlace)
  );
}

function isInSight(element: Element): boolean {
  if (!membersOf(element).checkVisibility({ visibilityProperty: true })) return false;
  const { left, right } = boxOf(element);
  let box = parentElementOf(element);
  for (let level = 0; box && level < mostLevels; level++, box = parentElementOf(box)) {
    if (!/hidden|clip/.test(getComputedStyle(box).overflowX)) continue;
    const around = boxOf(box);
    if (left >= around.right - leeway || right <= around.left + leeway) return false;
  }
  return true;
}

/** The table that is drawn again lies in a box of its own over the first one. */
function isLaidOver(row: Element, other: Element): boolean {
  let box = parentElementOf(row);
  for (let level = 0; box && level < mostLevels && !membersOf(box).contains(other); level++) {
    if (['absolute', 'sticky', 'fixed'].includes(getComputedStyle(box).position)) return true;
    box = parentElementOf(box);
  }
  return false;
}

function boxOf(element: Element) {
  const { left, right, top, bottom } = membersOf(element).getBoundingClientRect();
  return { left, right, middle: (top + bottom) / 2 };
}
