import type { PrimarySelectors } from '../index.ts';
import { getAllElementsByXpath, getElementByXpath } from './xpath-query.ts';

/** For hosts that carry out finds in a page themselves, like the next two. */
export function getFirstElementBySelectors(selectors: PrimarySelectors): Element | null | undefined {
  const { css_query, xpath, value } = selectors;
  if (css_query) return document.querySelector(value || css_query);
  return xpath ? getElementByXpath(value || xpath) : undefined;
}

export function getLastElementBySelectors(selectors: PrimarySelectors): Element | null | undefined {
  return selectors.css_query || selectors.xpath ? (findAllByQuery(selectors).at(-1) ?? null) : undefined;
}

/** While the user is still typing the query it may be invalid, which finds nothing. */
export function getAllElementBySelectors(selectors: PrimarySelectors): Element[] {
  try {
    return findAllByQuery(selectors);
  } catch {
    return [];
  }
}

/** Everything that a query of the user's own finds. An invalid one throws. */
export function findAllByQuery({ css_query, xpath, value }: PrimarySelectors): Element[] {
  if (css_query) return [...document.querySelectorAll(value || css_query)];
  return xpath ? getAllElementsByXpath(value || xpath) : [];
}
