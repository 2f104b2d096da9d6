import { computeXPathDepth, elementIsNotVisibleOrDisplayed } from './geometry.ts';
import type { PageSourceElement, PageSourceElementsMap } from './page-source.ts';

const areaOf = ({ width, height }: PageSourceElement): number => width * height;
const hasWords = ({ text, label, name, 'content-desc': description }: PageSourceElement): boolean =>
  Boolean(text || label || name || description);

/** The smallest first. Of two that fill the same place, people mean the one with words on it, and then the inner one. */
export const bySize = (a: PageSourceElement, b: PageSourceElement): number =>
  areaOf(a) - areaOf(b) ||
  Number(hasWords(b)) - Number(hasWords(a)) ||
  computeXPathDepth(b) - computeXPathDepth(a);

/** All that lies at a point of the screen, in the device's unit. */
export const elementsAt = (
  elements: PageSourceElementsMap,
  at: { x: number; y: number },
): PageSourceElement[] =>
  Object.values(elements)
    .filter(
      element =>
        !elementIsNotVisibleOrDisplayed(element) &&
        at.x >= element.x &&
        at.x <= element.x + element.width &&
        at.y >= element.y &&
        at.y <= element.y + element.height,
    )
    .sort(bySize);
