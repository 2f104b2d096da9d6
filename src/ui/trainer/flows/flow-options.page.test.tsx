import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { namedFlow, openTrainer } from '../../../../test/page/trainer-window.tsx';
import type { ExecuteFlowStep } from '../../../model/steps/index.ts';
import { getFlowParametersPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getRecordedSteps } from '../../../trainer/store/selectors.ts';

test('a flow gets a new parameter, a value for this test and a number of times', async () => {
  const flow = {
    ...namedFlow('Add a customer', 'x'),
    parameters: [
      { name: 'city', default_value: 'Kyoto' },
      { name: 'floor', default_value: 5 as never },
    ],
  };
  const { main, place } = await openTrainer({ test: [flow] });
  main.dispatch(trainerNavigation(getFlowParametersPath([0])));
  await click('Manage parameters');
  expect(place.textContent).not.toContain('are not changed');
  await click('Name');
  await press('End');
  await type('s');
  await vi.waitFor(() => expect(place.textContent).toContain('that use “floor” are not changed'));
  await press('Backspace');
  await click('Add a parameter');
  await type('city');
  await vi.waitFor(() => expect(place.textContent).toContain('Must be unique'));
  await type(' hall');
  await vi.waitFor(() => expect(place.textContent).not.toContain('Must be unique'));
  expect(await faults()).toEqual([]);
  await press('Enter');
  await vi.waitFor(() => expect(place.querySelector('dialog')).toBeNull());
  await click('flow.city_hall');
  await type('Nara');
  await click('How often the flow runs');
  await click('A fixed number of times');
  await click('Times');
  await type('0');
  await press('Enter');
  await vi.waitFor(() => expect(place.textContent).toContain('A whole number above 0'));
  await press('Backspace');
  await type('3');
  await press('Enter');
  await control('Add step');
  const [step] = getRecordedSteps(main.getState()) as ExecuteFlowStep[];
  expect(step!.flow!.parameters).toEqual([
    { name: 'city', default_value: 'Kyoto' },
    { name: 'floor', default_value: 5 },
    { name: 'city_hall', default_value: '' },
  ]);
  expect(step!.flowConfiguration).toEqual({
    parameters: { city_hall: 'Nara' },
    iterations: { iteration_type: 'fixed', iteration_value: 3 },
  });
});
