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
  'Actions for step 1',
  'Select step 2',
  'Find steps',
  'Settings',
  'Branch master',
  'More ways to run the test',
  'Variables',
  'Add step',
  'Provide more context?',
])('what opens by "%s" can be used by everybody', async button => {
  const { place } = await openTrainer({ test: longTest });
  const before = document.body.innerHTML;
  await click(button);
  await vi.waitFor(() => expect(document.body.innerHTML).not.toBe(before));
  await new Promise(resolve => setTimeout(resolve, 300));
  expect(await faults()).toEqual([]);
  expect(place.isConnected).toBe(true);
});
