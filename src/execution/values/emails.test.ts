/*
 * Runs `findEmail` against a service made of plain objects, to check which mail it takes and how
 * it reckons a mail's age. The `until` given here asks once and does not wait, so a missing mail
 * shows as undefined at once.
 */
import { expect, test } from 'vitest';
import { readServiceClock } from '../../api/client/service-clock.ts';
import { findEmail } from './emails.ts';

const findIn = (execution_inputs: object[], find: object) => {
  const api = { executionInputs: { queryExecutionInputs: async () => ({ execution_inputs }) } };
  const session = { context: { journey: { organization_id: 'w' } }, service: { api } };
  const run = { session, value: (given: unknown) => given, until: (ask: () => unknown) => ask() };
  return findEmail(run as never, find as never);
};

// Unsorted, the first order would give mail 2, since the last one that fits is taken.
test.each([
  ['first', [3, 1, 2]],
  ['last', [1, 2, 3]],
])('the newest mail is taken, also from a service that names it %s', async (_, times) => {
  const execution_inputs = times.map(received_time => ({
    received_time,
    input_properties: { subject: 'Your code', body_text: `${received_time}` },
  }));
  const found = await findIn(execution_inputs, { selector: { subject: 'Your code' } });
  expect(found?.input_properties).toMatchObject({ body_text: '3' });
});

test('a mail is as old as the service says, also where this computer’s clock is an hour ahead', async () => {
  const minute = 60_000;
  const now = Date.now() - 60 * minute;
  readServiceClock(new Response('', { headers: { date: new Date(now).toUTCString() } }));
  const configuration = { externalEmailPreferences: { lookbackTimeMs: 10 * minute } };
  const findOfAge = (age: number) =>
    findIn([{ received_time: now - age, input_properties: { subject: 'Code' } }], {
      selector: { subject: 'Code' },
      configuration,
    });
  // By this computer's clock the mail is 62 minutes old, far beyond the 10 that count; by the
  // service's it is 2.
  expect(await findOfAge(2 * minute)).toBeDefined();
  expect(await findOfAge(20 * minute)).toBeUndefined();
});
