import type { ElementSelector } from '../../model/page/index.ts';
import { createCodeComparison } from './codes.ts';
import { findRelatives, isNamesake, type Root } from './relatives.ts';
import { isSameRow } from './row-comparison.ts';
import { createRowComparison } from './rows.ts';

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
