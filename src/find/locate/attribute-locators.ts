/*
 * Turns recorded attribute values of an element into queries on the page, one locator class for
 * each way of asking. Most attributes become a CSS selector made of tag and attribute, while
 * `href` and `src` are first narrowed down by CSS and then compared in code. The queries go to the
 * base class in a map keyed by selector property, mostly wrapped by `byWrapper` so that they know
 * the locator's own tag limit. A query may answer undefined, which is kept apart from an empty
 * list. The last class cannot search at all and throws when it is asked to.
 */
import {
  compareStrings,
  type ElementSelector,
  getComparator,
  getComparatorForAttribute,
  getEffectiveSelectorValue,
  getEffectiveValue,
  PropertyComparator,
} from '../../model/page/index.ts';
import {
  CLASS_ATTRIBUTE_DETAILS,
  HREF_ATTRIBUTE_DETAILS,
  ID_ATTRIBUTE_DETAILS,
  SRC_ATTRIBUTE_DETAILS,
  TAG_NAME_ATTRIBUTE_DETAILS,
} from '../match/attribute-details.ts';
import { ClassMatcher } from '../match/class-matcher.ts';
import type { AttributeDetails, FindLog, PropertyBy, PropertyPreferences } from '../types.ts';
import { createCssForAttribute, createCssForTag, cssBy, idBy, queryAll } from './css-queries.ts';
import { Locator } from './locator.ts';

export const ANY_COMPARATOR = Object.values(PropertyComparator);

/** A query that asks for the recorded tag as its locator does, unless it is told otherwise. */
export function byWrapper(query: PropertyBy, defaultLimitByTag: boolean): PropertyBy {
  // The default steps in only for undefined; a caller that passes false explicitly keeps false.
  return (selector, logger, preferences, limitByTag = defaultLimitByTag) =>
    query(selector, logger, preferences, limitByTag);
}

/** Finds elements by an attribute in their markup. */
export class AttributeAndTagTypeLocator extends Locator {
  constructor(
    attributeDetails: AttributeDetails,
    locatorType = 'AttributeAndTagTypeLocator',
    limitByTag = true,
  ) {
    const { selectorKey, attributeName, attributeCanonicalId } = attributeDetails;
    // The key says where the value lies in the selector, which can differ from the attribute's
    // name in the markup; the latter is what `toCss` asks for.
    const key = selectorKey ?? attributeName ?? attributeCanonicalId;
    const by: PropertyBy = (selector, _logger, preferences, withTag) =>
      cssBy(selector, toCss(attributeDetails, selector, preferences, withTag));
    // Classes get a matcher of their own. The details are compared by identity, so an equal copy
    // of the class details would go without it.
    super(
      attributeDetails,
      new Map([[key, byWrapper(by, limitByTag)]]),
      attributeDetails === CLASS_ATTRIBUTE_DETAILS ? new ClassMatcher() : undefined,
      ANY_COMPARATOR,
      limitByTag,
    );
    this.setLocatorType(locatorType);
  }

  /**
   * Gives the CSS text without running it, or undefined when the selector cannot be located by
   * this attribute or has no value for it.
   */
  getCssComplete(
    selector: ElementSelector,
    preferences?: PropertyPreferences,
    limitByTag = true,
  ): string | undefined {
    if (!this.canLocateBy(selector, preferences)) return undefined;
    return toCss(this.attributeDetails, selector, preferences, limitByTag);
  }

  /** The page counts without handing its elements out. */
  override countLocatedInDom(
    selector: ElementSelector,
    limitByTag: boolean,
    _logger: FindLog,
    preferences?: PropertyPreferences,
  ): number {
    // No CSS counts as 0. The number is that of the bare query, before any filtering of elements.
    const css = this.getCssComplete(selector, preferences, limitByTag);
    return css ? queryAll(selector, css).length : 0;
  }
}

/** For example `input[name='email']`. */
function toCss(
  details: AttributeDetails,
  selector: ElementSelector,
  preferences?: PropertyPreferences,
  limitByTag = true,
): string | undefined {
  const value = getEffectiveValue(details, selector, preferences);
  // Without a value there is nothing to compare, so no query is made rather than one for an empty
  // attribute.
  if (!value) return undefined;
  const name = details.attributeName ?? details.attributeCanonicalId;
  const comparator = getComparatorForAttribute(details, preferences);
  // The tag part has to come first, as in `input` followed by `[name='email']`; an attribute part
  // cannot stand before a type selector.
  return createCssForTag(selector, limitByTag) + createCssForAttribute(name, value, comparator);
}

