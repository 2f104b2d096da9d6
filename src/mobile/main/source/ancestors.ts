import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import { placeIn, type RowSigns } from '../../../execution/mobile/compare-row.ts';
import { attributesOf, contentOf, selectorFor } from '../../../execution/mobile/element-selector.ts';
import { createRowReader, type ScreenRow } from '../../../execution/mobile/rows.ts';
import type { MobileElementSelector } from '../../../model/page/index.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';

/** What a step keeps of the row by which people tell its element. */
export const signsOf = ({
  name,
  others,
  isAnyNeeded,
  taken,
  namesakes,
  isToldByState,
  isListed,
  outer,
}: ScreenRow): RowSigns => ({
  called: name,
  ...(others.length && { alsoSaid: others }),
  ...(isAnyNeeded && { isAnyNeeded }),
  ...(taken && { taken }),
  ...(isToldByState && { namesakes }),
  ...(!isListed && { wasAlone: true }),
  ...(outer && { ancestor: { ...signsOf(outer), ...(outer.isSpare && { isSpare: true }) } }),
});

/**
 * The row by which people tell the element; nothing for one that says its name itself. What had no likes may get some: it is
 * then told by what stood with it.
 */
export function getHighestScoreAncestorSelector(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector | undefined {
  const rows = createRowReader(elements);
  const row = rows.rowOf(rows.here(element));
  if (!row || rows.saysName(element, row)) return undefined;
  const { parts } = row;
  const place = parts.length > 1 && { place: placeIn(parts, element) };
  const content = parts.flatMap(part => contentOf(part, elements));
  const likes = !rows.textsIn([element]).length && { likes: rows.countLikes(parts, element) };
  return selectorFor(
    { ...attributesOf(parts[0]!, platform), content, ...signsOf(row), ...place, ...likes },
    platform,
  );
}
