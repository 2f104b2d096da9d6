import { expect, test, vi } from 'vitest';
import { click, control } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import { editStep } from '../../../trainer/store/actions/edit-step.ts';
import { getRecordedSteps } from '../../../trainer/store/selectors.ts';
import { saveVariableToSession } from '../../../trainer/store/slices/variables.ts';

const button = 'find_one({selector_type: "element", tag_name: "button", text: "Pay", uuid: "pay"})';
const check = `${button}.extract_attribute("innerText").evaluate_condition("equals", "{{@user.total}}").assert()`;

const openCheck = async () => {
  const { main, mirror } = await openTrainer({ test: [[check]] });
  main.dispatch(saveVariableToSession({ name: 'user.total', humanizedName: 'total', value: 'x' }));
  mirror.dispatch(editStep([0], getRecordedSteps(mirror.getState())[0]!));
  await control('Ignore upper and lower case');
  return main;
};

test('a variable that was chosen as what is expected is chosen when the check is opened again', async () => {
  const main = await openCheck();
  const before = getRecordedSteps(main.getState())[0]!.generateZerezuzezo();
  expect(await control('Variable')).toHaveProperty('value', 'total');
  await click('Ignore upper and lower case');
  await click('OK');
  await vi.waitFor(() => {
    const after = getRecordedSteps(main.getState())[0]!.generateZerezuzezo();
    expect(after).toBe(before.replace('user.total', 'user.total, {caseInsensitive: true}'));
  });
});

test('who asks for a text in place of a variable, or the other way round, can type it at once', async () => {
  await openCheck();
  for (const [link, field] of [
    ['enter a text', 'Expected value'],
    ['choose a variable', 'Variable'],
  ] as const) {
    await click(link);
    await vi.waitFor(async () => expect(document.activeElement).toBe(await control(field)));
  }
});

test('which mail a check means can be changed from its form', async () => {
  const mail = 'find_email({selector: {selector_type: "email", subject: "Welcome"}})';
  const line = `${mail}.extract_email_attribute("body_text").evaluate_condition("contains", "Hi").assert()`;
  const { mirror } = await openTrainer({ test: [[line]] });
  mirror.dispatch(editStep([0], getRecordedSteps(mirror.getState())[0]!));
  await click('Change which mail');
  expect(await control('Subject')).toHaveProperty('value', 'Welcome');
});

test('the properties that people read most come first, all others on demand or as they are typed', async () => {
  await openCheck();
  const offered = () => [...document.querySelectorAll('[role=option]')].map(({ textContent }) => textContent);
  await click('Property');
  await vi.waitFor(() => expect(offered()).toContain('Value'));
  expect(offered().length).toBeLessThan(25);
  expect(offered()).not.toContain('namespaceURI');
  const more = [...document.querySelectorAll('[role=option]')].find(({ textContent }) =>
    textContent!.startsWith('More'),
  )!;
  await click(more);
  await vi.waitFor(() => expect(offered()).toContain('namespaceURI'));
  expect(offered().length).toBeGreaterThan(100);
});
