/*
 * Runs the trainer in a real page and writes descriptions, flow names and notes the way a person
 * would, by clicks and keys. Each test opens its own trainer, and the flow tests also dispatch to
 * its stores directly. Results are polled with vi.waitFor, because the page follows an action only
 * after some renders.
 */
import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import {
  click,
  compose,
  confirmComposition,
  control,
  hover,
  press,
  type,
} from '../../../../test/page/person.ts';
import { named, openTrainer } from '../../../../test/page/trainer-window.tsx';
import { placeFlow } from '../../../trainer/recording/reusable-flows.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import { createFlow, updateFlow } from '../../../trainer/store/requests/recording.ts';
import {
  RecordingActionTypes,
  selectAllSteps,
} from '../../../trainer/store/slices/recording-state/actions.ts';
import { createFlowToName } from '../steps/new-flow.ts';

/**
 * Opens a trainer with one step and its description editor. The returned `edit` opens the editor
 * again, and `sentence` reads the row afresh on each call, as the element may have been replaced.
 */
async function openDescription() {
  const { place } = await openTrainer({ test: [named('a')] });
  const sentence = () => place.querySelector('li [aria-expanded]')?.textContent;
  const edit = async () => {
    await click('Actions for step 1');
    await click('Change description');
    // Keys go to the focused element, so typing has to wait until the text field has the focus.
    await vi.waitFor(() => expect(place.querySelector('textarea')).toBe(document.activeElement));
  };
  await edit();
  return { place, sentence, edit };
}

// The quotes and the backslash at the end check that the words survive being stored in the step.
test('a step is described in own words, and in its own ones again when they are removed', async () => {
  const { sentence, edit } = await openDescription();
  await type('Say "hi" \\');
  await press('Enter');
  await vi.waitFor(() => expect(sentence()).toBe('Say "hi" \\'));
  await edit();
  // The editor selects its whole text on focus, so a single Delete clears it.
  await press('Delete');
  await press('Enter');
  await vi.waitFor(() => expect(sentence()).toBe('Echo: “a”'));
});

// Escape and a blur end the editor in opposite ways. It accepts only the first ending, so a blur
// that follows Escape can't save "new" after all.
test('Escape leaves the words as they were, and a click elsewhere keeps the new ones', async () => {
  const { place, sentence, edit } = await openDescription();
  await type('new');
  await press('Escape');
  await vi.waitFor(() => expect(sentence()).toBe('Echo: “a”'));
  // The focus has to return to the row, or the arrow keys would no longer reach the step list.
  expect(document.activeElement?.textContent).toBe('Echo: “a”');
  await edit();
  await type('newer');
  // A click on the heading takes the focus from the field, and its blur handler submits.
  await click(place.querySelector('h1')!);
  await vi.waitFor(() => expect(sentence()).toBe('newer'));
});

test('a new flow asks for its name at once, and the rows below stay where they are', async () => {
  const { place, mirror } = await openTrainer({ test: [named('a')] });
  mirror.dispatch(createFlowToName());
  await vi.waitFor(() => expect(place.querySelector('textarea')).toBe(document.activeElement));
  expect(place.querySelector('textarea')!.value).toBe('New flow');
  const below = () => [...place.querySelectorAll('li')].map(row => row.getBoundingClientRect().top);
  // Measured while the name field is open and compared exactly afterwards: a field of another
  // height than the sentence would shift the rows below it.
  const whileNamed = below();
  await type('Log in');
  await press('Enter');
  await vi.waitFor(() => expect(place.querySelector('textarea')).toBeNull());
  expect(place.textContent).toContain('Log in');
  expect(below()).toEqual(whileNamed);
});

test('the name of a long flow is asked for in sight, and then the cursor is back', async () => {
  const names = Array.from({ length: 60 }, (_, at) => `s${at}`);
  const { main, mirror, place } = await openTrainer({ test: [named(...names)] });
  // The steps have the indexes 0 to 59, so 60 puts the cursor behind the last one, far from the
  // top, where the flow made of all steps will stand.
  main.dispatch({ type: RecordingActionTypes.GO_TO_STEP, stepIndex: [60] });
  const cursor = () => place.querySelector('[data-testid=cursor]');
  await vi.waitFor(() => expect(cursor()).not.toBeNull());
  main.dispatch(selectAllSteps());
  mirror.dispatch(createFlowToName());
  await vi.waitFor(() => expect(place.querySelector('textarea')).toBe(document.activeElement));
  // Lets twelve frames pass so that scrolling can settle before the positions are measured; a
  // single early reading could catch the list on its way.
  for (let frame = 0; frame < 12; frame++) await new Promise(requestAnimationFrame);
  const field = place.querySelector('textarea')!.getBoundingClientRect();
  const list = place.querySelector('[data-virtuoso-scroller]')!.getBoundingClientRect();
  expect(field.top).toBeGreaterThanOrEqual(list.top);
  await type('Log in');
  await press('Enter');
  // The list renders only rows near the visible part, so finding the cursor again means that the
  // list has gone back to it.
  await vi.waitFor(() => expect(cursor()).not.toBeNull());
});

// The wish to name a flow must not outlive the failed attempt, or the next flow, made without it,
// would open a name field.
test('a flow that could not be made leaves other flows alone', async () => {
  const { place, mirror } = await openTrainer({ test: [named('a')] });
  // The refusal holds for the first creation only. It is awaited to its end before the answer is
  // replaced, so that the second creation succeeds.
  answer(updateFlow, () => () => Promise.reject(new Error('No')));
  await mirror.dispatch(createFlowToName());
  answer(updateFlow, placeFlow);
  mirror.dispatch(createFlow({ description: 'Pay' }));
  await vi.waitFor(() => expect(place.textContent).toContain('Pay'));
  expect(place.querySelector('textarea')).toBeNull();
});

test('a note of several lines is kept with the step', async () => {
  const { place } = await openTrainer({ test: [named('a')] });
  await click('Actions for step 1');
  await click('Notes');
  await vi.waitFor(() => expect(place.querySelector('textarea')).toBe(document.activeElement));
  expect(await faults()).toEqual([]);
  // The backslash before an n, the quotes and the real line break would each come back changed if
  // escaping were wrong on the way in or out. The tooltip and the reopened field are both compared
  // with the exact text.
  await type('C:\\new "hi"\nand "bye"');
  await click('OK');
  await vi.waitFor(() => expect(place.querySelector('form')).toBeNull());
  await hover(await control('Note'));
  await vi.waitFor(() =>
    expect(document.querySelector('[role=tooltip]')?.textContent).toBe('C:\\new "hi"\nand "bye"'),
  );
  await click('Note');
  await vi.waitFor(() => expect(place.querySelector('textarea')?.value).toBe('C:\\new "hi"\nand "bye"'));
});

// While an input method is composing, Enter belongs to it. The editor ignores such keys, so the
// field is still there after the confirmation, and only the next Enter submits.
test('the Enter that confirms Japanese words does not end the writing', async () => {
  const { place, sentence } = await openDescription();
  await compose('ろぐ');
  await confirmComposition('ログイン');
  expect(place.querySelector('textarea')?.value).toBe('ログイン');
  await press('Enter');
  await vi.waitFor(() => expect(sentence()).toBe('ログイン'));
});