export class IdLocator extends Locator {
  constructor(limitByTag = true) {
    super(ID_ATTRIBUTE_DETAILS, new Map([['id', byWrapper(idBy, limitByTag)]]), undefined, ANY_COMPARATOR);
    this.setLocatorType('IdLocator');
  }
}

/** Finds links by the whole address that they lead to. */
export class HrefLocator extends Locator {
  constructor(limitByTag = true) {
    const by = byWrapper(HrefLocator.by, limitByTag);
    super(HREF_ATTRIBUTE_DETAILS, new Map([['href', by]]), undefined, ANY_COMPARATOR, limitByTag);
    this.setLocatorType('HrefLocator');
  }

  /**
   * With the tag limit on, only HTML anchors are kept, so other elements that carry an `href`,
   * such as `area` or `link`, drop out even if theirs was the recorded tag. An undefined answer is
   * passed on as it is.
   */
  static readonly by: PropertyBy = (selector, _logger, preferences, limitByTag = true) =>
    byAddress('href', selector, preferences, limitByTag)?.filter(
      element => !limitByTag || element instanceof HTMLAnchorElement,
    );
}

/** Finds images and frames by the whole address of what they show. */
export class SrcLocator extends Locator {
  constructor(limitByTag = true) {
    const by: PropertyBy = (selector, _logger, preferences, withTag = true) =>
      byAddress('src', selector, preferences, withTag);
    const queries = new Map([['src', byWrapper(by, limitByTag)]]);
    super(SRC_ATTRIBUTE_DETAILS, queries, undefined, ANY_COMPARATOR, limitByTag);
    this.setLocatorType('AttributeAndTagTypeLocator');
  }
}

/** Whole addresses are recorded; pages mostly write the end of them. */
function byAddress(
  key: 'href' | 'src',
  selector: ElementSelector,
  preferences: PropertyPreferences | undefined,
  limitByTag: boolean,
): Element[] | undefined {
  // A limit to a tag that was not recorded can match nothing, hence an empty list.
  if (limitByTag && !selector.tag_name) return [];
  const expected = getEffectiveSelectorValue(key, selector, preferences);
  const comparator = getComparator(key, preferences);
  // CSS sees the address only as it is written, so it merely asks for the presence of the
  // attribute. The comparison happens in the filter, on the address as the browser resolves it.
  return cssBy(selector, `${createCssForTag(selector, limitByTag)}[${key}]`)?.filter(element => {
    // For a link written as `cart.html` the property holds the full address. Elements without such
    // a property answer with their markup, and in SVG `href` is an object, which the check for a
    // string drops.
    const address = key in element ? Reflect.get(element, key) : element.getAttribute(key);
    return typeof address === 'string' && compareStrings(expected, address, comparator);
  });
}

/** Finds elements by their tag alone; a tag that is common in the page says nothing. */
export class AnyByTagTypeLocator extends Locator {
  /**
   * With the default of 2, two matching elements are returned, but three give undefined. A maximum
   * of 0 switches the limit off.
   */
  constructor(maxElements = 2, locatorType = 'AnyByTagTypeLocator') {
    const by: PropertyBy = selector => {
      if (!selector.tag_name) return undefined;
      // Escaping keeps tag names with characters such as a colon or a dot from being read as CSS
      // syntax.
      const elements = queryAll(selector, CSS.escape(selector.tag_name));
      return maxElements && elements.length > maxElements ? undefined : [...elements];
    };
    super(TAG_NAME_ATTRIBUTE_DETAILS, new Map([['tag_name', by]]));
    this.setLocatorType(locatorType);
  }
}

/** Stands for a recorded value that the page cannot be asked for; it serves through its matcher alone. */
export class SelectorMatchingLocator extends Locator {
  /**
   * Of several keys only the first is registered, so the list must not be empty. Its query answers
   * undefined whatever the selector says.
   */
  constructor(attributeDetails: AttributeDetails, keys: string | readonly string[]) {
    const key = typeof keys === 'string' ? keys : keys[0]!;
    super(attributeDetails, new Map([[key, () => undefined]]));
  }

  override getLocatorId(): never {
    throw isOnlyMatcher();
  }

  override setLocatorType(): never {
    throw isOnlyMatcher();
  }

  override locateBase(): never {
    throw isOnlyMatcher();
  }

  override locateNoWait(): never {
    throw isOnlyMatcher();
  }

  /**
   * Being async, this one rejects its promise, whereas the methods above throw on the spot.
   */
  override async locate(): Promise<never> {
    throw isOnlyMatcher();
  }
}

function isOnlyMatcher(): Error {
  return new Error('This locator is only a matcher');
}
