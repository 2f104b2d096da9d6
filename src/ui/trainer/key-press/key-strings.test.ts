import { expect, test } from 'vitest';
import { keysOfString, readKeyString, toKeyString } from './key-strings.ts';

test.each([
  ['abc[ENTER]', ['a', 'b', 'c', 'Enter']],
  ['[Enter]', ['[', 'E', 'n', 't', 'e', 'r', ']']],
  ['[F]', ['F']],
  ['a[F2]', ['a', 'F2']],
  ['a[]', ['a', '[', ']']],
  ['😀', ['😀']],
])('%s', (text, keys) => expect(readKeyString(text).map(({ key }) => key)).toEqual(keys));

test('a key with a name is written in brackets, whatever it is', () =>
  expect(toKeyString([{ key: 'a' }, { key: 'F2' }, { key: 'Tab' }])).toBe('a[F2][TAB]'));

test('keys that nobody has changed keep what their text does not say', () => {
  const recorded = ['[', 'A', ']', 'c'].map(key => ({ key, mac: { key, metaKey: true } }));
  expect(keysOfString(toKeyString(recorded), recorded)).toEqual(recorded);
  expect(keysOfString('x', recorded)).toEqual([{ key: 'x' }]);
});
