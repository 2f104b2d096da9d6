import type { MobilePlatformEnum } from '../../../api/models/index.ts';
import { attributesOf, contentOf, selectorFor } from '../../../execution/mobile/element-selector.ts';
import type { MobileElementSelector } from '../../../model/page/index.ts';
import { ancestorsOf, type PageSourceElement, type PageSourceElementsMap } from '../../shared/page-source.ts';

/** An element by itself, or together with one around it that tells it from others like it. */
interface Pairing {
  ancestor?: PageSourceElement;
  score: number;
}

/** What makes elements of a list alike: everything but their place. */
function likenessOf(element: PageSourceElement, platform: MobilePlatformEnum): string {
  const { xpath: _, rect: __, ...attributes } = attributesOf(element, platform);
  return JSON.stringify(attributes);
}

/** The best first. By itself, an element is the better known the fewer others on the screen are like it. */
function findAndScoreElementAndAncestorPairings(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): Pairing[] {
  const own = likenessOf(element, platform);
  const twins = Object.values(elements).filter(other => likenessOf(other, platform) === own);
  const contents = Object.values(elements).map(other => contentOf(other, elements).join('\n'));
  const pairings = ancestorsOf(element, elements).flatMap((ancestor, distance): Pairing[] => {
    const twinsInside = twins.filter(twin => ancestorsOf(twin, elements).includes(ancestor)).length;
    const content = contentOf(ancestor, elements).join('\n');
    if (!content) return [];
    // The row of a list, not the list.
    const alike = contents.filter(other => other === content).length;
    return [{ ancestor, score: 1 / twinsInside / alike / (distance + 2) }];
  });
  const alone: Pairing = { score: 1 / twins.length ** 2 };
  return [alone, ...pairings].sort((a, b) => b.score - a.score);
}

const getInitialTargetedElementSelector = (
  ancestor: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector =>
  selectorFor({ ...attributesOf(ancestor, platform), content: contentOf(ancestor, elements) }, platform);

/** Nothing for an element that is known well enough by itself. */
export function getHighestScoreAncestorSelector(
  element: PageSourceElement,
  elements: PageSourceElementsMap,
  platform: MobilePlatformEnum,
): MobileElementSelector | undefined {
  const [best] = findAndScoreElementAndAncestorPairings(element, elements, platform);
  return best?.ancestor && getInitialTargetedElementSelector(best.ancestor, elements, platform);
}
