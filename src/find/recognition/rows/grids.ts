import { membersOf, textIn } from '../../../model/page/dom/index.ts';

/** In pixels: some boxes have borders. */
const mostApart = 2;

/**
 * Large grids draw each row in several parts: the columns that stay in view lie in a box of their own, beside the others. Each
 * line of one side has such an element, and the other side has none.
 */
export function areSidesOfGrid(side: Element, other: Element, element: Element): boolean {
  const [lines, others] = [side, other].map(linesIn);
  if (!lines!.length || lines!.length !== others!.length || !lines!.every(line => holdsLike(line, element)))
    return false;
  return !holdsLike(other, element) && lines!.every((line, at) => areOneLine(line, others![at]!));
}

/** From top to bottom, wherever they stand in the document. */
function linesIn(side: Element): Element[] {
  let list = side;
  while (membersOf(list).childElementCount === 1 && !isRow(list.firstElementChild!))
    list = list.firstElementChild!;
  const lines = Array.from(membersOf(list).children).filter(line => topOf(line) !== undefined);
  const [first] = lines;
  const areAlike = lines.every(line => line.localName === first!.localName && line.role === first!.role);
  return areAlike && (lines.length > 1 || (first && isRow(first)))
    ? lines.toSorted((a, b) => topOf(a)! - topOf(b)!)
    : [];
}

const isRow = (line: Element): boolean => membersOf(line).matches('tr, [role=row]');

function topOf(line: Element): number | undefined {
  const { top, height } = membersOf(line).getBoundingClientRect();
  return height ? top : undefined;
}

function areOneLine(a: Element, b: Element): boolean {
  const [own, its] = [a, b].map(line => membersOf(line).getBoundingClientRect());
  const isApart = own!.right <= its!.left + mostApart || its!.right <= own!.left + mostApart;
  return (
    isApart && Math.abs(own!.top - its!.top) <= mostApart && Math.abs(own!.bottom - its!.bottom) <= mostApart
  );
}

const holdsLike = (part: Element, element: Element): boolean =>
  Array.from(membersOf(part).querySelectorAll(CSS.escape(membersOf(element).localName))).some(
    other => textIn(other) === textIn(element) && nameOf(other) === nameOf(element),
  );

const nameOf = (element: Element): string | null => membersOf(element).getAttribute('aria-label');
