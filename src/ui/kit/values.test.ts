/*
 * Pins down the edge cases of the value, list and text helpers: no value, blank text, repeats and
 * accents.
 */
import { expect, test } from 'vitest';
import { reorderList } from './reorder-list.ts';
import { compareStringsCaseInsensitive } from './text-comparison.ts';
import { distinct, getOrElse, maybeStringify, stringify, tryGetNumberFromString } from './values.ts';

test('a fallback counts only in place of no value, and only when it is one', () => {
  expect(getOrElse(null, 0)).toBe(0);
  // The fallback is no value either, so what was found stays: undefined does not turn into null.
  expect(getOrElse(undefined, null)).toBeUndefined();
  expect(getOrElse('', 'x')).toBe('');
  expect(
    getOrElse(
      () => null,
      () => 'x',
    ),
  ).toBe('x');
});

test('values become text', () => {
  expect([0, null, undefined, { a: 1 }, 'x'].map(stringify)).toEqual(['0', '', '', '{"a":1}', 'x']);
  const circle: Record<string, unknown> = {};
  // A record that holds itself makes `JSON.stringify` throw, and the same object comes back.
  circle.self = circle;
  expect(maybeStringify(circle)).toBe(circle);
  // `Number(' ')` is 0, so blank text has to be ruled out separately.
  expect(['12', ' ', 'a', '1e3'].map(tryGetNumberFromString)).toEqual([12, undefined, undefined, 1000]);
});

test('lists', () => {
  expect(distinct([1, null, undefined, 1, null])).toEqual([1, null]);
  const list = ['a', 'b', 'c'];
  expect(reorderList(list, 0, 2)).toEqual(['b', 'c', 'a']);
  expect(reorderList(list, 2, 0)).toEqual(['c', 'a', 'b']);
  // Both moves worked on copies.
  expect(list).toEqual(['a', 'b', 'c']);
});

test('accents and case make no difference', () => {
  expect(compareStringsCaseInsensitive('Élan', 'elan')).toBe(0);
});
