/*
 * Type guards that accept an unknown value and judge it by one or two of its fields. They vouch
 * for those fields alone, not for the rest of the shape that the type promises. The checks on find
 * types and selectors are delegated, so a change in those modules changes the answers here.
 */
import { isEmailSelector, isStandardSelector } from '../selectors/guards.ts';
import { isNestableElement } from '../text/template-patterns.ts';
import { fieldsOf } from '../variables/value-functions.ts';
import { isCustomFindType, isFindElementType } from './find-type.ts';
import type {
  FindDescriptor,
  FindElementDescriptor,
  FindOptions,
  NormalizedFindEmailDescriptor,
  ViewportFindDescriptor,
} from './types.ts';

/** Nothing here calls these: they are for hosts that embed the trainer, and for services that read its tests. */

export function isFindOptions(value: unknown): value is FindOptions {
  const { waitUntil } = fieldsOf(value);
  // A wait is optional, but one that is present needs a timeout, and 0 is a valid one: {waitUntil:
  // {}} fails, {waitUntil: {timeoutSeconds: 0}} passes.
  return isNestableElement(value) && (waitUntil == null || waitUntil.timeoutSeconds != null);
}

export function isFindElementDescriptor(value: unknown): value is FindElementDescriptor {
  return isFindElementType(fieldsOf(value).findType);
}

export function isFindCustomDescriptor(value: unknown): value is FindElementDescriptor {
  // Narrows to the same type as isFindElementDescriptor but is stricter: "find_one" passes there
  // and fails here.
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
