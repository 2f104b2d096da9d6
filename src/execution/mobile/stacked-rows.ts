import { isMeasure, nameOfRow } from '../../find/recognition/row-names.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { contentOf } from './element-selector.ts';
import { type FlatRow, isLabel } from './flat-rows.ts';
import { idOf, isSmaller, wordsOf } from './row-texts.ts';
import { isState } from './states.ts';

/** A row of parts that stand one below the other, with nothing around them: a name, a price, "Buy", and again. */
export interface StackedRow extends FlatRow {
  /** What each of its parts is. */
  parts: readonly string[];
}

/** A button may lie in a box of its own, and its words in another. */
const mostLevels = 3;

const siblingsOf = ({ vornMetadata: { parentId } }: PageSourceElement, elements: PageSourceElementsMap) =>
  parentId === undefined ? [] : elements[parentId]!.vornMetadata.childrenIds.map(id => elements[id]!);

/** Labels say something else in each row, buttons the same. */
const kindOf = (part: PageSourceElement, elements: PageSourceElementsMap): string =>
  [part.type, idOf(part), ...(isLabel(part) ? [] : contentOf(part, elements))].join(' ');

/** After how many parts the same kinds come again, and where that begins, around one of them. */
function periodAround(kinds: readonly string[], at: number): { start: number; length: number } | undefined {
  for (let length = 2; length <= kinds.length / 2; length++) {
    const comesAgain = (index: number) => index >= 0 && kinds[index] === kinds[index + length];
    let start = Math.min(at, kinds.length - 1 - length);
    if (!comesAgain(start)) continue;
    let end = start;
    while (comesAgain(start - 1)) start--;
    while (comesAgain(end + 1)) end++;
    // All parts of the first row have come again.
    if (end - start + 1 < length || at > end + length) continue;
    return { start: start + Math.floor((at - start) / length) * length, length };
  }
  return undefined;
}

export function stackedRowOf(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
): StackedRow | undefined {
  for (const part of [element, ...ancestorsOf(element, elements)].slice(0, mostLevels)) {
    const siblings = siblingsOf(part, elements);
    const kinds = siblings.map(each => kindOf(each, elements));
    const index = siblings.findIndex(({ xpath }) => xpath === part.xpath);
    const period = periodAround(kinds, index);
    if (!period) continue;
    const row = siblings.slice(period.start, period.start + period.length);
    const isLine = row.every(({ y, height }) => y < row[0]!.y + row[0]!.height && row[0]!.y < y + height);
    const called = nameOf(row.filter(isLabel), siblings.filter(isLabel).map(wordsOf));
    if (isLine || !called.length || (isLabel(part) && called.includes(wordsOf(part)))) return undefined;
    const parts = kinds.slice(period.start, period.start + period.length);
    return { called, at: index - period.start, isListed: true, parts };
  }
  return undefined;
}

function nameOf(labels: readonly PageSourceElement[], all: readonly string[]): string[] {
  const own = labels.filter(label => all.filter(text => text === wordsOf(label)).length === 1);
  const names = own.filter(label => !isMeasure(wordsOf(label)) && !isState(wordsOf(label)));
  const [first] = names;
  if (!first) return nameOfRow(own.map(wordsOf));
  return names.filter(({ height }) => !isSmaller(height, first.height)).map(wordsOf);
}

export function compareStackedRow(
  { called, at, parts }: StackedRow,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
) {
  const rows = [element, ...ancestorsOf(element, elements)].slice(0, mostLevels).map(part => {
    const siblings = siblingsOf(part, elements);
    const start = siblings.findIndex(({ xpath }) => xpath === part.xpath) - at;
    return start < 0 ? [] : siblings.slice(start, start + parts.length);
  });
  const row = rows.find(
    each =>
      each.length === parts.length && each.every((part, index) => kindOf(part, elements) === parts[index]),
  );
  const said = (row ?? []).filter(isLabel).map(wordsOf);
  return { said, isNamed: row !== undefined && called.every(text => said.includes(text)), isInPlace: true };
}
