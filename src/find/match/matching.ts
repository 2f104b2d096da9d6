import {
  compactWhitespace,
  compareStrings,
  type ElementSelector,
  getComparator,
  getEffectiveSelectorValue,
  MAX_SELECTOR_INNER_TEXT_LENGTH,
  PropertyComparator,
} from '../../model/page/index.ts';
import type { PropertyPreferences } from '../types.ts';

/** Texts are compared on their first 240 UTF-16 units: the ends of long texts change too often. */
export const COMPARED_TEXT_LENGTH = Math.round(0.8 * MAX_SELECTOR_INNER_TEXT_LENGTH);

/** Stands for an absent value inside a hash. */
const absentValue = 'VORN_NULL_VALUE';

const caseBlindKeys = ['tag_name', 'xpath', 'relative_xpath'];

function ignoreCase(key: string): boolean {
  return caseBlindKeys.includes(key.toLowerCase());
}

/** The recorded side is read with the preferences, the candidate's without. */
export function areMatchedCaseSensitive(
  recorded: ElementSelector | undefined,
  candidate: ElementSelector | undefined,
  keys: readonly string[],
  preferences?: PropertyPreferences,
): boolean {
  return areMatchedBy(recorded, candidate, keys, preferences, (text, key) =>
    ignoreCase(key) ? text.toLowerCase() : text,
  );
}

export function areMatchedNormalized(
  recorded: ElementSelector | undefined,
  candidate: ElementSelector | undefined,
  keys: readonly string[],
  preferences?: PropertyPreferences,
): boolean {
  return areMatchedBy(recorded, candidate, keys, preferences, (text, key) =>
    normalizeTextFor(getComparator(key, preferences), text),
  );
}

/** What a text has to contain may stand at its end. */
export const normalizeTextFor = (comparator: PropertyComparator, text: string): string =>
  comparator === PropertyComparator.CONTAINS ? normalizeWholeText(text) : normalizeTextForMatching(text);

function areMatchedBy(
  recorded: ElementSelector | undefined,
  candidate: ElementSelector | undefined,
  keys: readonly string[],
  preferences: PropertyPreferences | undefined,
  toComparedText: (text: string, key: string) => string,
): boolean {
  if (!recorded || !candidate) return false;
  return keys.every(key => {
    const expected = getEffectiveSelectorValue(key, recorded, preferences);
    const actual = getEffectiveSelectorValue(key, candidate);
    if (!expected || !actual) return false;
    const comparator = getComparator(key, preferences);
    return compareStrings(toComparedText(expected, key), toComparedText(actual, key), comparator);
  });
}

/** Without regard to case and the kind of white space. */
export const normalizeWholeText = (text: string): string => compactWhitespace(text).toLowerCase();

/** Without regard to case, the kind of white space and what follows the first 240 units. */
export function normalizeTextForMatching(text: string): string;
export function normalizeTextForMatching(text: string | undefined): string | undefined;
export function normalizeTextForMatching(text: string | undefined): string | undefined {
  return compactWhitespace(text)?.toLowerCase().slice(0, COMPARED_TEXT_LENGTH);
}

/** Equal values have equal hashes, and are quicker to compare. */
export function areMatchedByHash(
  a: ElementSelector | undefined,
  b: ElementSelector | undefined,
  keys: readonly string[],
): boolean {
  if (!a || !b) return false;
  const haveOthers = Boolean(a.other_attributes || b.other_attributes);
  return keys.every(key => {
    const value = Reflect.get(a, key);
    const isSame = value === Reflect.get(b, key) && (value !== undefined || !haveOthers);
    return isSame || toHashedValue(a, key) === toHashedValue(b, key);
  });
}

/**
 * One signed 32-bit number for the values of all keys, whatever the order of the keys.
 * For services that keep selectors by their hash.
 */
export function hashSelectorProperties(selector: ElementSelector, keys: readonly string[]): number {
  const parts = keys.toSorted().map(key => `;${key}:${toHashedValue(selector, key)}`);
  return hashText(parts.join(''));
}

function toHashedValue(selector: ElementSelector, key: string): string {
  const value = getEffectiveSelectorValue(key, selector);
  if (value === undefined) return absentValue;
  return ignoreCase(key) ? value.toLowerCase() : value;
}

function hashText(text: string): number {
  let hash = 0;
  for (const character of text) hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0;
  return hash;
}

/** XPaths are compared without first positions and with single slashes. */
export function normalizeXPath(xpath: string): string;
export function normalizeXPath(xpath: string | undefined): string | undefined;
export function normalizeXPath(xpath: string | undefined): string | undefined {
  return xpath?.replaceAll('[1]', '').replaceAll('//', '/');
}
