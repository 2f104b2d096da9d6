/*
 * Tests the variables page as a person would use it, by clicking and typing in an opened trainer
 * window, with a fixed service in place of the real one. Each test opens its own trainer with the
 * same three inputs, then checks both the page and the store. Because updates arrive
 * asynchronously, most expectations after an action wait until they hold.
 */
import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import { trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getTrainingSessionInitialState, getVariables } from '../../../trainer/store/selectors.ts';
import { initializeVariables } from '../../../trainer/store/slices/variables.ts';

/**
 * The order is deliberately unsorted, a9 refers to b and so resolves to "Kyoto", and a10 has no
 * default value.
 */
const inputs = [
  { name: 'user.b', default_value: 'Kyoto' },
  { name: 'user.a10', default_value: '' },
  { name: 'user.a9', default_value: '{{@user.b}}' },
];

/**
 * The scenario ids of each table match the entries listed under its id below.
 */
const tables = [
  { id: 't1', name: 'Towns', scenario_ids: ['s1', 's2'] },
  { id: 't2', name: 'People', scenario_ids: ['s3'] },
];
/**
 * The blank name of s1 makes the form call it "Row 1". The two rows of t1 give b different values,
 * which tells them apart after applying.
 */
const scenarios: Record<string, object[]> = {
  t1: [
    { id: 's1', name: ' ', variables: [{ name: 'b', value: 'Oslo' }] },
    { id: 's2', name: 'South', variables: [{ name: 'b', value: 'Rome' }] },
  ],
  t2: [{ id: 's3', name: 'Ada' }],
};
const none = async () => ({});
const service = {
  applications: { queryApplications: async () => ({ applications: [{ id: 'shop', name: 'Shop' }] }) },
  credentials: { queryCredentials: none },
  environments: {
    queryEnvironments: async () => ({ environments: [{ id: 'live', name: 'Live' }] }),
    getEnvironment: async (id: string) => ({ id, name: 'Live', variables: {} }),
  },
  deployments: {
    // This deployment joins the application and the environment, and its uri is what the start
    // address is filled with.
    queryDeployments: async () => ({
      deployments: [{ id: 'd', application_id: 'shop', environment_id: 'live', uri: 'https://live.example' }],
    }),
  },
  dataTables: {
    queryDataTables: async () => ({ dataTables: tables }),
    queryScenarios: async (id: string) => ({ scenarios: scenarios[id] }),
  },
};

async function openVariables(language = 'en') {
  // The rest of the initial journey is kept, and only the name and the variables are replaced.
  const journey = { ...getTrainingSessionInitialState().journey, name: 'Order', variables: { inputs } };
  const trainer = await openTrainer({
    language,
    service,
    test: [['echo("a")']],
    session: { journey, credentials: { name: 'Ada', properties: { password: 'secret' } } },
  });
  trainer.main.dispatch(trainerNavigation('/trainer/variables'));
  // The screen is loaded on demand, so the table appears some time after the navigation.
  await vi.waitFor(() => expect(trainer.place.querySelector('table')).not.toBeNull());
  // Reads the store, where values are resolved and unmasked, unlike on the page.
  const valueNow = (name: string) => getVariables(trainer.main.getState())[name]?.value;
  return {
    ...trainer,
    valueNow,
    declared: () => trainer.main.getState().training.trainingSession.journey.variables,
  };
}

/**
 * The first column holds the displayed names, in the order of the rows.
 */
const namesIn = (place: HTMLElement) =>
  [...place.querySelectorAll<HTMLElement>('td:nth-of-type(1) code')].map(cell => cell.textContent);

test.each(['en', 'ja'])('the variables can be used by everybody (%s)', async language => {
  const { place } = await openVariables(language);
  expect(await faults()).toEqual([]);
  expect(place.textContent).not.toContain('secret');
  // The first button in the main area opens the variables of the test, so that the second check
  // covers this panel too. Its three checkboxes stand for the three inputs.
  place.querySelector<HTMLElement>('main button')!.click();
  await vi.waitFor(() => expect(place.querySelectorAll('tbody [type=checkbox]')).toHaveLength(3));
  expect(await faults()).toEqual([]);
});

test('a value for this session, and back to the initial one', async () => {
  const { place, valueNow } = await openVariables();
  // Natural order puts 9 before 10. The slice leaves aside the other variables that a session has.
  expect(namesIn(place).slice(0, 3)).toEqual(['a9', 'a10', 'b']);
  await click('Find a variable');
  await type('b');
  await vi.waitFor(() => expect(namesIn(place)).toEqual(['b']));
  // The field keeps number 2 although b is the only row left, as a9 and a10 hold 0 and 1 in the
  // full list.
  await click('variables.2.currentValue');
  await type('Nara');
  // Leaving the field is what saves the value.
  await press('Tab');
  await vi.waitFor(() => expect(valueNow('user.b')).toBe('Nara'));
  await click('Restore initial value');
  await vi.waitFor(() => expect(valueNow('user.b')).toBe('Kyoto'));
  // After restoring, the field is empty and the initial value is back as its placeholder.
  expect(await control('variables.2.currentValue')).toMatchObject({ value: '', placeholder: 'Kyoto' });
});

