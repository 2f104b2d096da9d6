import { expect, test } from 'vitest';
import { capitalized, inEnglish, quoted, say, withoutArticle } from './phrase.ts';

test('a phrase goes into other phrases, and the compiler keeps it out of plain strings', () => {
  const phrase = say`the ${say`${quoted('Buy')} button`}`;
  expect(inEnglish(say`${capitalized(phrase)} is off.`)).toBe('The "Buy" button is off.');
  expect(inEnglish(capitalized(say`${say`it`} is off`))).toBe('It is off');
  expect(inEnglish(withoutArticle(say`${phrase} in the row`))).toBe('"Buy" button in the row');
  // @ts-expect-error: it would read "[object Object]"
  expect(`${phrase} is off.`).not.toContain('Buy');
});
