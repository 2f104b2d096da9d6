import { membersOf, textIn } from '../../../model/page/dom/index.ts';
import { titlesOfParts } from '../words/texts.ts';
import { type Saying, sayingsIn } from './sayings.ts';

/** Longer parts of a page are no headings. */
const longestHeading = 300;
/** Grids draw no more rows than people see. */
const mostInGrid = 200;

/** Boxes that stand in no rows: the eye goes along the line. */
export function readOnLine(
  others: readonly Element[],
  element: Element,
  holdsLike: (part: Element) => boolean,
): Saying[] {
  const isOnLineOfIt = (other: Element) => areOnLine(other, element);
  return others
    .filter(other => isOnLineOfIt(other) && !holdsLike(other))
    .flatMap(other => [...sayingsIn(other, isOnLineOfIt)]);
}

export function partsOfGrid(part: Element): Element[] {
  const { children } = membersOf(part);
  return children.length > mostInGrid ? [] : Array.from(children);
}

/** As far up as the nearest heading. */
export function readAbove(before: readonly Node[], element: Element): Saying[] {
  const heading = before.findIndex(node => node instanceof Element && membersOf(node).matches(titlesOfParts));
  const above = heading < 0 ? before : before.slice(0, heading + 1);
  return above.flatMap(node => {
    if (!(node instanceof Element)) return [...sayingsIn(node)];
    return textIn(node).length > longestHeading || mayHoldLine(node, element) ? [] : [...sayingsIn(node)];
  });
}

/** The titles of columns may stand in no row of their own. */
export function readOver(
  others: readonly Element[],
  element: Element,
  holdsLike: (part: Element) => boolean,
): Saying[] {
  const { top } = rectOf(element);
  const title = others.findLast(other => rectOf(other).bottom <= top && isOver(other, element));
  return title && !holdsLike(title) ? [...sayingsIn(title)] : [];
}

/** Of several texts on a line above it, an element has the one that it stands under. */
export function withoutColumnsBeside(nodes: readonly Node[], element: Element): Node[] {
  if (nodes.length < 2) return [...nodes];
  const over = nodes.filter(node => isOver(node, element));
  return nodes.filter(node => over.includes(node) || !over.some(other => areOnLine(node, other)));
}

/** What stands on the line of another belongs to that one. */
export function standsWith(other: Node | undefined, node: Node, element: Element): boolean {
  return other !== undefined && !areOnLine(node, element) && areOnLine(node, other);
}

export function areOnLine(part: Node, element: Node): boolean {
  const [its, own] = [part, element].map(rectOf);
  const middle = (own!.top + own!.bottom) / 2;
  return its!.top <= middle && its!.bottom >= middle;
}

function rectOf(node: Node): DOMRect {
  if (node instanceof Element) return membersOf(node).getBoundingClientRect();
  const range = document.createRange();
  range.selectNode(node);
  return range.getBoundingClientRect();
}

/** What is placed freely leaves the box around it flat. */
const mayHoldLine = (part: Element, element: Element): boolean =>
  membersOf(part).getBoundingClientRect().height === 0 || areOnLine(part, element);

function isOver(part: Node, element: Element): boolean {
  const [its, own] = [part, element].map(rectOf);
  const middle = (own!.left + own!.right) / 2;
  return its!.left <= middle && its!.right >= middle;
}
