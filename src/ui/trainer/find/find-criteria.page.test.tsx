import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import type { TrainerStep } from '../../../model/steps/index.ts';
import { getRecordedSteps } from '../../../trainer/store/selectors.ts';

const repeated = `find_one({selector: {selector_type: "element", tag_name: "button", text: "Buy", class_name: "buy", uuid: "buy"}, shadowParents: [{selector_type: "element", tag_name: "shop-card", uuid: "card"}]}, {trainingHints: {repeatedElementDetected: ["target"], confidenceLevel: "low"}})`;

async function openCriteria() {
  const { main, place } = await openTrainer({ test: [[`${repeated}.click()`]] });
  const step = () => getRecordedSteps(main.getState())[0] as TrainerStep & Record<string, any>;
  await click('Provide more context?');
  await click('Quick edit');
  await vi.waitFor(() => expect(place.textContent).toContain('Quick edit mode'));
  expect(await faults()).toEqual([]);
  return { place, step };
}

test('a saved step is told which element it means, without the page at hand', async () => {
  const { place, step } = await openCriteria();
  await click('Customize: Text');
  await click('Enter value');
  await press('Backspace');
  const [, done] = await vi.waitFor(() => {
    const buttons = [...place.querySelectorAll('button')].filter(({ textContent }) => textContent === 'OK');
    expect(buttons).toHaveLength(2);
    return buttons;
  });
  await click(done!);
  expect(await control('Its text contains “Bu”')).toHaveProperty('checked', true);
  await vi.waitFor(() => expect(place.querySelectorAll('form')).toHaveLength(1));
  await click('OK');
  await control('View criteria');
  expect(step().findDescriptor.configuration).toEqual({
    propertyPreferences: { text: { comparator: 'contains', intended: true, value: 'Bu' } },
  });
  expect(step().findDescriptor.shadowParents).toMatchObject([{ tag_name: 'shop-card' }]);
  expect(step().findOptions).toMatchObject({
    autoHealOptions: { isAutoHealAuthorized: false },
    trainingHints: { repeatedElementDetected: ['target'], confidenceLevel: 'low' },
  });
});

test('a find that heals goes on doing so when its form is saved as it was', async () => {
  const line = `${repeated.replace('trainingHints', 'waitUntil: {timeoutSeconds: 20}, trainingHints').replace('uuid: "buy"}', 'uuid: "buy"}, configuration: {propertyPreferences: {text: {intended: true, comparator: "equals", value: "Buy"}}}')}.click()`;
  const { main, place } = await openTrainer({ test: [[line]] });
  await click('View criteria');
  await vi.waitFor(() => expect(document.body.textContent).toContain('Its text is “Buy”'));
  await click('Quick edit');
  await vi.waitFor(() => expect(place.textContent).toContain('then auto-heals'));
  await click('OK');
  await control('View criteria');
  const { findOptions } = getRecordedSteps(main.getState())[0] as TrainerStep & Record<string, any>;
  expect(findOptions).toMatchObject({
    waitUntil: { timeoutSeconds: 20 },
    autoHealOptions: { isAutoHealAuthorized: true },
  });
});

test('quotes that the page shows are those of its criteria', async () => {
  const line = repeated.replace('text: "Buy"', 'text: "Buy \\\\\\"now\\\\\\""');
  await openTrainer({ test: [[`${line}.click()`]] });
  await click('Provide more context?');
  await click('Quick edit');
  await click('Its text is “Buy "now"”');
  await click('Customize: Text');
  expect(await control('Enter value')).toHaveProperty('value', 'Buy "now"');
});

test('a condition offers the variables of the test', async () => {
  await openTrainer({ test: [[`${repeated}.click()`]] });
  await click('Provide more context?');
  await click('Quick edit');
  await click('Customize: Text');
  await click('Enter value');
  await type(' {{@app.u');
  await vi.waitFor(() => expect(document.querySelector('[role=option]')?.textContent).toBe('app.url'));
  await press('Enter');
  expect(await control('Enter value')).toHaveProperty('value', 'Buy {{@app.url}}');
});

test.each([
  ['Cancel', () => click('Cancel')],
  ['Escape', () => press('Escape')],
])('leaving the form by %s changes nothing', async (_, leave) => {
  const { place, step } = await openCriteria();
  const before = step();
  await click('Its text is “Buy”');
  await leave();
  await vi.waitFor(() => expect(place.textContent).toContain('Provide more context?'));
  expect(step()).toBe(before);
});

test('who picks the element again does so with the next click in the page', async () => {
  const { main } = await openTrainer({ test: [[`${repeated}.click()`]] });
  await click('Provide more context?');
  await click('Pick the element again');
  await vi.waitFor(() => expect(main.getState().selections.displayingOverlay).toBe(true));
});
