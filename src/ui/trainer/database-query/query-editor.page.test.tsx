import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, type } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import { getLastStepForIndex } from '../../../model/steps/index.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import {
  getDatabaseQueryCreationPath,
  getDatabaseQueryEditPath,
  trainerNavigation,
} from '../../../trainer/store/navigation.ts';
import { getFlowSteps, getRecordedSteps } from '../../../trainer/store/selectors.ts';
import {
  backgroundCreateDatabaseQueryExecution,
  DatabaseActionTypes,
  receiveDatabaseConnections,
} from '../../../trainer/store/slices/database-connection.ts';
import { receiveSnippetsByWorkspace } from '../../../trainer/store/slices/snippets.ts';

const orders = {
  id: 's1',
  invariant_id: 'i1',
  workspace_id: 'w',
  version: 1,
  name: 'Orders',
  reusable: true,
  snippet_type: 'sql',
  body: btoa('SELECT id, email FROM orders WHERE status = :status'),
  parameters: [{ id: 'status', name: 'status', default_value: 'open' }],
  database_connection_id: 'db',
} as const;
const result = {
  columns: [{ name: 'id' }, { name: 'email' }],
  rows: [
    { id: 7, email: 'ada@example.test' },
    { id: 0, email: 'ben@example.test' },
  ],
  metadata: { row_count: 2, column_count: 2 },
};

async function openEditor(line?: string, language = 'en') {
  const trainer = await openTrainer({ test: [['echo("a")', ...(line ? [line] : [])]], language });
  const { main, place } = trainer;
  const asked = vi.fn();
  answer(backgroundCreateDatabaseQueryExecution, ({ request }) => async dispatch => {
    asked(request);
    dispatch({ type: DatabaseActionTypes.START_QUERY_EXECUTION, request });
    const execution = { ...request, id: `q${asked.mock.calls.length}`, status: 'complete', result };
    dispatch({ type: DatabaseActionTypes.RECEIVE_QUERY_EXECUTION, execution });
  });
  main.dispatch(receiveDatabaseConnections([{ id: 'db', name: 'Shop', database_type: 'postgres' }]));
  main.dispatch(receiveSnippetsByWorkspace([orders as never]));
  main.dispatch(trainerNavigation(line ? getDatabaseQueryEditPath([1]) : getDatabaseQueryCreationPath()));
  await vi.waitFor(() => expect(place.querySelector('#databaseAssertionFieldsContainer')).not.toBeNull());
  return {
    ...trainer,
    asked,
    says: (text: string) => vi.waitFor(() => expect(place.textContent).toContain(text)),
    hasClosed: () => vi.waitFor(() => expect(place.querySelector('#trainer-input-container')).not.toBeNull()),
  };
}

test.each([
  'database_query({snippet: {inlineSnippet: {body: "select \'1\'", database_connection_id: "db"}, parameterOverrides: []}})',
  'database_query({assertions: [{assertion: "equals", source: "result", target: "0.id", value: 1}], options: {onFailure: "FailTestAtEnd"}, snippet: {parameterOverrides: [{name: "status", value: "{{@web.defaults.url}}"}], snippetId: "s1", snippetInvariantId: "i1"}, variables: [{name: "id", source: "result", target: "0.id", value: "kept"}]})',
])('%s comes out of the editor as it went in', async line => {
  const { main, hasClosed } = await openEditor(line);
  const step = () => getLastStepForIndex(getFlowSteps(main.getState()), [1])!;
  const before = step();
  expect(before.generateZerezuzezo()).toBe(line);
  await click('Save');
  await hasClosed();
  expect(step()).not.toBe(before);
  expect(step().generateZerezuzezo()).toBe(line);
});

test('a query is chosen and tried, and its cells are checked and kept', async () => {
  const { main, place, asked, says, hasClosed } = await openEditor();
  await click('Save');
  await says('Choose a query, or write a new one');
  await click('Query');
  await click('Orders');
  await click('Run');
  await click('ben@example.test');
  await click('Add assertion');
  await control('Assertion passes');
  expect(asked.mock.lastCall![0].query_parameters).toEqual([{ name: 'status', value: 'open' }]);

  // The expected value follows the cell until somebody has typed another one.
  const target = await control('Target');
  await click(target);
  await press('Control+End');
  for (const _ of '1.email') await press('Backspace');
  await type('0.email');
  await vi.waitFor(() => expect(place.querySelector('[aria-pressed=true]')?.textContent).toContain('ada'));
  expect(await control('Value')).toHaveProperty('value', 'ada@example.test');
  await click('Value');
  await press('Control+End');
  await press('Backspace');
  await says('the result has “ada@example.test”');

  await click('Variables');
  await click('Add variable');
  await click('Variable name');
  await type('address');
  await click(place.querySelector('[role=tab]')!);
  await click('status');
  await type('paid');
  await press('Tab');
  await control('The query has changed since. Run it again to see what it gives now.');
  await click('Save');

  await hasClosed();
  expect(getRecordedSteps(main.getState())[0]!.generateZerezuzezo()).toBe(
    'database_query({assertions: [{assertion: "equals", source: "result", target: "0.email", value: "ada@example.tes"}], options: {onFailure: "FailImmediately"}, snippet: {parameterOverrides: [{name: "status", value: "paid"}], snippetId: "s1", snippetInvariantId: "i1"}, variables: [{name: "address", source: "result", target: "0.email"}]})',
  );
  const { user } = main.getState().variables.present.variables;
  expect(user.address).toMatchObject({ value: 'ada@example.test', variableType: 'database' });
});

test.each(['en', 'ja'])('the editor can be used by everybody (%s)', async language => {
  const line =
    'database_query({assertions: [{assertion: "equals", source: "metadata", target: "row_count", value: 1}], snippet: {parameterOverrides: [], snippetId: "s1", snippetInvariantId: "i1"}})';
  const { place } = await openEditor(line, language);
  const buttons = () => [...place.querySelectorAll<HTMLElement>('button')];
  await click(buttons().find(button => /^(Run|実行)$/.test(button.textContent))!);
  await vi.waitFor(() => expect(place.querySelector('td button')).not.toBeNull());
  expect(await faults()).toEqual([]);
  await click(buttons().find(button => /^(Edit query|クエリを編集)$/.test(button.textContent))!);
  await vi.waitFor(() => expect(place.querySelector('[name="parameters.0.name"]')).not.toBeNull());
  expect(await faults()).toEqual([]);
});
