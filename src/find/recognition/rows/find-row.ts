import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { buttons, cells, fields, hasWords, rowsByRole, tagsIn } from '../words/texts.ts';
import { findEntryAround } from './entries.ts';
import { childrenOfTag, rowsBeside } from './lists.ts';
import { createPartReader, isCellOfGrid } from './split-rows.ts';

/** Rows lie no further out, and nobody reads longer ones whole. */
const mostLevels = 7;
const longestRow = 1000;
/** The share of their tags that the rows of a list have in common. */
const alikeInTags = 0.5;
/** Boards have no more. */
const mostColumns = 20;
/** It names itself, whatever stands over its column. */
const titledCard = `:is([draggable=true], :has(h3, h4, h5, h6, [class*=title i])):not(:has(${fields}), :has(~ :not(button, a)))`;

/** The nearest part of the page, from here outwards, that is built like the one beside it, and says more than what can be done. */
export const findRow = (start: Element | null): Element | undefined => createRowSearch()(start);

/** For many elements, as long as the page stands still: where two are built alike, all beside them are rows, too. */
export function createRowSearch(
  saysAnything: (part: Element) => boolean = part => hasWords(part),
  isInRow: (part: Element) => boolean = isCell,
  // It names its field, and the row is around all of them.
  leftOut = 'label',
): (start: Element | null) => Element | undefined {
  const lists = new Map<Element | null, string>();
  const partsOf = createPartReader();
  return start => {
    const row = findPartBesideItsLike(start, partsOf, (row, likes) => {
      const { localName } = membersOf(row);
      if (localName === leftOut || isWeek(row)) return false;
      const list = parentElementOf(row);
      const isInList = !likes.length || lists.get(list) === localName;
      if (!isInList && !likes.some(like => areBuiltAlike(row, like))) return false;
      if (!likes.length && isPartOfRow(row)) return false;
      const isAloneInColumn = likes.some(like => parentElementOf(like) !== list);
      if (!isAloneInColumn && !isCellOfGrid(row, partsOf(row)) && isInRow(row)) return false;
      lists.set(list, localName);
      return saysAnything(row) || partsOf(row).some(saysAnything);
    });
    return row && (findEntryAround(row) ?? row);
  };
}

const daysOfWeek = 7;
const leastInOrder = 5;

/** Of a calendar: what is on one of its days has nothing to do with the others. */
function isWeek(row: Element): boolean {
  const { children } = membersOf(row);
  if (children.length < daysOfWeek || children.length > daysOfWeek + 1) return false;
  const numbers = Array.from(children, day => Number.parseInt(textIn(day), 10));
  return numbers.filter((number, at) => number === numbers[at - 1]! + 1).length >= leastInOrder;
}

/** `likes`: the ones just before and just after it, as far as they have its tag; none for a row that is alone. */
export function findPartBesideItsLike(
  start: Element | null,
  partsOf: (row: Element) => readonly Element[],
  isWanted: (part: Element, likes: Element[]) => boolean,
): Element | undefined {
  let part = start;
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    if (membersOf(part).localName === 'body' || textIn(part).length > longestRow) return undefined;
    const beside = besides(part);
    const likes = beside.length ? beside : likesInOtherColumns(part);
    // Where each column has a box of its own, its cells are all that there is of rows.
    const mayBeRow = !membersOf(part).matches(cells) || partsOf(part).length > 1;
    if ((likes.length || isAlone(part)) && mayBeRow && isWanted(part, likes)) return part;
  }
  return undefined;
}

/** The one before it and the one behind it, as far as they have its tag. */
function besides(part: Element): Element[] {
  const { previousElementSibling, nextElementSibling, localName } = membersOf(part);
  return [previousElementSibling, nextElementSibling].filter(
    (other): other is Element => other !== null && membersOf(other).localName === localName,
  );
}

/** The only card in its column of a board: in another column stand several like it. */
function likesInOtherColumns(part: Element): Element[] {
  const { className, localName } = membersOf(part);
  const column = parentElementOf(part);
  const board = column && parentElementOf(column);
  if (!board || !className || membersOf(board).childElementCount > mostColumns) return [];
  const columns = rowsBeside(column).filter(
    other => membersOf(other).className === membersOf(column).className,
  );
  const cards = columns.map(other =>
    childrenOfTag(other, localName).filter(card => membersOf(card).className === className),
  );
  return cards.find(some => some.length > 1) ?? (membersOf(part).matches(titledCard) ? cards.flat() : []);
}

/** The one part of a row that something can be done in, where the rows beside it have as many parts. */
export function isCell(part: Element): boolean {
  const row = parentElementOf(part);
  if (!row || membersOf(part).matches(rowsByRole)) return false;
  const { children, localName, previousElementSibling, nextElementSibling } = membersOf(row);
  const beside = [previousElementSibling, nextElementSibling].filter(other => other !== null);
  const isLikeIt = (other: Element) => {
    const its = membersOf(other);
    return (
      its.localName === localName && its.children.length === children.length && areBuiltAlike(row, other)
    );
  };
  const holdsButton = (cell: Element) =>
    membersOf(cell).matches(buttons) || membersOf(cell).querySelector(buttons) !== null;
  return beside.some(isLikeIt) && !Array.from(children).some(cell => cell !== part && holdsButton(cell));
}

const isAlone = (part: Element): boolean =>
  membersOf(part).matches(rowsByRole) &&
  childrenOfTag(parentElementOf(part), membersOf(part).localName).length === 1;

/** The only line of a table that stands in a row of another one. */
function isPartOfRow(row: Element): boolean {
  const outer = parentElementOf(row)?.closest(rowsByRole);
  return Boolean(outer && !isAlone(outer) && !offersSameOutside(row, outer));
}

/** An answer below a comment can be liked as that can, and is an entry of its own. */
function offersSameOutside(row: Element, outer: Element): boolean {
  const all = Array.from(membersOf(outer).querySelectorAll(`a, ${buttons}`));
  const isInside = (button: Element) => membersOf(row).contains(button);
  const inside = all.filter(isInside).map(button => textIn(button).trim());
  return all.some(button => !isInside(button) && inside.includes(textIn(button).trim() || ' '));
}

function areBuiltAlike(row: Element, other: Element): boolean {
  if (membersOf(row).localName === 'tr') return true;
  const [own, its] = [tagsIn(row), tagsIn(other)];
  const all = [...new Set([...own, ...its])];
  const shared = all.filter(tag => own.has(tag) && its.has(tag));
  return shared.length >= alikeInTags * all.length;
}
