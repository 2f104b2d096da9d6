/*
 * Checks that mail criteria survive the way from a find to the form and back, and that wrong input
 * is reported on the right field. Most cases read a find, change some form values and write the
 * result to the same find.
 */
import { expect, test } from 'vitest';
import type { EmailFindDescriptor } from '../../../model/page/index.ts';
import {
  EMAIL_COMPARATORS,
  readEmailCriteria,
  validateEmailCriteria,
  writeEmailCriteria,
} from './email-criteria.ts';

/**
 * Relies on the order of the list, with `equals` first.
 */
const [equals, contains] = EMAIL_COMPARATORS as [any, any];
const find = (emailSelector: object, emailConfiguration?: object) =>
  ({
    type: 'email',
    emailSelector,
    ...(emailConfiguration && { emailConfiguration }),
  }) as EmailFindDescriptor;
const invoice = find({ uuid: 'u', from: 'a@b.c', subject: 'Invoice' });

test('Words are kept apart from exact values, and move between the two', () => {
  // Subject changes from exact to contained and the sender is switched off, so `from` must vanish
  // while `uuid`, which the form doesn't know, stays.
  const words = { ...readEmailCriteria(invoice, false), subject_comparator: contains, from: false };
  const changed = writeEmailCriteria(invoice, words);
  expect(changed).toEqual(
    find({ uuid: 'u' }, { emailPreferences: { subject: [{ comparator: 'contains', value: 'Invoice' }] } }),
  );
  // Going back must also remove the preference, or the subject would be stored twice.
  const back = { ...readEmailCriteria(changed, false), subject_comparator: equals };
  expect(writeEmailCriteria(changed, back)).toEqual(find({ uuid: 'u', subject: 'Invoice' }));
});

test('Only a mailbox of the workspace has mails from before the test', () => {
  const permanent = find({ to_received: 'x@mail.test', subject: 'Hi' });
  const lookback = (ms?: number) => ms && { externalEmailPreferences: { lookbackTimeMs: ms } };
  // A new form proposes ten minutes, which is 600,000 ms; an existing step without a time, as
  // below, gets none.
  expect(writeEmailCriteria(permanent, readEmailCriteria(permanent, true))).toEqual(
    find(permanent.emailSelector, lookback(600_000) as object),
  );
  expect(writeEmailCriteria(permanent, readEmailCriteria(permanent, false))).toEqual(permanent);
  // Without `to_received` even a stored time of 5000 ms is dropped on writing.
  const session = find({ subject: 'Hi' }, lookback(5000) as object);
  expect(writeEmailCriteria(session, readEmailCriteria(session, false))).toEqual(find({ subject: 'Hi' }));
});

test('A mail has to be described, and looked for within a time that the service keeps it', () => {
  const criteria = readEmailCriteria(invoice, false);
  const errors = (change: object) => Object.keys(validateEmailCriteria({ ...criteria, ...change }));
  const days = (value: string) => ({ lookback_time_value: value, lookback_time_unit: { value: 'days' } });
  expect(errors({})).toEqual([]);
  expect(errors({ from_value: ' ' })).toEqual(['from_value']);
  // With nothing chosen, all three criteria carry the error.
  expect(errors({ from: false, subject: false })).toEqual(['from', 'subject', 'body_text']);
  expect(errors(days('30'))).toEqual([]);
  // 31 is over the limit; the others aren't whole numbers from 1 up.
  for (const wrong of ['31', '0', '1.5', '', 'x']) {
    expect(errors(days(wrong)), wrong).toEqual(['lookback_time_value']);
  }
});
