import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import { attributesOf, contentOf, selectorFor } from '../../../execution/mobile/element-selector.ts';
import { createRowReader } from '../../../execution/mobile/rows.ts';
import type { MobileElementSelector } from '../../../model/page/index.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';

/**
 * The row by which people tell the element; nothing for one that is known well enough by itself. What had no likes may get
 * some: it is then told by what stood with it.
 */
export function getHighestScoreAncestorSelector(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector | undefined {
  const rows = createRowReader(elements);
  const own = rows.ownRowOf(element);
  const row = own ?? (rows.nameSaidBy(element) ? undefined : rows.rowAround(element));
  if (!row) return undefined;
  const attributes = attributesOf(row.element, platform);
  const content = contentOf(row.element, elements);
  const called = { called: row.name, ...alsoSaid(row.others), ...(!own && { wasAlone: true }) };
  return selectorFor({ ...attributes, content, ...called }, platform);
}

/** What may be a row's name as well as what is taken for it. */
export const alsoSaid = (others: readonly string[]) => (others.length ? { alsoSaid: others } : {});
