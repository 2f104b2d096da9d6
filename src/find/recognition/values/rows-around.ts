import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { once } from '../../selectors/once.ts';
import { readNamesakes } from '../element/namesakes.ts';
import { mentions, phrasesOf } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { createPageReader, titleOf } from './describe.ts';

const mostBoxes = 3;
/** Kinds of signs that may be what a row is called by. */
const called: readonly string[] = ['name', 'either', 'rival', 'joint', 'lead'];

/**
 * Rows lie in others, such as "Maths, p. 12" in the homework of Ben. `isIn`: those around an element are called as those around
 * the recorded one were, as far as nothing else tells them. `isToldIn`: and that is all that tells it.
 */
export function createComparisonOfRowsAround(recorded: ElementSelector) {
  const { value_of: of = '', row_linkage: linkage = '', own_row, stands_by } = recorded;
  const [described = ''] = of.split(' < ');
  const [column, place = '', , ...names] = described.split(' > ');
  const [innermost = '', ...outer] = names;
  // Boxes in boxes that say the same are one.
  const isOneOfMany = readNamesakes(recorded).alike > 1;
  const signs = Array.from(linkage.matchAll(/(\w+) (\d+) ([^;]+)/g), ([, kind = '', count, words = '']) => ({
    kind,
    count: Number(count),
    words,
  }));
  const isRowCalled = linkage || own_row?.includes(',') || stands_by;
  /** No other row of its list is called so, but one of another list is. */
  const isSharedName = signs.some(({ count, words }) => count > 0 && innermost.split('; ').includes(words));
  /** What is on in a timetable stands in a cell of its own. */
  const isInCell = column && !/\/td\b/.test(place);
  const needed = [isRowCalled && !isSharedName && !isInCell ? '' : innermost, ...outer];
  const isToldByAll =
    names.filter(Boolean).length > 1 &&
    signs.every(({ kind, words }) => !called.includes(kind) || names.includes(words));
  const page = createPageReader();
  return {
    isIn: isOneOfMany && needed.some(Boolean) ? createComparisonOfNames(needed, page) : () => true,
    isToldIn: isOneOfMany && isToldByAll ? createComparisonOfNames(names, page) : () => false,
  };
}

/** Whether rows around an element are called so, the innermost first. */
export function createComparisonOfNames(
  names: readonly string[],
  page: ReturnType<typeof createPageReader>,
): (element: Element) => boolean {
  return element => {
    const rows = page.rowsAround(element);
    const titles = once(() => page.groups.headsOver(element).map(titleOf));
    // The last one of a list is told by what is around it.
    const gone = Math.max(names.length - rows.length, 0);
    const isCalled = (name: string, at: number) => {
      const level = Math.max(at - gone, 0);
      const row = rows[level];
      if (!row) return !rows.length && isSaidAround(element, name);
      // The value may be the number of another row by now.
      const texts = /\p{L}/u.test(name)
        ? page.phrasesIn(row)
        : page.saidBeside(row, rows[level - 1] ?? element);
      return name
        .split('; ')
        .every(phrase => [texts, page.signsIn(row), titles(row)].some(said => said.includes(phrase)));
    };
    return names.every((name, level) => !name || isCalled(name, level));
  };
}

/** The last one of a list is no row any more, but what names it stands near, and in no other row. */
function isSaidAround(element: Element, name: string): boolean {
  const phrases = name.split('; ').map(splitWords);
  let inside = element;
  for (let level = 0; level < mostBoxes; level++) {
    const box = parentElementOf(inside);
    if (!box || mentions(inside, phrases)) return false;
    const { localName } = membersOf(inside);
    const isRow = (part: Element) =>
      part.localName === localName && mentions(part, phrases) && phrasesOf(part).length > phrases.length;
    if (mentions(box, phrases)) return !Array.from(membersOf(box).children).some(isRow);
    inside = box;
  }
  return false;
}
