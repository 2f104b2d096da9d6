import type { MobilePlatformEnum } from '../../api/models/index.ts';
import { countEach } from '../../find/selectors/numbers.ts';
import { once } from '../../find/selectors/once.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import { attributesOf, contentOf } from './element-selector.ts';

/**
 * Saved steps hold no more of a row than earlier versions have recorded: nothing where the element was better known by
 * itself. Tells of an element of this screen whether they would have recorded its row.
 */
export function createEarlierRule(elements: PageSourceElementsMap, platform: MobilePlatformEnum) {
  const all = Object.values(elements);
  const likenessOf = once((element: PageSourceElement): string => {
    const { xpath: _, rect: __, ...attributes } = attributesOf(element, platform);
    return JSON.stringify(attributes);
  });
  const contentIn = once((element: PageSourceElement) => contentOf(element, elements).join('\n'));
  let twins: ReadonlyMap<string, PageSourceElement[]> | undefined;
  let contents: ReadonlyMap<string, number> | undefined;

  return (element: PageSourceElement): boolean => {
    twins ??= Map.groupBy(all, likenessOf);
    const alike = twins.get(likenessOf(element)) ?? [];
    if (alike.length < 2) return false;
    contents ??= countEach(all.map(contentIn));
    return ancestorsOf(element, elements).some((ancestor, distance) => {
      const content = contentIn(ancestor);
      const inside = alike.filter(({ xpath }) => xpath.startsWith(`${ancestor.xpath}/`)).length;
      return content !== '' && inside * contents!.get(content)! * (distance + 2) < alike.length ** 2;
    });
  };
}
