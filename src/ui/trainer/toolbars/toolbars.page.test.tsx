/*
 * Tests the toolbars in an opened trainer, through what a person can see, click and press. Most
 * steps wait with `vi.waitFor`, because the page follows the store and the replay with a delay.
 * Some tests dispatch to the store directly, to move the cursor or delete steps without going
 * through the page.
 */
import { expect, test, vi } from 'vitest';
import { click, control, hover, press } from '../../../../test/page/person.ts';
import { named, namedFlow, openTrainer, readList } from '../../../../test/page/trainer-window.tsx';
import { setStepCursor } from '../../../trainer/replay/cursor.ts';
import { MASTER_BRANCH, switchBranchWithWarning } from '../../../trainer/store/slices/branches.ts';
import { deleteFlow, deleteStep } from '../../../trainer/store/slices/recording-state/actions.ts';
import { resetReplayResponse } from '../../../trainer/store/slices/replay.ts';

/**
 * In the list's text form, `|` stands for the cursor: 'a |' is a test played to its end, '| b d'
 * one with the cursor at the start.
 */
const shows = (place: HTMLElement, list: string) => vi.waitFor(() => expect(readList(place)).toBe(list));

/**
 * Names the buttons within `bar` that can be used, in document order, so a comparison also checks
 * their order. A button disabled by attribute or by `aria-disabled` is left out; one without a
 * label, such as 'Rec', goes by its text.
 */
const usable = (bar: string): string[] =>
  [...document.querySelectorAll<HTMLButtonElement>(`${bar} button:enabled:not([aria-disabled=true])`)].map(
    button => button.ariaLabel ?? button.textContent!,
  );

test('the controls of a run, from the start of the test to its end', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  // Keeps the step running until the test resolves it, so that the bar can be looked at in the
  // middle of a replay.
  const ended = Promise.withResolvers<{ level: 'success' }>();
  const { place } = await openTrainer({ test: [named('a')], runStep: () => ended.promise });
  const always = ['Rec', 'Back to the start'];
  const more = 'More ways to run the test';
  // Undo and redo are missing here, as nothing has been edited yet.
  expect(usable('.replay-toolbar')).toEqual([...always, 'Play from the cursor', more, 'Play one step']);
  await click('Play from the cursor');
  await vi.waitFor(() => expect(usable('.replay-toolbar')).toEqual(['Pause']));
  ended.resolve({ level: 'success' });
  await shows(place, 'a |');
  await vi.waitFor(() =>
    expect(usable('.replay-toolbar')).toEqual([...always, 'Play again from the start', more]),
  );
});

test('a flow that was just recorded at the end of the test leaves nothing to play but all of it again', async () => {
  const { main } = await openTrainer({ test: [named('a'), namedFlow('F', 'x')] });
  // Before the only step of the flow, so there is still something to play.
  main.dispatch(setStepCursor({ stepIndex: [1, 0] }));
  await control('Play from the cursor');
  // Below that step but still inside the flow, which is the last entry: nothing is left.
  main.dispatch(setStepCursor({ stepIndex: [1, 1] }));
  await control('Play again from the start');
});

test('without a test browser nothing is recorded, and only the saved test runs', async () => {
  vi.stubGlobal('__vorn_envConfig', { hasLocalRuns: true });
  const { main } = await openTrainer({ test: [named('a', 'b')], session: { editInApp: true } });
  expect(usable('.replay-toolbar')).toEqual(['Run on this computer']);
  // The deletion is an unsaved change: it disables the local run and gives undo something to take
  // back.
  main.dispatch(deleteStep([0]));
  await vi.waitFor(() => expect(usable('.replay-toolbar')).toEqual(['Undo']));
  vi.unstubAllGlobals();
});

test('a test with steps that the workspace does not include can be edited, not run', async () => {
  await openTrainer({ test: [['await_pdf({"uuid":"t"}).check_download({})']] });
  const button = await control('Play one step');
  expect(button).toHaveProperty('disabled', true);
  await hover(button);
  await vi.waitFor(() => expect(document.body.textContent).toContain('steps that need PDF steps'));
});

test('the test is not saved while steps are faulty, and their lines are said', async () => {
  const faulty = { ...namedFlow('F'), script: 'wait(1)\nconditional_end()' };
  const { main, place } = await openTrainer({ test: [named('a'), faulty, ['conditional_end()', 'wait(1)']] });
  // Takes away the wait, only to have a change that can be saved.
  main.dispatch(deleteStep([3]));
  await vi.waitFor(async () => expect(await control('Save')).toHaveProperty('disabled', false));
  await press('Control+s');
  const refusal = 'Validation errors on line(s) 3, 2.2';
  await vi.waitFor(() => expect(place.textContent).toContain(refusal));
  // Resets the answer to the first attempt, lest its text satisfy the same check after the second.
  main.dispatch(resetReplayResponse());
  main.dispatch(switchBranchWithWarning(MASTER_BRANCH));
  await click('Save first');
  await vi.waitFor(() => expect(place.textContent).toContain(refusal));
  // The refused save has also called off the switch to the other branch.
  expect(main.getState().branches.pendingBranchSwitch).toBeNull();
  main.dispatch(deleteStep([2]));
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')?.textContent).toMatch(/line\(s\) 2\.2$/));
  main.dispatch(deleteFlow([1]));
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')).toBeNull());
});

test('selected steps are dealt with together', async () => {
  const { place } = await openTrainer({ test: [named('a', 'b', 'c', 'd')] });
  await click('Select step 1');
  await click('Select step 3');
  await vi.waitFor(() => expect(place.querySelector('[role=toolbar]')?.textContent).toBe('2 steps'));
  await click('Delete selected steps');
  await shows(place, '| b d');
  await vi.waitFor(() => expect(place.querySelector('[role=toolbar]')).toBeNull());
  // Undo brings back the deleted steps and their selection with them.
  await click('Undo');
  await shows(place, '| a b c d');
  await vi.waitFor(() => expect(place.querySelector('[role=toolbar]')?.textContent).toBe('2 steps'));
  await press('Escape');
  await vi.waitFor(() => expect(place.querySelector('[role=toolbar]')).toBeNull());
});

test('selected steps that are running stay as they are', async () => {
  // The promise never settles, so the replay lasts until the test is over.
  const { place } = await openTrainer({ test: [named('a', 'b')], runStep: () => new Promise(() => {}) });
  await click('Select step 1');
  // Shows that there was more to use before the replay, so that the single button left afterwards
  // means something.
  await vi.waitFor(() => expect(usable('[role=toolbar]').length).toBeGreaterThan(1));
  await click('Play from the cursor');
  await vi.waitFor(() => expect(usable('[role=toolbar]')).toEqual(['Clear selection']));
  await click('Clear selection');
  await vi.waitFor(() => expect(place.querySelector('[role=toolbar]')).toBeNull());
});
