import { XPATH_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import { ExactXPathMatcher } from '../match/matchers.ts';
import { getSelectorContextNode } from '../match/selector-variants.ts';
import { findRowsOf } from '../recognition/rows/repeated-rows.ts';
import type { PropertyBy } from '../types.ts';
import { Locator } from './locator.ts';
import { xpathBy } from './xpath-locators.ts';

/** Finds the rows that people count in a list. */
export class ListedRowLocator extends Locator {
  constructor() {
    super(XPATH_ATTRIBUTE_DETAILS, new Map([['row_of', by]]), new ExactXPathMatcher());
    this.setLocatorType('ListedRowLocator');
  }
}

const by: PropertyBy = (selector, logger) => {
  const { xpath = '' } = selector;
  const [list] = xpathBy({ ...selector, xpath: xpath.replace(/\/[^/]+$/, '') }, logger) ?? [];
  return findRowsOf(selector, getSelectorContextNode(selector) as ParentNode, list);
};
