/*
 * Sorts unknown values into the kinds of finds by looking at which fields are present and, for
 * mobile finds, at the find type and the selector. The kinds are not all exclusive: a find in a
 * web view is also a mobile element find, so the order in which a caller asks matters.
 */
import { isMobileElementSelector } from '../selectors/guards.ts';
import { fieldsOf } from '../variables/value-functions.ts';
import { isCustomFindType, isFindElementType } from './find-type.ts';
import type {
  CustomFindDescriptor,
  EmailFindDescriptor,
  FindOneDescriptor,
  MobileFindCustomDescriptor,
  MobileFindDescriptor,
  MobileFindElementDescriptor,
  MobileFindSpecification,
  WebViewFindElementDescriptor,
} from './types.ts';

/** Kinds of finds carry no common tag: they are told apart by the fields that they have. */

export function isFindOneDescriptor(value: unknown): value is FindOneDescriptor {
  const { foundElementSelectors, selector } = fieldsOf(value);
  // Null counts as absent, but an empty list of found elements does not: {selector: {},
  // foundElementSelectors: []} is refused.
  return foundElementSelectors == null && selector != null;
}

export function isCustomFindDescriptor(value: unknown): value is CustomFindDescriptor {
  return fieldsOf(value).primarySelectors != null;
}

export function isEmailFindDescriptor(value: unknown): value is EmailFindDescriptor {
  const { type, emailSelector } = fieldsOf(value);
  return type === 'email' && emailSelector != null;
}

export function isMobileFindSpecification(value: unknown): value is MobileFindSpecification {
  return isMobileElementSelector(fieldsOf(value).selector);
}

export function isMobileFindElementDescriptor(value: unknown): value is MobileFindElementDescriptor {
  const { findType, findTarget } = fieldsOf(value);
  // The mobile selector sits one level down, in findTarget. Types outside the element finds, such
  // as "find_tab", are refused even with a proper target.
  return isFindElementType(findType) && isMobileElementSelector(fieldsOf(findTarget).selector);
}

export function isMobileFindCustomDescriptor(value: unknown): value is MobileFindCustomDescriptor {
  // The found elements may be a list or a single selector. Of a list only the first entry is
  // examined, so an empty one fails. The xpath is expected on findTarget itself, not in a
  // selector.
  const { findType, findTarget, foundElementSelectors: found } = fieldsOf(value);
  return (
    !!fieldsOf(findTarget).xpath &&
    isCustomFindType(findType) &&
    isMobileElementSelector(Array.isArray(found) ? found[0] : found)
  );
}

export function isWebViewFindElementDescriptor(value: unknown): value is WebViewFindElementDescriptor {
  // Whatever passes here also passes isMobileFindElementDescriptor, so code that treats the two
  // differently has to ask for the web view first.
  return fieldsOf(value).webView != null && isMobileFindElementDescriptor(value);
}

export function isMobileFindDescriptor(value: unknown): value is MobileFindDescriptor {
  return isMobileFindElementDescriptor(value) || isMobileFindCustomDescriptor(value);
}
