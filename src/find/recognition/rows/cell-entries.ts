import { membersOf, parentElementOf, textIn } from '../../../model/page/dom/index.ts';
import { buttons, cells, hasWords } from '../words/texts.ts';
import { childrenOfTag } from './lists.ts';

/** In a timetable, each cell says what is on, and offers the same: it is an entry of its own, in a row of others. */
export function findEntryInCell(element: Element): Element | undefined {
  const cell = membersOf(element).closest(cells);
  const offered = cell && hasWords(cell) ? offeredIn(cell) : [];
  if (!cell || !offered.length) return undefined;
  const isLikeIt = (other: Element) =>
    hasWords(other) && offeredIn(other).some(name => offered.includes(name));
  const rows = childrenOfTag(parentElementOf(parentElementOf(cell)!), 'tr');
  return rows.some(row => Array.from(membersOf(row).children).filter(isLikeIt).length > 1) ? cell : undefined;
}

const offeredIn = (cell: Element): string[] =>
  Array.from(membersOf(cell).querySelectorAll(`a, ${buttons}`), button => textIn(button).trim()).filter(
    Boolean,
  );
