import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import { attributesOf, contentOf, selectorFor } from '../../../execution/mobile/element-selector.ts';
import { createRowReader } from '../../../execution/mobile/rows.ts';
import type { MobileElementSelector } from '../../../model/page/index.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';

/** The row by which people tell the element from others; nothing for one that is known well enough by itself. */
export function getHighestScoreAncestorSelector(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector | undefined {
  const row = createRowReader(elements).ownRowOf(element);
  if (!row) return undefined;
  const attributes = attributesOf(row.element, platform);
  return selectorFor(
    { ...attributes, content: contentOf(row.element, elements), called: row.name },
    platform,
  );
}
