/*
 * Checks which of three sample e-mails FindEmailStrategy.matchAll picks, for selector fields alone
 * and for configured comparisons.
 */
import { expect, test } from 'vitest';
import type { EmailConfiguration, EmailPreference } from '../../model/page/index.ts';
import { FindEmailStrategy } from './find-email-strategy.ts';

/**
 * The first two share their subject and differ only in body_text, Text 0 and Text 1, so a pick
 * between them shows which end of the list wins.
 */
const emails = ['Your order', 'Your order', 'Welcome'].map((subject, index) => ({
  input_properties: { subject, from: 'shop@example.com', body_text: `Text ${index}` },
}));
const prefer = (key: string, ...comparisons: EmailPreference[]): EmailConfiguration => ({
  emailPreferences: { [key]: comparisons },
});

// The last column is an index into emails; -1 lies outside the array and gives undefined, which is
// what matchAll returns when nothing matches.
test.each([
  ['the last of several', { subject: 'Your order' }, undefined, 1],
  ['whoever received it', { subject: 'Welcome', to_received: 'someone@else' }, undefined, 2],
  ['none with another sender', { from: 'other@example.com' }, undefined, -1],
  ['a part of the subject', {}, prefer('subject', { comparator: 'contains', value: 'order' }), 1],
  ['no part in other case', {}, prefer('subject', { comparator: 'contains', value: 'ORDER' }), -1],
  [
    'only what passes every comparison',
    {},
    prefer('body_text', { comparator: 'contains', value: 'Text' }, { comparator: 'equals', value: 'Text 0' }),
    0,
  ],
])('The e-mail of a step: %s', (_name, fields, configuration, expected) => {
  const selector = { selector_type: 'email', uuid: 'mail', ...fields } as const;
  const found = FindEmailStrategy.matchAll(
    { type: 'email', selector, ...(configuration && { configuration }) },
    emails,
  );
  expect(found).toBe(emails[expected]);
});
