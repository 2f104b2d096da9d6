import { parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import { findAlike, type Root } from './element/relatives.ts';
import { compareSurroundings } from './element/surroundings.ts';
import { isRowCalled } from './rows/compare-rows.ts';
import { findRow } from './rows/find-row.ts';
import { createListReader } from './rows/lists.ts';
import { createNameReader } from './rows/names-in-lists.ts';
import { createRowReader } from './rows/split-rows.ts';
import { textsIn } from './words/texts.ts';
import { splitWords } from './words/words.ts';

export interface SimilarElement {
  selector: ElementSelector;
  /** What its row is called, where the recorded one is known by its row. */
  row?: string;
}

/** Not the recorded element, but what people would take a look at when that has gone. */
export function findMostSimilar(recorded: ElementSelector, root: Root): SimilarElement | undefined {
  const alike = findAlike(recorded, root);
  const { text_before: before = '', text_after: after = '' } = recorded;
  const around = compareSurroundings(
    { before, after },
    alike.map(({ element }) => element),
  );
  const rated = alike.map(({ element, likeness = 1 }) => ({
    element,
    rating: likeness + (around.get(element) ?? 0),
  }));
  const [best] = rated.toSorted((a, b) => b.rating - a.rating);
  if (!best) return undefined;
  const row = isRowCalled(recorded) ? titleOfRow(best.element) : undefined;
  return { selector: elementToSelector(best.element, undefined, '', false), ...(row && { row }) };
}

function titleOfRow(element: Element): string | undefined {
  const row = findRow(parentElementOf(element));
  if (!row) return undefined;
  const list = createListReader(createRowReader())(row);
  const name = createNameReader(list)(row, text => element.contains(text))
    .at(-1)
    ?.join(' ');
  return Array.from(textsIn(row), ({ data }) => data.trim()).find(
    text => splitWords(text).join(' ') === name,
  );
}
