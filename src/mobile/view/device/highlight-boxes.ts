import { hasWords, isBarePart } from '../../shared/bare-parts.ts';
import { withoutCovered } from '../../shared/covered.ts';
import {
  computeLocationValuesFromParsedElement,
  computeXPathDepth,
  type ElementScreenBox,
} from '../../shared/geometry.ts';
import type { PageSourceElement, PageSourceElementsMap } from '../../shared/page-source.ts';
import type { Size } from '../../shared/state.ts';
import {
  MOBILE_TEXT_FIELD_TYPES,
  MOBILE_WEBVIEW_TYPES,
  OverlayHighlightType,
} from '../../shared/vocabulary.ts';

/** An element of the app where the mirrored screen shows it. */
export interface HighlightBox {
  id: string;
  element: PageSourceElement;
  place: ElementScreenBox;
}

/** How the screen is shown, and how the device measures. */
interface Projection {
  shown: Size;
  /** Of the screenshot, in pixels. */
  natural: Size;
  /** Pixels of the screenshot for each unit of the device. */
  scaleFactor: number;
  showsOutOfBounds: boolean;
}

const isOffered: Record<OverlayHighlightType, (type: string) => boolean> = {
  [OverlayHighlightType.All]: () => true,
  [OverlayHighlightType.TextFields]: type => MOBILE_TEXT_FIELD_TYPES.includes(type),
  [OverlayHighlightType.WebViews]: type => MOBILE_WEBVIEW_TYPES.includes(type),
  [OverlayHighlightType.Visual]: () => false,
};

export function boxesOf(
  elements: PageSourceElementsMap,
  { shown, natural, scaleFactor, showsOutOfBounds }: Projection,
  highlightType: OverlayHighlightType,
): HighlightBox[] {
  if (!natural.width) return [];
  const ratio = shown.width / natural.width;
  return Object.entries(elements).flatMap(([id, element]) => {
    if (!isOffered[highlightType](element.type) || isBarePart(element, elements)) return [];
    const place = computeLocationValuesFromParsedElement(
      element,
      ratio,
      shown,
      showsOutOfBounds,
      scaleFactor,
    );
    return place?.width && place.height ? [{ id, element, place }] : [];
  });
}

const areaOf = ({ width, height }: PageSourceElement): number => width * height;

/** Of two that fill the same place, people mean the one with words on it, and then the inner one. */
const bySize = ({ element: a }: HighlightBox, { element: b }: HighlightBox): number =>
  areaOf(a) - areaOf(b) ||
  Number(hasWords(b)) - Number(hasWords(a)) ||
  computeXPathDepth(b) - computeXPathDepth(a);

/** What lies under a point of the mirrored screen: the smallest first, and last what something else covers there. */
export function boxesUnder(
  boxes: readonly HighlightBox[],
  elements: PageSourceElementsMap,
  { x, y }: { x: number; y: number },
): HighlightBox[] {
  const under = boxes.filter(({ place: { left, top, width, height } }) => {
    const isBeside = x < left || x > left + width;
    return !isBeside && y >= top && y <= top + height;
  });
  const seen = withoutCovered(
    under.map(({ element }) => element),
    elements,
  );
  const isCovered = ({ element }: HighlightBox) => Number(!seen.includes(element));
  return under.sort((a, b) => isCovered(a) - isCovered(b) || bySize(a, b));
}
