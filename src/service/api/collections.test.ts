/*
 * Checks the local service through its client: filters, refusals, counted steps, branches,
 * replaced records and database connections. All tests share one service and one sample workspace,
 * so records of earlier tests stay. The first test expects exact lists and therefore has to run
 * before the others add theirs.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startLocalService } from '../../../test/local-service.ts';

let service: Awaited<ReturnType<typeof startLocalService>>;
beforeAll(async () => {
  service = await startLocalService();
});
afterAll(() => service.close());

const workspace_id = 'sample-workspace';
const organization_id = workspace_id;

/**
 * The client rejects with the response itself, from which status and message are read. A call that
 * succeeds gives a text that equals no expected pair, so the test fails.
 */
const refusal = (call: Promise<unknown>): Promise<unknown> =>
  call.then(
    () => 'no refusal',
    async response => [response.status, (await response.json()).message],
  );

test('a list holds what was asked for, and an unknown question is refused', async () => {
  const { tests, flows, snippets, deployments, fileUploads } = service.api;
  for (const label of ['a', 'b', 'c']) {
    await tests.createTest({ organization_id, name: label, labels: [{ name: label }] });
  }
  // The first list holds labels to include, the second labels to leave out.
  const names = async (...query: [string[]?, string[]?]) =>
    (await tests.queryTests(workspace_id, ...query)).journeys!.map(({ name }) => name);
  // One fitting label is enough, and the order is that of the records, not of the question.
  expect(await names(['b', 'a'])).toEqual(['a', 'b']);
  // "Invoices" has neither label, so leaving out "a" and "b" keeps it beside "c".
  expect(await names(undefined, ['b', 'a'])).toEqual(['Invoices', 'c']);

  const { journeys } = await tests.queryTestsByType(workspace_id, 'api');
  expect(journeys!.map(({ name }) => name)).toEqual(['Invoices']);

  // Saved without "reusable", which counts as false, so the query for reusable snippets must not
  // return it.
  await snippets.createSnippet({ workspace_id, name: 'Once', snippet_type: 'javascript' });
  const found = (await snippets.querySnippets(workspace_id, 'javascript', true)).snippets;
  expect(found!.map(({ name }) => name)).toEqual(['Amount with tax']);

  const script = 'evaluate_js({"snippetId": "sample-amount-with-tax"})';
  // Two flows that differ only in whether their script names a snippet.
  for (const fields of [{ script }, { script: 'echo("Hi")' }]) {
    await flows.createFlow({ workspace_id, flow_type: 'zerezuzezo', ...fields } as never);
  }
  const scripts = async (...query: [boolean?, string?]) =>
    (await flows.queryFlows(workspace_id, undefined, false, ...query)).flows!.map(flow => flow.script);
  expect(await scripts(true)).toEqual([script]);
  expect(await scripts(undefined, 'another')).toEqual([]);
  expect((await deployments.queryDeployments(workspace_id, 'another')).deployments).toEqual([]);

  // A filter that was silently ignored would return the whole list as if it were the answer.
  expect(await refusal(fileUploads.queryFileUploads(workspace_id, 'a-test'))).toEqual([
    400,
    'The local service does not know "journey_id" here.',
  ]);
  expect(await refusal(service.api.schedules.queryRunPolicyLabels(workspace_id))).toEqual([
    404,
    'The local service has no such address.',
  ]);
});

test('the overview counts the requests of an API test, also those in folders', async () => {
  const { tests, flows } = service.api;
  // Counts to 3: the first entry is one request, as the "item" in its body is no folder; the
  // second is a folder with one request, a folder with one more and an empty folder.
  const item = [{ request: { body: { item: {} } } }, { item: [{}, { item: [{}] }, { item: [] }] }];
  const flow = await flows.createFlow({ workspace_id, flow_type: 'api', api_steps: { item } } as never);
  const { id } = await tests.createTest({ organization_id, name: 'Folders', flows: [flow.id!] });
  const overview = await fetch(`${service.addresses.api}/test/overview?organization_id=${workspace_id}`, {
    headers: { authorization: `Bearer ${service.accessToken}` },
  });
  const found = (await overview.json()).tests.find((test: { id: string }) => test.id === id);
  expect(found.steps).toBe(3);
});

test('a branch has its name for itself, and its edits go and come back with it', async () => {
  const { tests, branches } = service.api;
  const { id } = await tests.createTest({ organization_id, name: 'Pay' });
  const create = () => branches.createBranch({ workspace_id, name: 'spring' });
  const first = await create();
  // Changes the test on the branch only; "master" still says "Pay" at the end.
  await tests.updateTest(id!, { name: 'Pay in spring' }, 'spring');
  // The check runs after the new record is written, so a second "spring" makes two of that name
  // and is refused.
  expect(await refusal(create())).toEqual([409, 'There is a branch "spring" already.']);

  const nameOn = async (branch: string) => (await tests.getTest(id!, branch)).name;
  await branches.removeBranch(first.id!);
  // The removed branch took its edits out of sight, so a new one of the same name starts with what
  // the base has.
  const second = await create();
  expect(await nameOn('spring')).toBe('Pay');
  // Renaming the second branch frees "spring", without which the first could not come back.
  await branches.updateBranch(second.id!, { ...second, name: 'summer' });
  await branches.recoverBranch(first.id!);
  expect([await nameOn('spring'), await nameOn('summer')]).toEqual(['Pay in spring', 'Pay']);
  const [base] = (await branches.queryBranches(workspace_id)).branches!;
  expect(await refusal(branches.removeBranch(base!.id!))).toEqual([
    409,
    '"master" can be neither removed nor renamed.',
  ]);
  expect(await nameOn('master')).toBe('Pay');
});

test('a record that is put takes the place of the one before, but for what is the service’s', async () => {
  const { dataTables } = service.api;
  const given = { workspace_id, name: 'Cities', resource_groups: [] };
  const { id } = await dataTables.createDataTable(given);
  const scenario = await dataTables.createScenario(id!, { name: 'Kyoto' });
  // Names only "name": "resource_groups" is dropped because PUT replaces the record, while
  // "scenario_ids" is the service's own field and is carried over.
  const put = await dataTables.putDataTable(id!, { name: 'Towns' });
  expect(put).toMatchObject({ name: 'Towns', workspace_id, scenario_ids: [scenario.id] });
  expect(put).not.toHaveProperty('resource_groups');
});

test('a connection to another database is no success', async () => {
  // The failure arrives as an ordinary answer with a status, so the call resolves in both cases
  // and needs no catching.
  const test = async (host: string) => {
    const connection_properties = { host, database: 'orders' };
    const { status, result } = await service.api.databaseConnections.testDatabaseConnection({
      workspace_id,
      database_connection: { connection_properties },
    });
    return [status, result?.metadata?.error_message];
  };
  expect(await test('sample')).toEqual(['complete', undefined]);
  expect(await test('db.example')).toEqual([
    'failure',
    'The local service reaches its sample database only, not "orders" on "db.example".',
  ]);
});
