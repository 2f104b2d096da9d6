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
  const { row_linkage: linkage, own_row, stands_by } = recorded;
  const { names, heads, signs, isInCell, isOneOfMany } = readRowsAround(recorded);
  const [innermost = '', ...outer] = names;
  const isRowCalled = linkage || own_row?.includes(',') || stands_by;
  /** No other row of its list is called so, but one of another list is. */
  const isSharedName = signs.some(({ count, words }) => count > 0 && innermost.split('; ').includes(words));
  const needed = [isRowCalled && !isSharedName && !isInCell ? '' : innermost, ...outer];
  const isTold = isToldByRowsAround(recorded);
  const page = createPageReader();
  const isUnderHeads = (element: Element) => {
    const now = page.groups.headsOver(element).map(titleOf);
    return heads.every(head => now.includes(head));
  };
  const isAnyNeeded = isOneOfMany && [...needed, ...heads].some(Boolean);
  const [isInNeeded, isInAll] = [needed, names].map(each => createComparisonOfNames(each, page));
  return {
    isIn: (element: Element) => !isAnyNeeded || (isUnderHeads(element) && isInNeeded!(element)),
    isToldIn: (element: Element) => isTold && isUnderHeads(element) && isInAll!(element),
  };
}

/** Whether they say more than one thing of it, and all that is known to tell it. */
export function isToldByRowsAround(recorded: ElementSelector): boolean {
  const { names, heads, signs, isOneOfMany } = readRowsAround(recorded);
  const said = [...names, ...heads].filter(Boolean);
  return (
    isOneOfMany &&
    said.length > 1 &&
    signs.every(({ kind, words }) => !called.includes(kind) || said.includes(words))
  );
}

/** What the innermost of them is called. */
export const namesOfRowsAround = (recorded: ElementSelector): string[] =>
  (readRowsAround(recorded).names[0] ?? '').split('; ').filter(Boolean);

function readRowsAround(recorded: ElementSelector) {
  const { value_of: of = '', row_linkage: linkage = '' } = recorded;
  const [described = '', ...heads] = of.split(' < ');
  const [column, place = '', , ...names] = described.split(' > ');
  const signs = Array.from(linkage.matchAll(/(\w+) (\d+) ([^;]+)/g), ([, kind = '', count, words = '']) => ({
    kind,
    count: Number(count),
    words,
  }));
  return {
    names,
    heads,
    signs,
    /** What is on in a timetable stands in a cell of its own. */
    isInCell: column !== '' && !/\/td\b/.test(place),
    /** Boxes in boxes that say the same are one. */
    isOneOfMany: readNamesakes(recorded).alike > 1,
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
