import { expect, test, vi } from 'vitest';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { named, openTrainer, readList } from '../../../../test/page/trainer-window.tsx';
import type { TrainerStep } from '../../../model/steps/index.ts';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { addAssertionStep, assertAgainstVariable } from '../../../trainer/store/actions/assertions.ts';
import { editStep } from '../../../trainer/store/actions/edit-step.ts';
import { addCreateVariableStep, saveCreateVariableStep } from '../../../trainer/store/actions/variables.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import {
  getConditionalIfCreationPath,
  getViewportCreationPath,
  trainerNavigation,
} from '../../../trainer/store/navigation.ts';
import { getRecordedSteps } from '../../../trainer/store/selectors.ts';
import { promptSelectionIntent, setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { saveVariableToSession } from '../../../trainer/store/slices/variables.ts';
import { pickedButton } from '../assertion/assertion.samples.ts';
import useVariable from '../use-variable/use-variable.samples.ts';

const sentence = () => document.querySelector('main header p')?.textContent;
const isGone = (place: HTMLElement) => vi.waitFor(() => expect(readList(place)).toBe('| a'));

test('what was typed is thrown away only when the user says so', async () => {
  const { mirror, place } = await openTrainer({ test: [named('a')] });
  mirror.dispatch(addCreateVariableStep());
  await control('Name');
  await press('Escape');
  await isGone(place);

  mirror.dispatch(addCreateVariableStep());
  await control('Name');
  await type('order');
  await vi.waitFor(() => expect(sentence()).toMatch(/variable order$/));
  await press('Escape');
  await click('Keep editing');
  await vi.waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull());
  expect(await control('Name')).toHaveProperty('value', 'order');
  await click('Cancel');
  await click('Discard');
  await isGone(place);
});

test('who has picked the field for a variable types the name of the variable next', async () => {
  const { main, mirror } = await openTrainer({ test: [named('a')] });
  main.dispatch(saveVariableToSession({ name: 'user.total', humanizedName: 'total', value: '7' }));
  for (const action of useVariable.created['Into a field']()) mirror.dispatch(action as StoreAction);
  const field = await control('Variable');
  await vi.waitFor(() => expect(document.activeElement).toBe(field));
  await type('tot');
  await press('Enter');
  await vi.waitFor(() => expect(sentence()).toContain('variable total'));
  // The key is the form's: what was chosen stays until the user says otherwise.
  await press('Escape');
  await click('Keep editing');
  expect(sentence()).toContain('variable total');
});

test('a form that could not be saved keeps what was typed', async () => {
  const { mirror, place } = await openTrainer({ test: [named('a')] });
  answer(saveCreateVariableStep, () => async () => {
    throw new Error('The service is away.');
  });
  mirror.dispatch(addCreateVariableStep());
  await control('Name');
  // Who only passes by a field has done nothing wrong yet.
  await press('Tab');
  expect(document.activeElement).not.toBe(await control('Name'));
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame);
  expect(place.textContent).not.toContain('Required');
  await click('OK');
  await vi.waitFor(() => expect(place.textContent).toContain('Required'));
  expect(document.activeElement).toBe(await control('Name'));
  await type('mail');
  await vi.waitFor(() => expect(place.textContent).toContain('taken by vorn itself'));
  await type('Order');
  await press('Enter');
  await vi.waitFor(() => expect(place.textContent).toContain('The service is away.'));
  expect(await control('Name')).toHaveProperty('value', 'mailOrder');
  await vi.waitFor(async () => expect(await control('OK')).toHaveProperty('disabled', false));
});

test('OK is pale until there is something to save, and what another field has settled is no longer said', async () => {
  const { mirror, place } = await openTrainer();
  const isPale = async () => (await control('OK')).ariaDisabled === 'true';
  mirror.dispatch(trainerNavigation(getViewportCreationPath()));
  await control('Width');
  await vi.waitFor(async () => expect(await isPale()).toBe(true));
  await click('OK');
  await vi.waitFor(() => expect(place.textContent).toContain('Required'));
  await click('Height');
  await type('700');
  await vi.waitFor(() => expect(place.textContent).not.toContain('Required'));
  expect(await isPale()).toBe(false);
});

test('a check of what an element says takes three clicks', async () => {
  const { main, place } = await openTrainer({ test: [named('a')] });
  await click('Assert');
  await vi.waitFor(() => expect(place.textContent).toContain('Click the element in the page'));
  main.dispatch(setSelectionTarget(pickedButton));
  await click('OK');
  await vi.waitFor(() => expect(getRecordedSteps(main.getState())).toHaveLength(2));
  expect(getRecordedSteps(main.getState())[0]!.generateZerezuzezo()).toContain(
    '.extract_attribute("innerText").evaluate_condition("equals", "Pay €720.00").assert()',
  );
});

test('what a variable has from an element can be compared', async () => {
  const { main, mirror } = await openTrainer();
  const total = { name: 'user.total', humanizedName: 'total', value: '€720.00', target: pickedButton };
  main.dispatch(saveVariableToSession(total));
  mirror.dispatch(addAssertionStep());
  mirror.dispatch(assertAgainstVariable());
  await click('Variable');
  await click('total');
  await vi.waitFor(() => expect(sentence()).toBe('Assert value of variable total equals “€720.00”'));
});

test('a variable takes the element that was meant among several', async () => {
  const { main, mirror } = await openTrainer();
  mirror.dispatch(addCreateVariableStep());
  await click('Kind');
  await click('Property of an element');
  main.dispatch(promptSelectionIntent(pickedButton));
  await control('Skip');
  main.dispatch(setSelectionTarget(pickedButton));
  await vi.waitFor(() => expect(sentence()).toMatch(/^Extract text from the “Pay €720.00” button/));
});

