/*
 * Compares a match, a mismatch and a pattern that backtracks practically without end, which the
 * time limit has to turn into an error.
 */
import { expect, test } from 'vitest';
import { compareInTime } from './compare-in-time.ts';

test('a pattern that would go on for hours ends the comparison, not the application', () => {
  const compare = (text: string) => compareInTime('matches_regex', text, '/^(A+)+$/', true);
  expect([compare('aaa'), compare('aab')]).toEqual([undefined, 'different']);
  // Each further letter doubles the time.
  expect(() => compare(`${'a'.repeat(40)}!`)).toThrow('takes too long');
});
