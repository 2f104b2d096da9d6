import { expect, test } from 'vitest';
import { keysOfString, readKeyString, toKeyString } from './key-strings.ts';

test.each([
  ['abc[ENTER]', ['a', 'b', 'c', 'Enter']],
  ['[Enter]', ['[', 'E', 'n', 't', 'e', 'r', ']']],
  ['[F]', ['F']],
  ['a[]', ['a', '[', ']']],
  ['😀', ['😀']],
])('%s', (text, keys) => expect(readKeyString(text).map(({ key }) => key)).toEqual(keys));

test('keys that nobody has changed keep what their text does not say', () => {
  const recorded = ['[', 'A', ']', 'c'].map(key => ({ key, mac: { key, metaKey: true } }));
  expect(keysOfString(toKeyString(recorded), recorded)).toEqual(recorded);
  expect(keysOfString('x', recorded)).toEqual([{ key: 'x' }]);
});
