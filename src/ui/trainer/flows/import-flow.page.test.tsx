import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { named, namedFlow, openTrainer, readList } from '../../../../test/page/trainer-window.tsx';
import { RazarevoAuthActions } from '../../../shell/channels/local-pages.ts';
import { getRecordedSteps } from '../../../trainer/store/selectors.ts';
import { receiveFlows } from '../../../trainer/store/slices/flows.ts';

const flows = [
  { ...namedFlow('Log in', 'x'), id: '1', version: 1, source_control_tags: { master: 1 } },
  {
    ...namedFlow('Add a customer', 'y'),
    id: '2',
    version: 1,
    source_control_tags: { master: 1 },
    parameters: [{ name: 'city', default_value: 'Kyoto' }, { name: 'name' }],
  },
];

async function openFlows() {
  const trainer = await openTrainer({ test: [named('a')] });
  trainer.main.dispatch(receiveFlows(flows as never));
  await click('Add step');
  await click((await control('All steps')).nextElementSibling!);
  await click('Filter by name or label');
  return trainer;
}

test('a flow comes in at the cursor, with the values that this test gives it', async () => {
  const { main, place } = await openFlows();
  await type('customer');
  await press('ArrowDown');
  await press('Enter');
  const city = await control('flow.city');
  await vi.waitFor(() => expect(document.activeElement).toBe(city));
  expect(await faults()).toEqual([]);
  await type('Osaka');
  await click('flow.name');
  await type('Ada');
  await press('Enter');
  await vi.waitFor(() => expect(readList(place)).toBe('Add a customer | a'));
  expect(getRecordedSteps(main.getState())[0]).toMatchObject({
    flowConfiguration: { parameters: { city: 'Osaka', name: 'Ada' } },
  });
});

test('a flow is found by what it does', async () => {
  const { place } = await openFlows();
  Object.assign(window, { __vorn_envConfig: { baseApiUrl: 'https://api.example' } });
  const { invoke } = window.desktopApi;
  window.desktopApi.invoke = async (channel: string, ...rest: unknown[]) =>
    channel === RazarevoAuthActions.GET_ACCESS_TOKEN ? 'token' : invoke(channel, ...rest);
  const ask = vi
    .spyOn(window, 'fetch')
    .mockImplementation(async () => Response.json({ flows: [{ invariant_id: 'Log in' }] }));
  await type('enter my password');
  await click('Search by what flows do');
  await click('Log in');
  await click('Insert');
  await vi.waitFor(() => expect(readList(place)).toBe('Log in | a'));
  expect(ask.mock.lastCall?.[1]?.body).toContain('"enter my password"');
});
