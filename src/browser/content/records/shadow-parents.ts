import {
  createXpathFromPathArrayForShadowDom,
  elementToSelector,
  evaluateShadowParentFindability,
  getPathForElement,
  type ShadowParentEntry,
} from '../../../find/index.ts';
import { isElementInShadowRoot } from '../../../model/page/dom/index.ts';
import { ConfidenceLevel, type ElementSelector } from '../../../model/page/index.ts';

export interface WithElementSelectors {
  elementSelectors?: ElementSelector | ElementSelector[];
  /** The hosts of the shadow roots around the element, outermost first. */
  shadowParents?: ElementSelector[];
  shadowParentsFindingConfidence?: ConfidenceLevel;
}

export const getShadowParentsOf = (element: Element): ShadowParentEntry[] =>
  isElementInShadowRoot(element) ? evaluateShadowParentFindability(element) : [];

/** The way through the shadow roots around an element; inside the innermost one its own path begins anew. */
export function addShadowParentsToEventMessage<Message extends WithElementSelectors>(
  element: Element,
  message: Message,
  shadowParents: readonly ShadowParentEntry[] | undefined,
): Message {
  if (!shadowParents?.length) return message;
  const isUncertain = shadowParents.some(({ confidenceLevel }) => confidenceLevel === ConfidenceLevel.LOW);
  const xpath = createXpathFromPathArrayForShadowDom(getPathForElement(element));
  const { elementSelectors } = message;
  return {
    ...message,
    ...(elementSelectors && {
      elementSelectors: Array.isArray(elementSelectors)
        ? elementSelectors.with(0, { ...elementSelectors[0], xpath })
        : { ...elementSelectors, xpath },
    }),
    shadowParentsFindingConfidence: isUncertain ? ConfidenceLevel.LOW : ConfidenceLevel.HIGH,
    shadowParents: shadowParents.map(host => ({ ...elementToSelector(host.target), xpath: host.xpath })),
  };
}
