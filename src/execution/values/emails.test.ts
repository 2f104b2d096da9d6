import { expect, test } from 'vitest';
import { findEmail } from './emails.ts';

test.each([
  ['first', [3, 1, 2]],
  ['last', [1, 2, 3]],
])('the newest mail is taken, also from a service that names it %s', async (_, times) => {
  const execution_inputs = times.map(received_time => ({
    received_time,
    input_properties: { subject: 'Your code', body_text: `${received_time}` },
  }));
  const api = { executionInputs: { queryExecutionInputs: async () => ({ execution_inputs }) } };
  const session = { context: { journey: { organization_id: 'w' } }, service: { api } };
  const run = { session, value: (given: unknown) => given, until: (ask: () => unknown) => ask() };
  const found = await findEmail(run as never, { selector: { subject: 'Your code' } } as never);
  expect(found?.input_properties).toMatchObject({ body_text: '3' });
});
