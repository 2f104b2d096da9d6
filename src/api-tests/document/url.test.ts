import { expect, test } from 'vitest';
import { parseUrl, rawAfterQueryChange, urlAfterTyping, urlText } from './url.ts';

test.each([
  'https://user:secret@api.example.com:8080/v1/:id/list?a=1&b=&c#part',
  '{{@api.url}}/path/',
  '{{host?}}:{{port}}/a b?q={{x&y}}',
  'localhost',
  'http://[::1]:80/?x',
])('the parts of %j make the same text', text => {
  expect(urlText({ ...parseUrl(text), raw: 'lost' })).toBe(text);
  expect(rawAfterQueryChange(parseUrl(text))).toBe(text);
});

test('the values of path variables stand in the address that is shown, not in the one that is typed', () => {
  const url = { ...parseUrl('/orders/:id.json'), variable: [{ key: 'id', value: '7' }] };
  expect(urlText(url)).toBe('/orders/7.json');
  expect(rawAfterQueryChange(url)).toBe('/orders/:id.json');
});

const known = {
  ...parseUrl('a.example/:id?x=1&y=2'),
  query: [
    { key: 'off', value: '0', disabled: true },
    { key: 'x', value: '1', description: 'why' },
    { key: 'y', value: '2' },
    { key: '', value: '' },
  ],
  variable: [{ key: 'id', value: '7' }],
};

test('leaving an address that nobody changed keeps its record; a changed one keeps what only the table knows', () => {
  expect(urlAfterTyping(known, 'a.example/:id?x=1&y=2')).toBe(known);
  expect(urlAfterTyping(known, 'a.example/:id/z?x=3&z=4')).toEqual({
    raw: 'a.example/:id/z?x=3&z=4',
    host: ['a', 'example'],
    path: [':id', 'z'],
    query: [
      { key: 'off', value: '0', disabled: true },
      { key: 'x', value: '3', description: 'why' },
      { key: 'z', value: '4' },
      { key: '', value: '' },
    ],
    variable: [{ key: 'id', value: '7' }],
  });
});

test('the query table rewrites the address with what is sent, and never erases it', () => {
  const query = [{ key: 'a&b', value: '{{x&y}}&' }, { key: 'n', value: null }, ...known.query.slice(0, 1)];
  expect(rawAfterQueryChange({ ...known, query })).toBe('a.example/:id?a%26b={{x&y}}%26&n');
  expect(rawAfterQueryChange({ raw: 'http://only.example/here', query })).toBe('http://only.example/here');
  // What is written differently but says the same stays as it was typed.
  expect(rawAfterQueryChange(parseUrl('a.example/?&x=1&&'))).toBe('a.example/?&x=1&&');
});
