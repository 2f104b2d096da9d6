/*
 * Finds an element again by plain selectors, its text or its XPath, either with the one locator
 * that was unique at the time of recording or with whichever still matches first.
 */
import { createXPathFromElement, getElementByXpath } from '../../model/page/dom/index.ts';

/** How scripts name an element, the best way first. */
function describe(element: Element): (() => Element[])[] {
  const { localName } = element;
  const queries = ['data-testid', 'id', 'name', 'aria-label', 'placeholder', 'href'].flatMap(name => {
    const value = element.getAttribute(name);
    // A bare `#` as `href` tells nothing about a link. A button with the id `save` gives
    // `button[id="save"]`.
    return value && value !== '#' ? [`${localName}[${name}="${CSS.escape(value)}"]`] : [];
  });
  const text = element.textContent?.trim();
  const xpath = createXPathFromElement(element);
  const byText = () =>
    [...document.querySelectorAll(localName)].filter(({ textContent }) => textContent?.trim() === text);
  const byPath = () => [getElementByXpath(xpath)].filter(found => found !== null);
  return [
    ...queries.map(query => () => [...document.querySelectorAll(query)]),
    ...(text ? [byText] : []),
    byPath,
  ];
}

/** What the two usual ways give once the page has changed. */
export function recordPlainly(element: Element): Record<'strict' | 'firstFit', () => Element | undefined> {
  const locators = describe(element);
  // The locators run on the page as it is while recording. The XPath is last in the list and steps
  // in where none matches exactly one element.
  const unique = locators.find(locate => locate().length === 1) ?? locators.at(-1)!;
  return {
    // Two matches on the changed page count as none, even if the first would be right.
    strict: () => {
      const [found, another] = unique();
      return another ? undefined : found;
    },
    // A locator without a match gives undefined and is passed over, so the order in `describe`
    // decides.
    firstFit: () => locators.map(locate => locate()[0]).find(Boolean),
  };
}
