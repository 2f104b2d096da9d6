import { has, isSimpleElementSelector, isStandardSelector } from './guards.ts';
import type { ValidatedSelectorOverride } from './overrides.ts';
import type { CookieSelector, ElementSelector, SelectorOverride } from './types.ts';

/** Nothing here calls these: they are for hosts that embed the trainer, and for services that read its tests. */

export function isStandardSelectorAndContext(
  selector: unknown,
): selector is ElementSelector & { currentContextNode: Node } {
  return has(selector, 'currentContextNode');
}

export function isCompositeSelector(selectors: unknown): selectors is ElementSelector[] {
  return Array.isArray(selectors) && selectors.length > 0 && selectors.every(isStandardSelector);
}

export function isXPathSelector(selector: unknown): selector is ElementSelector & { xpath: string } {
  return has(selector, 'xpath');
}

export function isCssSelector(selector: unknown): selector is ElementSelector & { css_query: string } {
  return has(selector, 'css_query');
}

export function isCookieSelector(selector: unknown): selector is CookieSelector & { name: string } {
  return has(selector, 'name');
}

/** For hosts that keep overrides themselves. */
export function isValidatedSelectorOverride(
  override: SelectorOverride | null | undefined,
): override is ValidatedSelectorOverride {
  return (
    isSimpleElementSelector(override?.selector) &&
    override.accepted === true &&
    override.selector_variant_id != null
  );
}
