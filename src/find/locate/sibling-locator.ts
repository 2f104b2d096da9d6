/*
 * Turns the xpath of one recorded row into that of its list, and proposes the list's children of
 * the recorded tag.
 */
import { XPATH_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { ExactXPathMatcher } from '../match/matchers.ts';
import { childrenOfTag } from '../recognition/rows/lists.ts';
import type { PropertyBy } from '../types.ts';
import { Locator } from './locator.ts';
import { xpathBy } from './xpath-locators.ts';

/** Finds the rows of a list that have nothing in common but the list. */
export class SiblingLocator extends Locator {
  constructor() {
    super(XPATH_ATTRIBUTE_DETAILS, new Map([['xpath', by]]), new ExactXPathMatcher(), undefined, true);
    this.setLocatorType('SiblingLocator');
  }
}

const by: PropertyBy = (selector, logger) => {
  const { xpath = '', tag_name = '' } = selector;
  // Cuts off the last step, so `//ul[1]/li[3]` becomes `//ul[1]`. Only the first match counts;
  // without one the result is undefined.
  const [list] = xpathBy({ ...selector, xpath: xpath.replace(/\/[^/]+$/, '') }, logger) ?? [];
  return list && childrenOfTag(list, tag_name);
};
