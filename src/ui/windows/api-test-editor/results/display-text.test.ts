/*
 * Checks how a body turns into the text on screen: indentation, masking, decoding and the cutting
 * of long lines. The cases go through `toDisplayText`, which does the whole job, and
 * `beginningOf`, whose result has to be a true prefix of that job's result. Line cutting is
 * checked apart, on `toLines` and `lineAt`.
 */
import { expect, test } from 'vitest';
import { lineAt, toLines } from '../../../kit/code-view/text-lines.ts';
import { beginningOf, toDisplayText } from './display-text.ts';

/**
 * `more` is spread last, so a case can override any default, such as `isMasked`.
 */
const json = (text: string, more = {}) =>
  toDisplayText({ body: text, contentType: 'application/json', secrets: [], isMasked: true, ...more });

// Parsing and printing again would fail here: 12345678901234567890 is beyond what a number holds
// exactly, and 1.50 would come back as 1.5. Invalid JSON has to pass through untouched.
test.each([
  [
    '{"a":[1,{"b":"x,{\\"}"}],"c":{},"d":[]}',
    '{\n  "a": [\n    1,\n    {\n      "b": "x,{\\"}"\n    }\n  ],\n  "c": {},\n  "d": []\n}',
  ],
  ['{"id":12345678901234567890,"e":1.50}', '{\n  "id": 12345678901234567890,\n  "e": 1.50\n}'],
  ['[]', '[]'],
  ['{broken', '{broken'],
])('JSON gets its lines and keeps its values: %s', (given, shown) => {
  expect(json(given).text).toBe(shown);
});

test('of a long text the beginning comes first, without half a secret at its end', () => {
  // Gives well over the 200,000 characters below which `beginningOf` returns nothing. The escaped
  // quotes and the brace inside each note must not count as structure.
  const rows = Array.from({ length: 20_000 }, (_, id) => ({ id, note: 'hunter2 "{"' }));
  const long = {
    body: JSON.stringify(rows),
    contentType: 'application/json',
    secrets: ['hunter2'],
    isMasked: true,
  };
  const beginning = beginningOf(long)!;
  expect(toDisplayText(long).text.startsWith(beginning.text)).toBe(true);
  expect(beginning.text.length).toBeGreaterThan(100_000);
  expect(beginningOf({ ...long, body: '[]' })).toBeUndefined();
  // Stringifying doubles the backslashes, so the closing quote follows 40 million of them. That
  // number is even, hence the quote does end the string.
  const picture = JSON.stringify({ picture: '\\'.repeat(2e7) });
  expect(json(picture).text).toBe(`{\n  ${picture.slice(1, -1).replace(':', ': ')}\n}`);
});

test('secrets are hidden until the user wants to see them', () => {
  const body = '{"access_token":"t1","note":"hunter2 is it","password":""}';
  const secrets = ['hunter2'];
  const masked = json(body, { secrets });
  expect(masked.text).toBe(
    '{\n  "access_token": "************",\n  "note": "************ is it",\n  "password": ""\n}',
  );
  expect(masked.hasSecrets).toBe(true);
  expect(json(body, { secrets, isMasked: false }).text).toContain('hunter2');
  expect(json('{"note":"x"}').hasSecrets).toBe(false);
});

test('a line of a megabyte is shown in pieces, and none is lost', () => {
  const text = `a\n${'b'.repeat(12_000)}\n\nc`;
  const lines = toLines(text);
  const shown = Array.from(lines.starts, (_, index) => lineAt(lines, index));
  // The 12,000 characters become 5000 + 5000 + 2000, and the empty line stays as a piece of length
  // 0.
  expect(shown.map(({ length }) => length)).toEqual([1, 5000, 5000, 2000, 0, 1]);
  expect(shown.join('')).toBe(text.replaceAll('\n', ''));
});

test('bytes are read in the character set that their type names', () => {
  const contentData = new Uint8Array([0x93, 0xfa, 0x96, 0x7b]);
  const shownAs = (contentType: string) =>
    toDisplayText({ contentData, contentType, secrets: [], isMasked: true }).text;
  expect(shownAs('text/html; charset="Shift_JIS"')).toBe('日本');
  expect(shownAs('text/html; charset=none')).toContain('\ufffd');
});

test('bytes that are no text are not shown as text', () => {
  const contentData = new Uint8Array([0, 1]);
  expect(toDisplayText({ contentData, contentType: 'image/png', secrets: [], isMasked: true })).toMatchObject(
    {
      text: '',
      isBinary: true,
    },
  );
});
