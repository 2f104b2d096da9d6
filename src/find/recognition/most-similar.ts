import { parentElementOf } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import { once } from '../selectors/once.ts';
import { findRow } from './find-row.ts';
import { createNameReader } from './listed-names.ts';
import { findAlike, type Root } from './relatives.ts';
import { createListReader } from './row-lists.ts';
import { phrasesOf, textsIn } from './row-texts.ts';
import { isRowCalled } from './rows.ts';
import { compareSurroundings } from './surroundings.ts';
import { splitWords } from './words.ts';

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
  const list = createListReader(once((each: Element) => phrasesOf(each)))(row);
  const name = createNameReader(list)(row, text => element.contains(text))
    .at(-1)
    ?.join(' ');
  return Array.from(textsIn(row), ({ data }) => data.trim()).find(
    text => splitWords(text).join(' ') === name,
  );
}
