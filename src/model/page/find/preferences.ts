import type { ElementSelector } from '../selectors/types.ts';
import { type AttributeDetails, PropertyComparator, type PropertyPreferences } from './types.ts';

function preferenceFor(key: string, preferences: PropertyPreferences) {
  return Object.hasOwn(preferences, key) ? preferences[key] : undefined;
}

function preferenceKey(attribute: AttributeDetails): string {
  return attribute.selectorKey ?? attribute.attributeName ?? attribute.attributeCanonicalId;
}

/** The value that an attribute must have: the one the user insists on, else the recorded one. */
export function getEffectiveSelectorValue(
  key: string,
  selector: ElementSelector,
  preferences?: PropertyPreferences,
): string | undefined {
  // Nearly always the user insists on nothing, and a find asks some hundred times.
  const preference = preferences && preferenceFor(key, preferences);
  if (preference?.intended === true && preference.value != null) return preference.value;
  const recorded = Object.hasOwn(selector, key) ? (selector as Record<string, unknown>)[key] : undefined;
  return typeof recorded === 'string'
    ? recorded
    : selector.other_attributes?.find(({ id }) => id === key)?.value;
}

export function getComparator(key: string, preferences?: PropertyPreferences): PropertyComparator {
  return (preferences && preferenceFor(key, preferences)?.comparator) ?? PropertyComparator.EQUALS;
}

export function getIsUserIntended(attribute: AttributeDetails, preferences?: PropertyPreferences): boolean {
  return preferences !== undefined && preferenceFor(preferenceKey(attribute), preferences)?.intended === true;
}

export function getComparatorForAttribute(
  attribute: AttributeDetails,
  preferences?: PropertyPreferences,
): PropertyComparator {
  return getComparator(preferenceKey(attribute), preferences);
}

export function getEffectiveValue(
  attribute: AttributeDetails,
  selector: ElementSelector,
  preferences?: PropertyPreferences,
): string | undefined {
  return getEffectiveSelectorValue(preferenceKey(attribute), selector, preferences);
}

/** Texts that were read from a page have a backslash before each double quote; those that people write have none. */
export const withPlainQuotes = (text: string): string => text.replaceAll('\\"', '"');

/** Two empty texts are no match: an attribute without a value says nothing. */
export function compareStrings(
  expected: string | null | undefined,
  actual: string | null | undefined,
  comparator?: string | null,
): boolean {
  if (!expected || !actual) return false;
  const isEqual = !comparator || comparator === PropertyComparator.EQUALS;
  if (!isEqual && comparator !== PropertyComparator.CONTAINS) return false;
  if (expected === actual) return true;
  const [wanted, found] = [withPlainQuotes(expected), withPlainQuotes(actual)];
  return isEqual ? found === wanted : found.includes(wanted);
}
