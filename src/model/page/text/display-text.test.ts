import { expect, test } from 'vitest';
import { compactWhitespace, formatText, normalizeText } from './display-text.ts';

test('texts are compacted, then cut, then escaped', () => {
  expect(compactWhitespace('\u200b one\t\u00a0two\u2060\nthree \ufeff')).toBe('one two three');
  expect(compactWhitespace(undefined)).toBeUndefined();
  expect(formatText('"'.repeat(400))).toBe('\\"'.repeat(300));
  expect(normalizeText('"a" '.repeat(100)).length).toBe(300);
  expect(normalizeText('a '.repeat(400), false).length).toBe(799);
  expect(normalizeText(`x${'😀'.repeat(200)}`)).toBe(`x${'😀'.repeat(149)}`);
});
