import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import type { Relative } from './relatives.ts';

const rows = 'tr, [role=row], li';
const mostLevels = 8;
/** In pixels: what is rounded. */
const leeway = 2;

/**
 * Tables may draw their rows again for the columns that stay in view. Of a button and its copy, people see and press the one
 * that lies over the other.
 */
export function withoutCopies<T extends Relative>(relatives: readonly T[]): readonly T[] {
  const rowed = relatives.filter(({ element }) => membersOf(element).closest(rows));
  if (rowed.length < 2) return relatives;
  const lines = Map.groupBy(rowed, ({ element }) => Math.round(middleOf(element) / leeway));
  const covered = [...lines.values()].flatMap(line =>
    line.length < 2 ? [] : line.filter(each => line.some(other => isCoveredBy(each.element, other.element))),
  );
  return covered.length ? relatives.filter(each => !covered.includes(each)) : relatives;
}

function isCoveredBy(element: Element, other: Element): boolean {
  const [own, its] = [element, other].map(each => membersOf(each).closest(rows)!);
  const [said, saidThere] = [own!, its!].map(row => textIn(row).replace(/\s+/g, ''));
  if (own === its || !(said!.includes(saidThere!) || saidThere!.includes(said!))) return false;
  const [isSeen, isOtherSeen] = [element, other].map(each =>
    membersOf(each).checkVisibility({ visibilityProperty: true }),
  );
  return isSeen === isOtherSeen ? isLaidOver(its!, own!) : !isSeen;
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

function middleOf(element: Element): number {
  const { top, bottom } = membersOf(element).getBoundingClientRect();
  return (top + bottom) / 2;
}
