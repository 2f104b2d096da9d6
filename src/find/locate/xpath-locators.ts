/*
 * Finds one element by its XPath, from the document's root or from the context node that the
 * selector gives. Each locator hands its base class the attribute details, a map from selector key
 * to query function, and a matcher. A query reads the path for its key, uses the shadow DOM helper
 * when the context lies in a shadow root and otherwise evaluates the path at the context node. It
 * returns an array of one element, or undefined when there is no path or no element.
 */
import { getElementByXpath } from '../../model/page/dom/index.ts';
import { getEffectiveSelectorValue } from '../../model/page/index.ts';
import { RELATIVE_XPATH_ATTRIBUTE_DETAILS, XPATH_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { ExactXPathMatcher, RelativeXPathMatcher } from '../match/matchers.ts';
import { getSelectorContextNode } from '../match/selector-variants.ts';
import type { PropertyBy } from '../types.ts';
import { Locator } from './locator.ts';
import { withoutDomErrors } from './query-errors.ts';
import { getXpathInShadowRoot, isCurrentContextInShadowRoot } from './shadow-dom.ts';

export class XpathLocator extends Locator {
  constructor() {
    // The map's key has to equal the selectorKey in the attribute details. xpathBy is a const
    // declared further down, so an instance can be made only after this module has finished
    // loading.
    super(XPATH_ATTRIBUTE_DETAILS, new Map([['xpath', xpathBy]]), new ExactXPathMatcher());
    this.setLocatorType('XpathLocator');
  }
}

/** Finds the element by its path from the ancestor that the find runs in. */
export class RelativeXpathLocator extends Locator {
  constructor() {
    const queries = new Map([['relative_xpath', relativeXpathBy]]);
    super(RELATIVE_XPATH_ATTRIBUTE_DETAILS, queries, new RelativeXPathMatcher());
    this.setLocatorType('RelativeXpathLocator');
  }
}

export const xpathBy: PropertyBy = (selector, logger, preferences) => {
  const xpath = getEffectiveSelectorValue('xpath', selector, preferences);
  if (!xpath) return undefined;
  const element = withoutDomErrors('XPathLocator', 'xpathBy', logger, () => {
    if (isCurrentContextInShadowRoot(selector, logger)) return getXpathInShadowRoot(selector, xpath, logger);
    const contextNode = getSelectorContextNode(selector);
    if (contextNode === document) return getElementByXpath(fromRoot(xpath), contextNode, false);
    // A path that begins with a slash starts at the document even if a context node is given. The
    // dot keeps it below that node: `//div[2]` becomes `.//div[2]`.
    return getElementByXpath(xpath.startsWith('.') ? xpath : `.${xpath}`, contextNode, false);
  });
  return element ? [element] : undefined;
};

const relativeXpathBy: PropertyBy = (selector, logger, preferences) => {
  const xpath = getEffectiveSelectorValue('relative_xpath', selector, preferences);
  if (!xpath) return undefined;
  const element = withoutDomErrors('RelativeXpathLocator', 'relativeXpathBy', logger, () =>
    isCurrentContextInShadowRoot(selector, logger)
      ? getXpathInShadowRoot(selector, xpath, logger)
      : getElementByXpath(xpath, getSelectorContextNode(selector), false),
  );
  return element ? [element] : undefined;
};

/** Recorded paths begin anywhere with the page's root; said plainly, nobody looks for it in the whole page. */
function fromRoot(xpath: string): string {
  // `//html[1]/body[1]` becomes `/html[1]/body[1]`, while `//div[3]` stays as it is.
  return xpath.replace(/^\/\/html\[1\]/, '/html[1]');
}
