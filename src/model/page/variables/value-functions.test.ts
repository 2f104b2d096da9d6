/*
 * Pins down the edge cases of reading numbers, making lists and finding properties, above all
 * where zero, empty text and missing values must stay apart.
 */
import { expect, test } from 'vitest';
import { getProperty } from './for-hosts.ts';
import { countFrom, getIntegerFromString, toArray } from './value-functions.ts';

// A lone space gives 0 because Number(" ") is 0; only the empty text is caught beforehand.
test('whole numbers are read from texts, everything else is none', () => {
  expect(['12', '12.0', '12.5', '', ' ', 7, null].map(getIntegerFromString)).toEqual([
    12,
    12,
    null,
    null,
    0,
    7,
    null,
  ]);
});

// Blank text gives no count here, and the comma in "1,5" stays because three digits must follow
// it.
test('a count is read as people write it, and none from what tells none', () => {
  const told = ['3', ' 3 ', '１２', '1,000', 0, '0'];
  expect(told.map(countFrom)).toEqual([3, 3, 12, 1000, 0, 0]);
  expect(['', '  ', null, undefined, 'many', '1,5', 2.5, -1].map(countFrom)).toEqual(
    Array(8).fill(undefined),
  );
});

test('lists stay, values become lists, and nothing stays nothing', () => {
  const list = [1];
  expect(toArray(list)).toBe(list);
  expect([5, 0, '', undefined].map(toArray)).toEqual([[5], 0, '', undefined]);
});

test('a property is found by its path, a key with dots being one key', () => {
  const order = { 'item.name': 'Tea', price: { net: 0 } };
  expect(getProperty(order, 'item.name')).toBe('Tea');
  // The 9 is for missing members only, so a stored 0 is returned.
  expect(getProperty(order, ['price', 'net'], 9)).toBe(0);
  expect(getProperty(order, ['price', 'gross', 'eur'], 9)).toBe(9);
  expect(getProperty(order, 'constructor', 'none')).toBe('none');
});
