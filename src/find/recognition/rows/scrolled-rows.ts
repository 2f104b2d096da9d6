import { textIn } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { namesOfRowsAround } from '../values/rows-around.ts';
import { textsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { createRowComparison, namesOfRow } from './compare-rows.ts';
import { toSaying } from './sayings.ts';

/**
 * Finds an entry of a list by its row, such as an empty cell or one of many "Delete", as soon as the list holds that row.
 * Nothing where none was named.
 */
export function createSearchByRow(
  recorded: ElementSelector,
): ((list: Element) => Element | undefined) | undefined {
  const own = namesOfRow(recorded).map(toSaying);
  const names = (own.length ? own : namesOfRowsAround(recorded)).filter(Boolean);
  if (!names.length) return undefined;
  const wordsOf = (text = '') => splitWords(text).join(' ');
  const wanted = wordsOf(recorded.text);
  return list => {
    const said = new Set(Array.from(textsIn(document.body), ({ data }) => toSaying(splitWords(data))));
    if (!names.every(name => said.has(name))) return undefined;
    const compare = createRowComparison(recorded);
    return Array.from(list.querySelectorAll(recorded.tag_name!)).find(
      each => wordsOf(textIn(each)) === wanted && !['gone', 'other'].includes(compare(each)),
    );
  };
}
