import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click } from '../../../../test/page/person.ts';
import { named, openTrainer } from '../../../../test/page/trainer-window.tsx';
import { say } from '../../../model/page/index.ts';
import { deleteStep } from '../../../trainer/store/slices/recording-state/actions.ts';

const button =
  'find_one({selector_type: "element", tag_name: "button", text: "Log in", id: "in", uuid: "b"}).click()';
const passed = { level: 'success', status: 'Passed' } as const;
const healed = { ...passed, find: { healedSelector: { tag_name: 'button', text: 'Sign in' } } };
const missed = { level: 'error', status: 'Failed', message: 'Gone', said: say`Could not find it.` } as const;

const count = (place: HTMLElement, words: string) => place.textContent.split(words).length - 1;

test('a replay that has come to its end says so in words, until the next one', async () => {
  const answers = [passed, healed, passed, missed];
  const { place } = await openTrainer({
    test: [[...named('a'), button]],
    runStep: async () => answers.shift()!,
  });
  const said = () => [...place.querySelectorAll('[role=status]')].map(status => status.textContent).join();
  await click('Play from the cursor');
  await vi.waitFor(() => expect(said()).toMatch(/Passed2 steps in \d+ seconds?\. 1 element has changed and/));
  await click('Play again from the start');
  await vi.waitFor(() => expect(place.textContent).toContain('Could not find it.'));
  expect(said()).not.toContain('Passed');
});

test('why a step has failed stands in its row alone, beside what helps', async () => {
  const runStep = vi.fn(async () => missed);
  const { main, place } = await openTrainer({ test: [[button, ...named('a')]], runStep });
  await click('Play from the cursor');
  await vi.waitFor(() =>
    expect(place.querySelector('[role=alert]')?.textContent).toMatch(/^Step 1 failed: C/),
  );
  const row = place.querySelector('li')!;
  expect([count(row, 'Could not find it.'), row.querySelector('[role=alert]')]).toEqual([1, null]);
  expect(place.querySelector('[role=alert]')!.clientHeight).toBeLessThan(2);
  expect(await faults()).toEqual([]);
  await click('Play this step');
  await vi.waitFor(() => expect(runStep).toHaveBeenCalledTimes(2));
  await click('Pick the element again');
  await vi.waitFor(() => expect(main.getState().selections.displayingOverlay).toBe(true));
  await click('Stop');
  await click('Cancel');
  await click('Disable');
  await vi.waitFor(() => expect(place.textContent).not.toContain('Pick the element again'));
});

test('why an entry of a menu is no use now can be read like any other text', async () => {
  vi.stubGlobal('__vorn_envConfig', { hasLocalRuns: true });
  const { main } = await openTrainer({ test: [named('a', 'b')] });
  main.dispatch(deleteStep([0]));
  await click('More ways to run the test');
  const entry = document.querySelector('[role=menuitem][aria-disabled=true]')!;
  const reason = [...entry.querySelectorAll('span')].find(
    each => each.textContent === 'Save the test first',
  )!;
  const softInk = document.body.appendChild(document.createElement('i'));
  softInk.style.color = 'var(--ink-soft)';
  expect(getComputedStyle(reason).color).toBe(getComputedStyle(softInk).color);
  for (let part: Element = reason; part !== entry.parentElement; part = part.parentElement!) {
    expect(getComputedStyle(part).opacity).toBe('1');
  }
  softInk.remove();
  vi.unstubAllGlobals();
});
