import { expect, test } from 'vitest';
import {
  buildEmailSelectorPrototype,
  encodeSingleKey,
  getEmailUrl,
  humanizeSingleKey,
  keyIsSupported,
  normalizeEmailAttributes,
  normalizeLocationAttributes,
} from './index.ts';

test('keys as people write them', () => {
  expect(['[TAB]', '[F5]', 'a', '['].map(encodeSingleKey)).toEqual(['Tab', 'F5', 'a', '[']);
  expect(['PageDown', 'é'].map(humanizeSingleKey)).toEqual(['[PAGEDOWN]', 'é']);
  expect(['A', '~', 'Enter', 'enter', 'F5'].map(keyIsSupported)).toEqual([true, true, true, false, false]);
});

test('what an e-mail selector may take from a mail', () => {
  const email = {
    input_properties: { size: 3, to_received: 'me@a.b', subject: 'Hi', from: 'a@b.c' },
    input_artifacts: { body_html_uri: '', body_text_uri: 'text' },
  };
  expect(Object.keys(normalizeEmailAttributes(email))).toEqual(['to_received', 'subject', 'from']);
  expect(buildEmailSelectorPrototype(email, false, ['from'])).toEqual({
    selector_type: 'email',
    subject: 'Hi',
  });
  expect(getEmailUrl(email)).toBe('text');
});

test('the parts of an address without their marks', () => {
  const parts = normalizeLocationAttributes(new URL('https://me:pw@a.b:81/c?d=?#e#f'));
  expect(parts).toMatchObject({
    protocol: 'https',
    host: 'a.b:81',
    search: 'd=?',
    hash: 'e#f',
    password: 'pw',
  });
});
