import { expect, test } from 'vitest';
import { compareNumber, isEqual, isGreaterThanOrEqual, max, sum, TwoKeyMap } from './index.ts';

test('scores within the tolerance are equal', () => {
  expect([isEqual(0.3, 0.30009), isEqual(0.3, 0.3002)]).toEqual([true, false]);
  expect([compareNumber(2, 1), compareNumber(1, 1.00005)]).toEqual([1, 0]);
  expect([isGreaterThanOrEqual(0.99995, 1), isGreaterThanOrEqual(0.9, 1)]).toEqual([true, false]);
  expect([sum([]), sum([1, 2])]).toEqual([0, 3]);
  expect([max([]), max([3, 7, 5]), max([1, 1.00005]), max([1.00005, 1])]).toEqual([undefined, 7, 1.00005, 1]);
});

test('values under pairs of keys', () => {
  const map = new TwoKeyMap<string, string, number>();
  map.set('b', 'x', 1);
  map.set('a', 'y', 2);
  map.set('b', 'z', 3);
  const copy = new TwoKeyMap(map);
  expect([map.delete('a', 'y'), map.delete('a', 'y'), map.delete('c', 'y')]).toEqual([true, false, false]);
  map.set('a', 'x', 4);
  expect([...map]).toEqual([
    ['b', 'x', 1],
    ['b', 'z', 3],
    ['a', 'x', 4],
  ]);
  expect([...copy.values()]).toEqual([1, 3, 2]);
  expect([map.has('b', 'z'), map.get('b', 'z'), map.get('a', 'z')]).toEqual([true, 3, undefined]);
});