test('Enter saves once the element is picked, and picks no other', async () => {
  const { main, mirror } = await openTrainer();
  mirror.dispatch(addCreateVariableStep());
  await click('Name');
  await type('total');
  await click('Kind');
  await click('Property of an element');
  await click('Select element');
  await control('Stop');
  main.dispatch(setSelectionTarget(pickedButton));
  await control('Select another');
  await press('Enter');
  await vi.waitFor(() => expect(getRecordedSteps(main.getState())).toHaveLength(1));
});

test('what the user has chosen stays when another element is picked', async () => {
  const { main, mirror } = await openTrainer();
  mirror.dispatch(addAssertionStep());
  main.dispatch(setSelectionTarget(pickedButton));
  await click('Comparison');
  await click('contains');
  await vi.waitFor(() => expect(sentence()).toContain('contains “Pay €720.00”'));
  await click('Select another');
  await control('Stop');
  // The choice ends, not the form.
  await press('Escape');
  await control('Select another');
  main.dispatch(
    setSelectionTarget({ ...pickedButton, availableAttrProps: { tagName: 'A', innerText: 'Help' } }),
  );
  await vi.waitFor(() => expect(sentence()).toContain('contains “Help”'));
});

test('an element of an app is told by its attributes', async () => {
  const { main, place } = await openTrainer({ test: [named('a')] });
  const picked = (android: object) =>
    main.dispatch(
      setSelectionTarget({
        ...pickedButton,
        findDescriptor: { type: 'find_one', selector: { android } },
      } as never),
    );
  await click('Assert');
  await vi.waitFor(() => expect(place.textContent).toContain('Click the element in the page'));
  picked({ text: 'Pay', class: 'x'.repeat(80), xpath: '//a' });
  const rows = () => [...place.querySelectorAll('dl > div')].map(row => row.textContent);
  await vi.waitFor(() => expect(rows()).toEqual([`Class:${'x'.repeat(60)}…`, 'Text:Pay']));
  picked({ text: 'Pay' });
  await vi.waitFor(() => expect(place.textContent).toContain('Not specified'));
});

test('a new step says where it will stand, also in a test that was just opened', async () => {
  const { mirror, place } = await openTrainer({ test: [['visit_url(web.defaults.url)', ...named('a')]] });
  mirror.dispatch(trainerNavigation(getConditionalIfCreationPath()));
  await vi.waitFor(() => expect(place.querySelector('h2')?.textContent).toContain('New step 2'));
});

test('a condition that was given up does not turn the next check into one', async () => {
  const { mirror, place } = await openTrainer({ test: [named('a')] });
  mirror.dispatch(trainerNavigation(getConditionalIfCreationPath()));
  await vi.waitFor(() => expect(sentence()).toBe('IF '));
  await click(
    [...place.querySelectorAll('main button')].find(row => row.textContent!.startsWith('Variable'))!,
  );
  await vi.waitFor(() => expect(sentence()).toMatch(/^IF value of variable/));
  await click('Cancel');
  await isGone(place);
  await click('Assert');
  await vi.waitFor(() => expect(sentence()).toMatch(/^Assert/));
});

test('Enter saves a text for a field of one line, and begins a new line for a larger one', async () => {
  const enterText = (tag: string) =>
    `find_one({selector_type: "element", tag_name: "${tag}", label: "Note", uuid: "${tag}"}).enter_text("7")`;
  const { main, mirror, place } = await openTrainer({ test: [['input', 'textarea'].map(enterText)] });
  const step = (at: number) => getRecordedSteps(main.getState())[at] as TrainerStep & { inputValue: string };
  const open = async (at: number) => {
    mirror.dispatch(editStep([at], getRecordedSteps(mirror.getState())[at]!));
    await control('choose a variable');
    await vi.waitFor(() => expect(document.activeElement?.tagName).toBe('TEXTAREA'));
    await type('0');
    await press('Enter');
  };
  await open(0);
  await vi.waitFor(() => expect(step(0).inputValue).toBe('70'));
  await vi.waitFor(() => expect(readList(place)).toContain('|'));
  await open(1);
  await click('OK');
  await vi.waitFor(() => expect(step(1).inputValue).toBe('70\n'));
});

test('the element of a step can be checked without the page that has it', async () => {
  const pay = 'find_one({selector_type: "element", tag_name: "button", text: "Pay", uuid: "pay"}).click()';
  const { main } = await openTrainer({ test: [[pay]], session: { editInApp: true } });
  await click('Actions for step 1');
  await click('Add an assertion about it');
  await vi.waitFor(() => expect(sentence()).toMatch(/^Assert .*“Pay” button/));
  await click('OK');
  await vi.waitFor(() => expect(getRecordedSteps(main.getState())).toHaveLength(2));
  const [check] = getRecordedSteps(main.getState());
  expect(check!.generateZerezuzezo()).toBe(pay.replace('.click()', '.evaluate_presence("present").assert()'));
});

test('the test can be renamed, and has something to save then', async () => {
  const { main, place } = await openTrainer({ test: [named('a')] });
  await click(place.querySelector('header [aria-label=More]')!);
  await click('Test details');
  await control('Name');
  await type(' two');
  await press('Enter');
  await isGone(place);
  expect(main.getState().recordingState.present).toMatchObject({
    sessionName: 'Test two',
    testPristine: false,
  });
});
