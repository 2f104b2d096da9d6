import { expect, test } from 'vitest';
import { keysOfString, readKeyString, toKeyString } from './key-strings.ts';

test.each([
  ['abc[ENTER]', ['a', 'b', 'c', 'Enter']],
  ['[Enter]', ['[', 'E', 'n', 't', 'e', 'r', ']']],
  ['[F]', ['F']],
  ['a[F2]', ['a', 'F2']],
  ['[SPACE]b c', [' ', 'b', ' ', 'c']],
  ['a[]', ['a', '[', ']']],
  ['😀', ['😀']],
])('%s', (text, keys) => expect(readKeyString(text).map(({ key }) => key)).toEqual(keys));

test('a key with a name is written in brackets, whatever it is', () =>
  expect(toKeyString([{ key: 'a' }, { key: 'F2' }, { key: 'Tab' }])).toBe('a[F2][TAB]'));

test('a space can be seen also where there are no letters', () => {
  expect(toKeyString([{ key: 'Tab' }, { key: ' ' }])).toBe('[TAB][SPACE]');
  expect(toKeyString([{ key: 'a' }, { key: ' ' }, { key: 'b' }])).toBe('a b');
});

test('keys that nobody has changed keep what their text does not say', () => {
  const recorded = ['[', 'A', ']', 'c'].map(key => ({ key, mac: { key, metaKey: true } }));
  expect(keysOfString(toKeyString(recorded), recorded)).toEqual(recorded);
  expect(keysOfString('x', recorded)).toEqual([{ key: 'x' }]);
});
