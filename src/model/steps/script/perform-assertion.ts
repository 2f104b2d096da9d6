import { decimalNumber, isDecimalNumber } from '../../page/index.ts';
import { AssertionConditionField as Comparator } from './vocabulary.ts';

type Comparison = (actual: string, expected: string) => boolean;

const isEqual: Comparison = (actual, expected) => compare(actual, expected) === 0;
const contains: Comparison = (actual, expected) => actual.includes(expected);
const startsWith: Comparison = (actual, expected) => actual.startsWith(expected);
const endsWith: Comparison = (actual, expected) => actual.endsWith(expected);
const not =
  (comparison: Comparison): Comparison =>
  (actual, expected) =>
    !comparison(actual, expected);

/** Nothing has no place in an order, nor has a text among numbers: a page that says "Error" shows no large number. */
const isOrdered =
  (fits: (order: number) => boolean): Comparison =>
  (actual, expected) =>
    actual.trim() !== '' &&
    isDecimalNumber(actual) === isDecimalNumber(expected) &&
    fits(compare(actual, expected));

const comparisons = new Map<string, Comparison>([
  [Comparator.Equals, isEqual],
  [Comparator.DoesNotEqual, not(isEqual)],
  [Comparator.Contains, contains],
  [Comparator.DoesNotContain, not(contains)],
  [Comparator.StartsWith, startsWith],
  [Comparator.StartsWithout, not(startsWith)],
  [Comparator.EndsWith, endsWith],
  [Comparator.EndsWithout, not(endsWith)],
  [Comparator.GreaterThan, isOrdered(order => order > 0)],
  [Comparator.LessThan, isOrdered(order => order < 0)],
  [Comparator.GreaterThanOrEquals, isOrdered(order => order >= 0)],
  [Comparator.LessThanOrEquals, isOrdered(order => order <= 0)],
]);

/** Whether an actual text is what an assertion expects. A comparator that compares no texts never holds. */
export function performAssertion(
  comparator: string,
  actual: unknown,
  expected: unknown,
  caseInsensitive = false,
): boolean {
  const [actualText, expectedText] = [toText(actual), toText(expected)];
  if (comparator === 'matches_regex') return matches(actualText, expectedText, caseInsensitive);
  return (
    comparisons.get(comparator)?.(
      maybeConvertToLowerCase(actualText, caseInsensitive),
      maybeConvertToLowerCase(expectedText, caseInsensitive),
    ) ?? false
  );
}

function maybeConvertToLowerCase(text: string, flag: boolean): string {
  return flag ? text.toLowerCase() : text;
}

const toText = (value: unknown): string => (value === undefined || value === null ? '' : String(value));

/**
 * The pair that stands for two texts in a comparison: two whole numbers when both are decimal numbers, scaled to
 * the same fraction so that long numbers lose no digit, else the texts themselves.
 */
function valuesForComparison(actual: string, expected: string): [string, string] | [bigint, bigint] {
  const numbers = [actual, expected].map(text => decimalNumber.exec(text));
  const [first, second] = numbers;
  if (!first || !second) return [actual, expected];
  const digits = Math.max(first[3]?.length ?? 0, second[3]?.length ?? 0);
  const scale = ([, sign, whole, fraction = '']: RegExpExecArray) => {
    const value = BigInt(whole + fraction.padEnd(digits, '0'));
    return sign === '-' ? -value : value;
  };
  return [scale(first), scale(second)];
}

function compare(actual: string, expected: string): number {
  const [a, b] = valuesForComparison(actual, expected);
  return a === b ? 0 : a > b ? 1 : -1;
}

/** The pattern stands between slashes with its flags behind, or alone. An invalid one matches nothing. */
function matches(text: string, pattern: string, caseInsensitive: boolean): boolean {
  const [, source = pattern, given = ''] = /^\/(.+)\/([a-z]*)$/s.exec(pattern) ?? [];
  try {
    const flags = new Set([...given, ...(caseInsensitive ? ['i'] : [])]);
    return new RegExp(source, [...flags].join('')).test(text);
  } catch {
    return false;
  }
}
