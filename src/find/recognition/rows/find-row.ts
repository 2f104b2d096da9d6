import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { buttons, cells, fields, hasWords, rowsByRole, tagsIn } from '../words/texts.ts';
import { childrenOfTag, rowsBeside } from './lists.ts';

/** Rows lie no further out, and nobody reads longer ones whole. */
const mostLevels = 7;
const longestRow = 1000;
/** The share of their tags that the rows of a list have in common. */
const alikeInTags = 0.5;
/** Entries have no more. */
const mostLines = 12;
const mostBeside = 4;
/** Boards have no more. */
const mostColumns = 20;
/** It names itself, whatever stands over its column. */
const titledCard = `:is([draggable=true], :has(h3, h4, h5, h6, [class*=title i])):not(:has(${fields}), :has(~ :not(button, a)))`;

/** The nearest part of the page, from here outwards, that is built like the one beside it, and says more than what can be done. */
export const findRow = (start: Element | null): Element | undefined => createRowSearch()(start);

/** For many elements, as long as the page stands still: where two are built alike, all beside them are rows, too. */
export function createRowSearch(
  saysAnything: (row: Element) => boolean = row => hasWords(row),
): (start: Element | null) => Element | undefined {
  const lists = new Map<Element | null, string>();
  return start => {
    const row = findPartBesideItsLike(start, (row, likes) => {
      const { localName } = membersOf(row);
      // It names its field, and the row is around all of them.
      if (localName === 'label') return false;
      const list = parentElementOf(row);
      const isInList = !likes.length || lists.get(list) === localName;
      if (!isInList && !likes.some(like => areBuiltAlike(row, like))) return false;
      if (!likes.length && isPartOfRow(row)) return false;
      const isAloneInColumn = likes.some(like => parentElementOf(like) !== list);
      if (!isAloneInColumn && isCell(row)) return false;
      lists.set(list, localName);
      return saysAnything(row);
    });
    return row && (findEntryAround(row) ?? row);
  };
}

/**
 * An entry of a list may have several lines, each in a row of its own: what can be done with it stands in one of them, and in
 * the same line of the next entry.
 */
function findEntryAround(line: Element): Element | undefined {
  const lines = linesBeside(line);
  if (lines.length < 2) return undefined;
  const offered = offeredIn(line);
  if (!offered.length || lines.some(other => other !== line && offersSome(other, offered))) return undefined;
  const path: number[] = [];
  let part = line;
  for (let level = 0; level < mostLevels; level++) {
    const parent = parentElementOf(part);
    if (!parent || (membersOf(parent).textContent ?? '').length > longestRow) return undefined;
    path.unshift(Array.prototype.indexOf.call(membersOf(parent).children, part));
    part = parent;
    const isLikeIt = (other: Element) => {
      const its = path.reduce<Element | undefined>((at, index) => at && membersOf(at).children[index], other);
      return its && offersSome(its, offered) && linesBeside(its).length === lines.length;
    };
    if (someBeside(part).some(isLikeIt)) return part;
  }
  return undefined;
}

/** With itself; none in a list that is longer than any entry. */
function linesBeside(line: Element): Element[] {
  const list = parentElementOf(line);
  const isShort = list && membersOf(list).childElementCount <= mostLines;
  return isShort ? childrenOfTag(list, membersOf(line).localName) : [];
}

/** One entry may have a line more, and the next may not. */
function someBeside(part: Element): Element[] {
  const found: Element[] = [];
  for (const side of ['previousElementSibling', 'nextElementSibling'] as const) {
    let other = membersOf(part)[side];
    for (let count = 0; other && count < mostBeside; count++, other = membersOf(other)[side])
      if (membersOf(other).localName === membersOf(part).localName) found.push(other);
  }
  return found;
}

/** What can be done there: "button Delete". */
const offeredIn = (part: Element): string[] =>
  Array.from(
    membersOf(part).querySelectorAll(`a, ${buttons}`),
    each => `${each.localName} ${membersOf(each).textContent?.trim()}`,
  );

const offersSome = (part: Element, offered: readonly string[]): boolean =>
  offeredIn(part).some(each => offered.includes(each));

/** `likes`: the ones just before and just after it, as far as they have its tag; none for a row that is alone. */
export function findPartBesideItsLike(
  start: Element | null,
  isWanted: (part: Element, likes: Element[]) => boolean,
): Element | undefined {
  let part = start;
  for (let level = 0; part && level < mostLevels; level++, part = parentElementOf(part)) {
    const { textContent, localName } = membersOf(part);
    if (localName === 'body' || (textContent ?? '').length > longestRow) return undefined;
    const beside = besides(part);
    const likes = beside.length ? beside : likesInOtherColumns(part);
    if ((likes.length || isAlone(part)) && !membersOf(part).matches(cells) && isWanted(part, likes))
      return part;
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
function isCell(part: Element): boolean {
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
  return Boolean(outer && !isAlone(outer));
}

function areBuiltAlike(row: Element, other: Element): boolean {
  if (membersOf(row).localName === 'tr') return true;
  const [own, its] = [tagsIn(row), tagsIn(other)];
  const all = [...new Set([...own, ...its])];
  const shared = all.filter(tag => own.has(tag) && its.has(tag));
  return shared.length >= alikeInTags * all.length;
}
