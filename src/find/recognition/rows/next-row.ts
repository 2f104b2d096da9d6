import { maybeGetRootNode, membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { isState } from '../element/looks.ts';
import { isCondition } from '../words/conditions.ts';
import { cells, hasWords } from '../words/texts.ts';

/** A row that has lost such an element still says whose it was, and the next one speaks for itself. */
export function isInNextRow(part: Element, element: Element): boolean {
  const [around, outwards] = [part, element].map(boxesAround) as [Element[], Element[]];
  const common = outwards.findIndex(box => around.includes(box));
  const [row, own] = [around[around.indexOf(outwards[common]!) - 1], outwards[common - 1]];
  if (!row || !own || !areMates(row, own)) return false;
  // What stands beside the element without a row around them may say its name, and offers nothing of its kind.
  return hasWords(own) || membersOf(row).querySelector(CSS.escape(membersOf(element).localName)) !== null;
}

/** It and all that hold it, the innermost first. */
function boxesAround(element: Element): Element[] {
  const boxes: Element[] = [];
  for (let box: Element | undefined = element; box; box = parentElementOf(box) ?? hostOf(box))
    boxes.push(box);
  return boxes;
}

/** One may be called after what it is about. */
function areMates(row: Element, other: Element): boolean {
  const [its, own] = [row, other].map(lastingClassesOf);
  const shared = own!.filter(name => its!.includes(name)).length;
  return (
    isMadeLike(row, other) || 2 * shared > Math.max(own!.length, its!.length) || areDaysOfWeek(row, other)
  );
}

/** Their numbers count on from cell to cell, as in a month. */
function areDaysOfWeek(cell: Element, other: Element): boolean {
  if (![cell, other].every(each => membersOf(each).matches(cells))) return false;
  const [a, b] = [cell, other].map(each => Number.parseInt(textIn(each), 10));
  const [{ cellIndex: from }, { cellIndex: to }] = [cell, other] as [
    HTMLTableCellElement,
    HTMLTableCellElement,
  ];
  return a! - b! === from - to;
}

export const hostOf = (element: Element): Element | undefined => {
  const root = maybeGetRootNode(element);
  return root instanceof ShadowRoot ? root.host : undefined;
};

/** One may be the first, or the one that is open or switched on. */
export function isMadeLike(part: Element, other: Element): boolean {
  const [its, own] = [membersOf(part), membersOf(other)];
  const isKind =
    own.matches('tr, li, [role=row]') || own.localName.includes('-') || String(own.className) !== '';
  if (!isKind || its.localName !== own.localName) return false;
  if (its.className === own.className) return true;
  const [lasting, ownLasting] = [part, other].map(lastingClassesOf);
  const isRow = own.matches('tr, li, [role=row]');
  return (isRow || ownLasting!.length > 0) && lasting!.join(' ') === ownLasting!.join(' ');
}

/** Without those that say how it is: "running", "stopped". */
export const lastingClassesOf = (part: Element): string[] =>
  Array.from(membersOf(part).classList).filter(name => !isState(name) && !isCondition(name));
