import { isEmailSelector, isMobileElementSelector, isStandardSelector } from '../selectors/guards.ts';
import { isNestableElement } from '../text/template-patterns.ts';
import { fieldsOf } from '../variables/value-functions.ts';
import { isCustomFindType, isFindElementType } from './find-type.ts';
import type {
  CustomFindDescriptor,
  EmailFindDescriptor,
  FindDescriptor,
  FindElementDescriptor,
  FindOneDescriptor,
  FindOptions,
  MobileFindCustomDescriptor,
  MobileFindDescriptor,
  MobileFindElementDescriptor,
  MobileFindSpecification,
  NormalizedFindEmailDescriptor,
  ViewportFindDescriptor,
  WebViewFindElementDescriptor,
} from './types.ts';

/**
 * Kinds of finds carry no common tag: they are told apart by the fields that they have. Those without a caller here are
 * for hosts that read stored finds.
 */

export function isFindOptions(value: unknown): value is FindOptions {
  const { waitUntil } = fieldsOf(value);
  return isNestableElement(value) && (waitUntil == null || waitUntil.timeoutSeconds != null);
}

export function isFindElementDescriptor(value: unknown): value is FindElementDescriptor {
  return isFindElementType(fieldsOf(value).findType);
}

export function isFindCustomDescriptor(value: unknown): value is FindElementDescriptor {
  return isCustomFindType(fieldsOf(value).findType);
}

export function isNormalizedFindDescriptor(value: unknown): value is FindDescriptor {
  return isStandardSelector(fieldsOf(value).selector);
}

export function isNormalizedFindEmailDescriptor(value: unknown): value is NormalizedFindEmailDescriptor {
  return isEmailSelector(fieldsOf(value).selector);
}

export function isViewportFindDescriptor(value: unknown): value is ViewportFindDescriptor {
  return fieldsOf(value).type === 'viewport';
}

export function isFindOneDescriptor(value: unknown): value is FindOneDescriptor {
  const { foundElementSelectors, selector } = fieldsOf(value);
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
  return isFindElementType(findType) && isMobileElementSelector(fieldsOf(findTarget).selector);
}

export function isMobileFindCustomDescriptor(value: unknown): value is MobileFindCustomDescriptor {
  const { findType, findTarget, foundElementSelectors: found } = fieldsOf(value);
  return (
    !!fieldsOf(findTarget).xpath &&
    isCustomFindType(findType) &&
    isMobileElementSelector(Array.isArray(found) ? found[0] : found)
  );
}

export function isWebViewFindElementDescriptor(value: unknown): value is WebViewFindElementDescriptor {
  return fieldsOf(value).webView != null && isMobileFindElementDescriptor(value);
}

export function isMobileFindDescriptor(value: unknown): value is MobileFindDescriptor {
  return isMobileFindElementDescriptor(value) || isMobileFindCustomDescriptor(value);
}
