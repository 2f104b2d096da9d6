import { type CustomFindDescriptor, type FindDescriptor, FindType, type PrimarySelectors } from '../index.ts';
import { getAllElementsByXpath, getElementByXpath } from './xpath-query.ts';

export interface SelectionTarget {
  find?: Partial<CustomFindDescriptor> | FindDescriptor;
  xPath?: string | null;
}

export function getFirstElementBySelectors(selectors: PrimarySelectors): Element | null | undefined {
  const { css_query, xpath, value } = selectors;
  if (css_query) return document.querySelector(value || css_query);
  return xpath ? getElementByXpath(value || xpath) : undefined;
}

export function getLastElementBySelectors(selectors: PrimarySelectors): Element | null | undefined {
  return selectors.css_query || selectors.xpath ? (selectAll(selectors).at(-1) ?? null) : undefined;
}

/** While the user is still typing the query it may be invalid, which finds nothing. */
export function getAllElementBySelectors(selectors: PrimarySelectors): Element[] {
  try {
    return selectAll(selectors);
  } catch {
    return [];
  }
}

function selectAll({ css_query, xpath, value }: PrimarySelectors): Element[] {
  if (css_query) return [...document.querySelectorAll(value || css_query)];
  return xpath ? getAllElementsByXpath(value || xpath) : [];
}

export function getElementMatchingSelectionTarget(target: SelectionTarget): Element | null | undefined {
  const { find, xPath } = target;
  if (find && 'primarySelectors' in find && find.primarySelectors) {
    const isLast = find.type === FindType.FIND_LAST;
    return (isLast ? getLastElementBySelectors : getFirstElementBySelectors)(find.primarySelectors);
  }
  return xPath ? getElementByXpath(xPath) : undefined;
}