test('a secret is hidden under every name that it gets', async () => {
  const { place, valueNow, main } = await openVariables();
  const text = '{{@app.defaults.password}}!';
  await click('Find a variable');
  await type('b');
  await click('variables.2.currentValue');
  await type(text);
  await press('Tab');
  // The store has the resolved text, while the field below shows only the mask.
  await vi.waitFor(() => expect(valueNow('user.b')).toBe('secret!'));
  expect(await control('variables.2.currentValue')).toHaveProperty('value', '************');

  // The same pattern now serves as the default value, so the initial value has to be masked as
  // well.
  const { trainingSession } = main.getState().training;
  const variables = { inputs: [{ name: 'user.b', default_value: text }] };
  main.dispatch(
    initializeVariables({ ...trainingSession, journey: { ...trainingSession.journey, variables } }),
  );
  await vi.waitFor(() => expect(place.querySelector('tbody')!.textContent).toContain('************'));
  // The text content of the page does not include what input fields hold, so values and
  // placeholders are collected separately.
  const fields = [...place.querySelectorAll('input')].flatMap(({ value, placeholder }) => [
    value,
    placeholder,
  ]);
  expect([place.textContent, ...fields].join()).not.toContain('secret');
});

test('variables of the test are added, renamed and deleted', async () => {
  const { place, valueNow, declared } = await openVariables();
  await click('Variables of the test');
  await click('Select a10');
  await click('Delete a10');
  // Deleting a selected variable has to take it out of the selection too, which leaves nothing to
  // delete.
  expect(await control('Delete selected')).toHaveProperty('disabled', true);
  await click('New variable');
  // This name is already taken by user.b, so applying is going to fail.
  await type('b');
  // With unsaved changes Escape asks first, and the editor stays open.
  await press('Escape');
  await click('Keep editing');
  await vi.waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull());
  await click('Apply');
  await vi.waitFor(() => expect(place.textContent).toContain('Another variable has this name'));
  // A list that fails validation leaves the declared variables untouched.
  expect(declared()).toEqual({ inputs });
  // The new variable stands first, so this is its name field, and the added 2 turns b into b2.
  await click(place.querySelector('td input[type=text]')!);
  await type('2');
  await press('Enter');
  await vi.waitFor(() => expect(namesIn(place).slice(0, 3)).toEqual(['a9', 'b', 'b2']));
  expect(declared()!.inputs!.map(({ name }) => name)).toEqual(['user.b2', 'user.b', 'user.a9']);
  // The reference in a9 still resolves through b, and the deleted a10 is gone from the session.
  expect([valueNow('user.a9'), valueNow('user.a10')]).toEqual(['Kyoto', undefined]);
});

test('a session trains with a scenario of a data table', async () => {
  const { place, valueNow } = await openVariables();
  const choose = async (field: string, option: string) => {
    await click(field);
    await type(option);
    await press('Enter');
    // Leaves the field once Enter has picked the option, before the next one is used.
    (document.activeElement as HTMLElement).blur();
  };
  await click('Session settings');
  // Nothing differs from the session's configuration yet.
  expect(await control('Apply')).toHaveProperty('disabled', true);
  await choose('Application', 'Shop');
  await choose('Environment', 'Live');
  expect(await control('Start address')).toHaveProperty('value', 'https://live.example');
  expect(await faults()).toEqual([]);

  // The first scenario of a table is proposed, and the user's choice stays.
  await click('Take values from a data table');
  await choose('Data table', 'People');
  await vi.waitFor(async () => expect(await control('Row')).toHaveProperty('value', 'Ada'));
  await choose('Data table', 'Towns');
  await vi.waitFor(async () => expect(await control('Row')).toHaveProperty('value', 'Row 1'));
  await choose('Row', 'South');
  await vi.waitFor(() => expect(place.textContent).toContain('Rome'));
  expect(await faults()).toEqual([]);
  await click('Apply');
  // This column heading belongs to the list, so finding it shows that the panel has closed.
  await vi.waitFor(() => expect(place.textContent).toContain('Initial value'));
  // "Rome" comes from the row "South", which replaces the default "Kyoto", and the address from
  // the deployment.
  expect([valueNow('user.b'), valueNow('web.defaults.url')]).toEqual(['Rome', 'https://live.example']);
});
