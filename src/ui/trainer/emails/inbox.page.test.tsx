import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import type { Mailbox } from '../../../api/models/index.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import { trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getFlowSteps } from '../../../trainer/store/selectors.ts';
import {
  backgroundRequestEmailsForMailbox,
  backgroundRequestPermanentMailboxes,
  receiveEmailsForMailbox,
  receivePermanentMailboxes,
  requestEmailsForMailbox,
} from '../../../trainer/store/slices/emails.ts';

const mailbox = { id: 'm', name: 'Orders', email_address: 'orders@mail.test' } as Mailbox;
/** Longer ago than the form proposes to look back. */
const mail = (id: string, minute: number) => ({
  id,
  received_time: Date.UTC(2020, 0, 1, 12, minute),
  input_properties: {
    from: 'shop@example.test',
    subject: `Order ${id}`,
    body_text: 'Thank you',
    to_received: 'orders@mail.test',
  },
});

test('A mail of the inbox is described by its sender and subject, and then checked', async () => {
  const { main, place } = await openTrainer({ test: [['echo("a")']] });
  const says = (text: string) => vi.waitFor(() => expect(place.textContent).toContain(text));
  answer(
    backgroundRequestPermanentMailboxes,
    () => async dispatch => void dispatch(receivePermanentMailboxes([mailbox])),
  );
  answer(
    backgroundRequestEmailsForMailbox,
    () => async dispatch => void dispatch(requestEmailsForMailbox('m')),
  );
  const receive = (mails?: object[]) => main.dispatch(receiveEmailsForMailbox('m', mails as never));
  main.dispatch(trainerNavigation('/trainer/inbox-viewer'));
  await says('Whose mails');
  await click('Mailbox');
  await press('ArrowDown');
  await click(await control('Orders'));
  await says('Fetching');
  receive();
  await says('could not be fetched');
  receive([mail('1', 1), mail('2', 2)]);
  await vi.waitFor(() => expect(place.querySelector('article')?.textContent).toContain('Order 2'));
  // It stays although another one has come.
  receive([mail('1', 1), mail('2', 2), mail('3', 3)]);
  await says('Order 3');
  expect(place.querySelector('article')?.textContent).toContain('Order 2');
  receive();
  await says('New mails could not be fetched');
  expect(await faults()).toEqual([]);

  await click('Check this mail');
  await says(
    'sent from “shop@example.test”, received at “orders@mail.test”, with the exact subject of “Order 2”',
  );
  await says('The test would not find it');
  // What counts is the clock by which the mail was dated.
  main.dispatch(receiveEmailsForMailbox('m', undefined, Date.now() - Date.UTC(2020, 0, 1, 12)));
  await vi.waitFor(() => expect(place.textContent).not.toContain('would not find it'));
  await click('Next');
  // What the mail is found by needs no check.
  await says('In this mailThank you');
  await click('OK');
  await vi.waitFor(() =>
    expect(place.textContent).toContain('Assert text of the email sent from “shop@example.test”'),
  );
});

const email = (subject: string) =>
  `find_email({selector: {from: "a@b.c", selector_type: "email", subject: "${subject}"}})`;

test.each([
  '.extract_email_attribute("subject").evaluate_condition("contains", "Hi", {caseInsensitive: true}).assert({onFailure: "ContinueWithWarning"})',
  '.extract_email_attribute("body_text").evaluate_condition("equals", web.defaults.url).assert()',
  '.extract_email_attribute("subject").evaluate_condition("equals", "Hi").conditional_if()',
])('another mail for the same check: %s', async check => {
  const isBranch = check.includes('conditional');
  const lines = [email('Old') + check, ...(isBranch ? ['echo("a")', 'conditional_end()'] : [])];
  const { main, place } = await openTrainer({ test: [lines] });
  const script = () => getFlowSteps(main.getState()).steps.map((step: any) => step.generateZerezuzezo());
  const before = script();
  expect(before[0]).toContain('"Old"');
  await click('Actions for step 1');
  await click('Change which mail');
  const field = await vi.waitUntil(() => place.querySelector<HTMLElement>('[name=subject_value]'));
  await click(field);
  await type('er');
  await click('OK');
  await vi.waitFor(() => expect(script()[0]).toContain('"Older"'));
  expect(script()).toEqual([before[0].replace('Old', 'Older'), ...before.slice(1)]);
});
