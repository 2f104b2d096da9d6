import { expect, test } from 'vitest';
import { numbersOfLines } from './line-numbers.ts';

test('a shared flow is one step, whose lines stand below it', () => {
  const flows = [2, 2, 0, 1].map((lines, at) => ({ lines, isShared: at === 1 || at === 2 }));
  expect(numbersOfLines(flows)).toEqual([['1', '2'], ['3.1', '3.2'], [], ['5']]);
});
