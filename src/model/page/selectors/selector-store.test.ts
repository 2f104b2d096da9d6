import { expect, test } from 'vitest';
import {
  buildEmailSelectorString,
  EmailSelectors,
  EXAMPLE_SENDER_ADDRESS,
  humanizeEmailSelector,
} from './email-selectors.ts';

test('the same mail gives the stored selector again, another context a new one', () => {
  const store = new EmailSelectors();
  const first = store.generateSelector({ subject: 'Hi' });
  expect(first).toMatchObject({ selector_type: 'email', from: EXAMPLE_SENDER_ADDRESS, subject: 'Hi' });
  expect(store.generateSelector({ subject: 'Hi', uuid: 'other' })).toBe(first);
  expect(store.generateSelector({ subject: 'Hi' }, 'frame')).not.toBe(first);
  expect(store.generateSelector({ subject: 'New', uuid: 'given' })).toBe(store.getSelector('given'));
  expect(store.keys()).toHaveLength(3);
  expect(store.getSelector('constructor', 'fallback')).toBe('fallback');
});

test('added selectors lose their type and have no context', () => {
  const store = new EmailSelectors();
  const added = { selector_type: 'email' as const, uuid: 'a', subject: 'Hi' };
  const nameless = { selector_type: 'email' as const };
  store.addSelector([added, nameless, undefined as never]);
  expect([added, nameless]).toEqual([{ uuid: 'a', subject: 'Hi' }, {}]);
  expect(store.selectors).toEqual({ a: { holder: { selector: added } } });
  expect(store.selectorFor({ subject: 'Hi' })).toBe(added);
  expect(store.selectorFor({ subject: 'Hi' }, 'frame')).toBeUndefined();
});

test('e-mail selectors in script and in words', () => {
  expect(buildEmailSelectorString({ uuid: 'u', subject: 'a "b"' })).toBe(
    '{selector_type: "email", subject: "a \\"b\\"", uuid: "u"}',
  );
  expect(humanizeEmailSelector({ subject: `${'x'.repeat(400)}` })).toBe(
    `the email with the exact subject of "${'x'.repeat(300)}"`,
  );
  expect(humanizeEmailSelector({ from: 'a', to_received: 'b', body_text: 'c ' })).toBe(
    'the email sent from "a", received at "b", with the body text of "c"',
  );
  expect(humanizeEmailSelector({ from: 'a' }, { subject: [{ value: 'Order' }] })).toBe(
    'the email sent from "a", with a subject containing "Order"',
  );
  expect(humanizeEmailSelector({})).toBe('the email');
});
