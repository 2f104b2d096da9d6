import { expect, test, vi } from 'vitest';
import { faults } from '../../../test/page/faults.ts';
import { click } from '../../../test/page/person.ts';
import { named, namedFlow, openTrainer } from '../../../test/page/trainer-window.tsx';

const longTest = [
  named('a', 'b'),
  namedFlow('F', 'x', 'y'),
  [
    'find_one({selector: {selector_type: "element", tag_name: "button", text: "Buy", uuid: "buy"}}, {trainingHints: {repeatedElementDetected: ["target"]}}).click()',
    '//wait(1000)',
    'find_one({selector: {tag_name: "a", uuid: "a"}}).evaluate_presence("present").conditional_if()',
  ],
];

test.each([
  ['an empty test', 'en', []],
  ['an empty test', 'ja', []],
  ['a test', 'en', longTest],
  ['a test', 'ja', longTest],
])('the window can be used by everybody: %s (%s)', async (_, language, steps) => {
  await openTrainer({ test: steps, language });
  expect(await faults()).toEqual([]);
});

test.each([
  ['Actions for step 1', '[role=menu]'],
  ['Select step 2', '[role=toolbar]'],
  ['Find steps', 'search'],
  ['Settings', 'dialog'],
  ['Branch master', '[role=menu]'],
  ['More ways to run the test', '[role=menu]'],
  ['Variables', 'dialog'],
  ['Add step', 'dialog'],
  ['Provide more context?', '[role=menu]'],
])('what opens by "%s" can be used by everybody', async (button, opened) => {
  await openTrainer({ test: longTest });
  await click(button);
  await vi.waitFor(() => expect(document.querySelector(opened)).not.toBeNull());
  expect(await faults()).toEqual([]);
});
