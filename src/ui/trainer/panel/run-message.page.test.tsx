import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click } from '../../../../test/page/person.ts';
import { named, namedFlow, openTrainer } from '../../../../test/page/trainer-window.tsx';
import { say } from '../../../model/page/index.ts';
import type { Flow } from '../../../model/steps/index.ts';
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

const condition =
  'find_one({selector_type: "element", tag_name: "b", uuid: "b"}).extract_attribute("innerText").evaluate_condition("equals", "x").conditional_if()';
const branch = [condition, ...named('held'), 'conditional_end()'];

test.each<[string, (Flow | string[])[], RegExp, string[]]>([
  [
    'a flow that runs 0 times',
    [namedFlow('F', 'a'), named('b')],
    /^Passed1 step in \d+ seconds?\. 1 flow did not run\.$/,
    ['Did not run', 'Passed'],
  ],
  ['only disabled steps', [['//echo("a")']], /^Nothing ran$/, []],
  ['a condition that does not hold', [branch], /^Condition not met$/, ['Condition not met']],
  [
    'a flow whose condition does not hold',
    [{ ...namedFlow('F'), script: branch.join('\n') }],
    /^Condition not met$/,
    ['Condition not met', 'Condition not met'],
  ],
])('a replay says "Passed" only where something was done: %s', async (_, test, summary, signs) => {
  const { place } = await openTrainer({
    test,
    session: {
      journey: {
        iterations: { 0: { iteration_type: 'fixed', iteration_value: signs[0] === 'Did not run' ? 0 : 1 } },
      },
    } as never,
    runStep: async step => ('wrapInConditional' in step && step.wrapInConditional ? missed : passed),
  });
  await click('Play from the cursor');
  const said = () => [...place.querySelectorAll('[role=status]')].map(status => status.textContent);
  const isSaid = expect.stringMatching(summary);
  await vi.waitFor(() => expect(said()).toContainEqual(isSaid), { timeout: 10_000 });
  expect([...place.querySelectorAll('li svg[role=img]')].map(sign => sign.ariaLabel)).toEqual(signs);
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
  // Nobody has to be told how a step went that runs no more.
  await vi.waitFor(() => expect(place.querySelector('li')!.textContent).not.toMatch(/find it|Pick the/));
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
