import type { ElementSelector } from '../../model/page/index.ts';
import { createCodeComparison } from './element/codes.ts';
import { findRelatives, isNamesake, type Root } from './element/relatives.ts';
import { createRowComparison } from './rows/compare-rows.ts';
import { isSameRow } from './rows/verdict.ts';

/** The only one of its name, in its row if it has one. It may be hidden until the pointer comes to that row. */
export function findOnlyNamesakeEvenHidden(recorded: ElementSelector, root: Root): Element | undefined {
  const namesakes = findRelatives({ ...recorded, visible: 'false' }, root)
    .filter(isNamesake)
    .map(({ element }) => element);
  const compareCodes = createCodeComparison(recorded, namesakes);
  const compareRow = createRowComparison(recorded);
  const [only, another] = namesakes.filter(
    element => !compareCodes(element).changed && isSameRow(compareRow(element)),
  );
  return another ? undefined : only;
}
