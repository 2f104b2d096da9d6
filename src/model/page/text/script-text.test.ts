import { expect, test } from 'vitest';
import { b64DecodeUnicode, b64EncodeUnicode } from './base64.ts';
import {
  buildStepArgumentString,
  escapeZerezuzezoString,
  readZerezuzezoString,
  serializeStepArgumentValue,
  unescapeZerezuzezoString,
} from './script-text.ts';

test.each([
  ['a\r\nb', 'a\\nb'],
  ['say \\"hi"', 'say \\\\\\"hi\\"'],
  ['\u2028 \u2029\t', '\\u2028 \\u2029\t'],
  [5, ''],
])('%j is escaped as %j', (value, text) => expect(escapeZerezuzezoString(value)).toBe(text));

test('texts that people edit come back exactly, old descriptions as they were always read', () => {
  for (const text of ['C:\\new "x"', 'a\\\\n\nb', '\\u2028 and \u2028', '\\"\\']) {
    expect(readZerezuzezoString(escapeZerezuzezoString(text))).toBe(text);
  }
  expect(unescapeZerezuzezoString(escapeZerezuzezoString('C:\\new'))).toBe('C:\\\new');
});

test.each([
  [{ uuid: 'p1', count: 2 }, '{"count":2,"uuid":"p1"}', '{count: 2, uuid: "p1"}'],
  // Entries are sorted as whole texts, so the two forms differ in order.
  [{ a: 0.5, a1: true, B: null }, '{"B":null,"a":0.5,"a1":true}', '{B: null, a1: true, a: 0.5}'],
  [
    { '': 1, gone: undefined, big: 5n, empty: '', inner: {} },
    '{"empty":"","inner":{}}',
    '{empty: "", inner: {}}',
  ],
  [[1, undefined, 2], '[1,,2]', '[1, , 2]'],
  // Names can come from a page and must not end their quotes.
  [
    { 'x").click("': 'a', 'Content-Type': 'b' },
    '{"Content-Type":"b","x\\").click(\\"":"a"}',
    '{"Content-Type": "b", "x\\").click(\\"": "a"}',
  ],
])('%o becomes an argument in both forms', (value, compact, spaced) => {
  expect(serializeStepArgumentValue(value, true)).toBe(compact);
  expect(buildStepArgumentString({ params: value, legacy: false })).toBe(spaced);
});

test('an argument that is absent has no text', () => {
  expect(buildStepArgumentString({ legacy: true })).toBeUndefined();
});

test('base64 keeps any text, and bytes that are no text', () => {
  for (const text of ['テスト – ü', '', '\ufeffx'])
    expect(b64DecodeUnicode(b64EncodeUnicode(text))).toBe(text);
  expect(b64DecodeUnicode(btoa('\xff\x00a'))).toBe('\xff\x00a');
  expect(b64DecodeUnicode('YW Jj\n')).toBe('abc');
  expect(() => b64EncodeUnicode('\ud800')).toThrow();
  expect(() => b64DecodeUnicode('*')).toThrow();
});
