import { expect, it } from 'vitest';
import {
  CookieUtils,
  cleanEmailFindDescriptorTree,
  findMismatch,
  isCrossPlatformKeyPress,
  performAssertion,
} from './index.ts';

it.each([
  ['equals', '5', '5.0', true],
  ['equals', '007', '7', false],
  ['equals', '12345678901234567890', '12345678901234567891', false],
  ['equals', '', '0', false],
  ['equals', undefined, 'x', false],
  ['does_not_equal', 'a', 'A', true],
  ['contains', 'Hello World', 'world', false],
  ['starts_without', 'abc', 'b', true],
  ['ends_with', 'abc', 'bc', true],
  ['greater_than', '10', '9', true],
  ['greater_than', '-1.25', '-1.3', true],
  ['greater_than', 'b', 'a', false],
  ['less_than_or_equals', '9', '10', true],
  ['greater_than', 'Error', '5', false],
  ['greater_than_or_equals', 'N/A', '100', false],
  ['greater_than', '1,299.00', '500', true],
  ['greater_than', '9 kr', '10 kr', false],
  ['greater_than', '$1,234.50', '1000', true],
  ['less_than', '1 234,50 kr', '1 300 kr', true],
  ['greater_than', '−5 °C', '−10 °C', true],
  ['less_than', '12 km', '20 kg', false],
  ['less_than', '1.2K', '100', false],
  ['greater_than', 'Error 500', '100', false],
  ['greater_than', '1.234 kr', '999 kr', false],
  ['greater_than', '1.234 kr', '1 kr', true],
  ['less_than', 12.345, '100', true],
  ['greater_than', '1.9.0', '1.10.0', false],
  ['less_than', '9:30', '10:15', true],
  ['greater_than', '7', 'six', false],
  ['less_than', undefined, '5', false],
  ['less_than_or_equals', ' ', 'a', false],
  ['less_than', '2024-01-31', '2024-02-01', true],
  ['greater_than', '2024-02-01T00:30:00+02:00', '2024-02-01', false],
  ['does_not_equal', undefined, 'x', false],
  ['matches_regex', 'order 12', '/\\D+\\d{2}$/', true],
  ['matches_regex', 'ABC', '/b/i', true],
  ['matches_regex', 'abc', 'b', true],
  ['matches_regex', 'abc', '/(/', false],
  ['present', 'a', 'a', false],
  ['constructor', 'a', 'a', false],
])('%s: %j against %j', (comparator, actual, expected, holds) => {
  expect(performAssertion(comparator, actual, expected)).toBe(holds);
});

it('says why a check does not hold, also where only its text has come along', () => {
  const elsewhere: typeof findMismatch = new Function(`return ${findMismatch}`)();
  const cases: Parameters<typeof findMismatch>[] = [
    ['contains', undefined, ''],
    ['less_than', 'N/A', '5'],
    ['less_than', '1.234', '999'],
    ['matches_regex', 'a', '(Op'],
    ['equals', '1.10', '1.1', false, 'text'],
    ['less_than', '16.125px', '100px', false, 'style'],
    ['equals', 'a', 'a'],
    ['ends_with', 'a', ''],
  ];
  const reasons = [
    'missing',
    'incomparable',
    'ambiguous',
    'no pattern',
    'different',
    undefined,
    undefined,
    'nothing expected',
  ];
  expect(cases.map(each => elsewhere(...each))).toEqual(reasons);
});

it('can ignore case, of texts but not of the classes in a pattern', () => {
  expect(performAssertion('contains', 'Hello World', 'world', true)).toBe(true);
  expect(performAssertion('matches_regex', 'ABC', '/^\\D+c$/', true)).toBe(true);
});

it('cookies: names without separators, values without blanks, quotes around a value belong to it', () => {
  expect(['a-b', 'a=b', ' ', 'ä'].map(CookieUtils.validateCookieName)).toEqual([true, false, false, false]);
  expect(['a.b', 'a b', 'a;b'].map(CookieUtils.validateCookieValue)).toEqual([true, false, false]);
  expect(CookieUtils.normalizeValue(' "a" ')).toBe('"a"');
  expect(() => CookieUtils.normalizeValue('""')).toThrow('include only whitespace');
});

it('key presses with variants for other platforms', () => {
  expect(isCrossPlatformKeyPress({ key: 'a', shiftKey: true, mac: { key: 'b' } })).toBe(true);
  expect(isCrossPlatformKeyPress({ key: 'a', mac: { key: 1 } })).toBe(false);
  expect(isCrossPlatformKeyPress(undefined)).toBe(false);
});

it('an e-mail find loses its empty preferences only', () => {
  const empty = { emailConfiguration: { emailPreferences: {}, externalEmailPreferences: {} } };
  expect(cleanEmailFindDescriptorTree(empty)).toEqual({});
  const kept = { emailConfiguration: { emailPreferences: { from: [] } } };
  expect(cleanEmailFindDescriptorTree(kept)).toEqual(kept);
});
