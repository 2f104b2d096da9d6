/*
 * Starts one local service and drives it through the application's own client, from sample data to
 * flows, data tables, queries, documents and phones. All tests share that service and its records,
 * and they run in the order in which they stand. The first one compares whole lists of sample
 * records, such as the credentials, to which a later test adds, so it has to stay first. Later
 * tests pick out their own records by id, by a type of their own or by their place in a list.
 * Within a test, too, the calls build on what earlier ones have changed.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startLocalService } from '../../test/local-service.ts';
import type { Mailbox } from '../api/models/index.ts';

let service: Awaited<ReturnType<typeof startLocalService>>;
beforeAll(async () => {
  service = await startLocalService();
});
afterAll(() => service.close());

const workspace_id = 'sample-workspace';

test('the sample workspace has something for every form', async () => {
  const { api } = service;
  const { mailboxes = [] } = await api.mailboxs.queryMailboxesInWorkspace(workspace_id);
  const [{ context_id, lifespan }] = mailboxes as [Mailbox];
  expect(lifespan).toBe('permanent');
  // The inputs are looked up by the context_id of the mailbox, so the two sample records have to
  // agree on it.
  const { execution_inputs } = await api.executionInputs.queryExecutionInputs(workspace_id, context_id!);
  expect(execution_inputs!.map(({ input_properties }) => input_properties!.subject)).toEqual([
    'Welcome to the sample shop',
    'Invoice 1001',
    'Your log-in code',
  ]);
  const { credentials } = await api.credentials.queryCredentials(workspace_id);
  expect(credentials!.map(({ type }) => type)).toEqual(['basic', 'basic_with_totp']);
  const { dataTables } = await api.dataTables.queryDataTables(workspace_id);
  const { scenarios } = await api.dataTables.queryScenarios(dataTables![0]!.id!);
  // The order counts as well: scenarios come in the order of the table's scenario_ids.
  expect(scenarios!.map(({ id }) => id)).toEqual(dataTables![0]!.scenario_ids);
  const [application] = (await api.applications.queryApplications(workspace_id)).applications!;
  const { deployments } = await api.deployments.queryDeployments(workspace_id, application!.id);
  expect(deployments).toMatchObject([{ uri: `${service.addresses.sampleShop}/` }]);

  const { fileUploads } = await api.fileUploads.queryFileUploads(workspace_id);
  const { redirectUrl } = await api.fileUploads.signedFileUploadUrl(fileUploads![0]!.id!);
  // A plain fetch without any headers, so the address alone has to be enough to get the file.
  expect(await (await fetch(redirectUrl!)).text()).toContain('Hour of gardening,90.00');
});

/** The service answers each call of the application, through the client that the application uses. */
test('flows, tests and plans are created and updated', async () => {
  const { flows, tests, plans, users, organizations } = service.api;
  expect(await users.getSelf()).toMatchObject({ email: 'author@example.test', email_verified: true });
  expect(await organizations.getAccountByWorkspaceId(workspace_id)).toMatchObject({
    id: expect.any(String),
    name: expect.any(String),
    created_time: expect.any(Number),
    vorn_plan_type: 'enterprise',
  });

  // The last argument has a slash and a blank, which are easily damaged on the way in a request.
  // The calls for this flow and its test pass the same one.
  const flow = await flows.createFlow(
    { workspace_id, flow_type: 'api', reusable: true, description: 'Log in to the shop' },
    'a/b c',
  );
  expect(flow).toMatchObject({ id: expect.any(String), invariant_id: expect.any(String), reusable: true });
  // Updates go by invariant_id, and the first one raises the version to 2.
  const saved = await flows.updateFlow(flow.invariant_id!, { ...flow, description: 'Log in' }, 'a/b c');
  expect(saved).toMatchObject({ description: 'Log in', version: 2 });

  const created = await tests.createTest(
    { organization_id: workspace_id, name: 'Pay', flows: [flow.id!] },
    'a/b c',
  );
  const changed = await tests.updateTest(created.invariant_id!, { ...created, name: 'Pay twice' }, 'a/b c');
  expect(changed).toMatchObject({ id: created.id, invariant_id: created.invariant_id, name: 'Pay twice' });
  // The test was given flow.id before nothing but its name changed, and the flow itself has since
  // been updated; the id still leads to it.
  expect((await tests.getFlowsInTest(created.id!, 'a/b c')).flows).toMatchObject([{ id: flow.id }]);

  const plan = await plans.createRunPolicy({ organization_id: workspace_id, name: 'Nightly' });
  expect(await plans.updateRunPolicy(plan.id!, { ...plan, enabled: false })).toMatchObject({
    enabled: false,
  });
});

test('data tables have scenarios with a value for each variable', async () => {
  const { dataTables } = service.api;
  const table = await dataTables.createDataTable({ workspace_id, name: 'Visitors' });
  // Created before the scenario, which gives no city itself and so ends up with the default,
  // Kyoto.
  await dataTables.createVariableName(table.id!, { name: 'city', default_value: 'Kyoto' });
  const scenario = await dataTables.createScenario(table.id!, {
    name: 'Ada',
    variables: [{ name: 'mail', value: 'ada@example.test' }],
  });
  // Renaming reaches into scenarios that exist already: the value given for mail is found under
  // email below.
  await dataTables.updateVariableName(table.id!, { name: 'mail', new_name: 'email' });
  // The table has no variable phone; removing it must pass without an error.
  await dataTables.removeVariableName(table.id!, { name: 'phone' });
  // Other fields of the scenario are left open by objectContaining, but its variables have to
  // match exactly and in this order.
  expect(await dataTables.queryScenarios(table.id!, 10)).toEqual({
    scenarios: [
      expect.objectContaining({
        id: scenario.id,
        name: 'Ada',
        variables: [
          { name: 'email', value: 'ada@example.test' },
          { name: 'city', value: 'Kyoto' },
        ],
      }),
    ],
  });
  // The variable mail was never created on the table, it only came with the scenario, yet the
  // table lists it under its new name.
  expect(await dataTables.getVariableNames(table.id!)).toEqual({ variable_names: ['city', 'email'] });
  const { dataTables: listed } = await dataTables.queryDataTables(workspace_id);
  // The new table is looked for at the end of the list, behind those of the sample.
  expect(listed?.at(-1)).toMatchObject({ name: 'Visitors', scenario_ids: [scenario.id] });
  await dataTables.removeScenario(scenario.id!);
  // Removing a scenario also takes its id out of the table that held it.
  expect(await dataTables.getDataTable(table.id!)).toMatchObject({ scenario_ids: [] });
});

test('flows are found by the words of a task, also where words have no blanks', async () => {
  const { flows } = service.api;
  // A flow type of their own keeps these three apart from the other flows in the workspace, so the
  // results below can be compared as whole lists.
  for (const description of ['Send an invoice', 'Cancel an order', '請求書を送信する']) {
    await flows.createFlow({ workspace_id, flow_type: 'zerezuzezo', reusable: true, description });
  }
  const find = async (task_description: string) =>
    (
      await flows.queryFlowsByTask(workspace_id, { task_description, limit: 5, flow_type: 'zerezuzezo' })
    ).flows?.map(({ description }) => description);
  // The task shares "cancel" and "order" with one description, despite the capital letter and the
  // other words. The remaining flows must be left out, not just ranked lower.
  expect(await find('I want to cancel my order')).toEqual(['Cancel an order']);
  // The two texts share only their first three characters, and neither has a blank to split at, so
  // comparing words between blanks would find nothing.
  expect(await find('請求書の作成')).toEqual(['請求書を送信する']);
});

test('snippets and queries are kept and run', async () => {
  const { snippets, databaseQueryExecutions, databaseConnections } = service.api;
  const snippet = await snippets.createSnippet({ workspace_id, name: 'Sum', snippet_type: 'javascript' });
  expect(await snippets.updateSnippet(snippet.invariant_id!, { ...snippet, name: 'Total' })).toMatchObject({
    id: snippet.id,
    name: 'Total',
    workspace_id,
  });

  const { database_connections } = await databaseConnections.queryDatabaseConnections(workspace_id);
  // A named command takes the place of a query. The query has run by the time this call answers,
  // so the record read next is already complete.
  const { id } = await databaseQueryExecutions.runDatabaseQuery({
    workspace_id,
    database_connection_id: database_connections![0]!.id,
    execution_command: 'get_schema',
  });
  const execution = await databaseQueryExecutions.getQueryExecution(id!);
  expect(execution.status).toBe('complete');
  // The type is the one that the sample's CREATE TABLE declares for the column.
  expect(execution.result?.rows).toContainEqual({
    table_name: 'orders',
    column_name: 'total',
    data_type: 'REAL',
  });

  // Checks how a query is cut into statements. The comments before, between and behind them are
  // skipped, and the one at the end must not count as a further statement. Both statements get the
  // same :id, and only the last one gives the result.
  const query = `-- One order
    UPDATE orders SET status = 'sent' WHERE id = :id; /* and */ SELECT status, 1234567890123456789 AS long FROM orders WHERE id = :id; -- back`;
  const { result } = await databaseQueryExecutions.runDatabaseQuery({
    workspace_id,
    database_connection_id: database_connections![0]!.id,
    query: Buffer.from(query).toString('base64'),
    query_parameters: [{ name: 'id', value: 2 }],
  });
  // Order 2 begins as open, so "sent" shows that the UPDATE ran before the SELECT. The long number
  // is beyond 9007199254740991, the largest integer that a JavaScript number holds exactly, and
  // therefore comes as text.
  expect(result?.rows).toEqual([{ status: 'sent', long: '1234567890123456789' }]);
});

test('documents are found, changed and counted in the language of their databases', async () => {
  // Gives the rows, or the message if the query failed. A failed query does not reject the call:
  // it is recorded as an execution with the status failure, so both cases can be compared in the
  // same way.
  const ask = async (operation: object, value?: unknown) => {
    const { status, result } = await service.api.databaseQueryExecutions.runDatabaseQuery({
      workspace_id,
      database_connection_id: 'sample-documents',
      query: Buffer.from(JSON.stringify(operation)).toString('base64'),
      query_parameters: [{ name: 'value', value }],
    });
    return status === 'complete' ? (result!.rows as object[]) : result!.metadata!.error_message;
  };
  // A filter that is left out is undefined, and JSON.stringify drops it from the operation.
  const orders = (method: string, filter?: object, more = {}) => ({
    method,
    collection: 'orders',
    filter,
    ...more,
  });
  // The text ":value" is replaced by the parameter that ask sends along, here the number 10.
  const paid = { status: 'paid', total: { $gt: ':value' } };
  expect(await ask(orders('find', paid, { options: { sort: { total: -1 } } }), 10)).toMatchObject([
    { _id: 3 },
    { _id: 1, items: ['coffee', 'tea'] },
  ]);
  // The field items is a list, and "tea" matches an order that has it among others, such as order
  // 1 with coffee and tea. Each status comes once, however many orders have it.
  expect(
    await ask(orders('distinct', { $or: [{ items: 'tea' }, { _id: 9 }] }, { options: { key: 'status' } })),
  ).toEqual([{ status: 'paid' }, { status: 'open' }]);
  // The database is opened anew for each query but keeps its file, so the expectations from here
  // on depend on the changes before them.
  await ask(
    orders(
      'update_many',
      { customer: 1 },
      { documents: { $inc: { total: 1 }, $set: { 'sent.by': 'post' } } },
    ),
  );
  // The dotted name set above is found again by the same path, and "^p" matches "post". The total
  // was raised by 1, from 20.5 to 21.5.
  expect(await ask(orders('find_one', { 'sent.by': { $regex: '^p' } }))).toMatchObject([{ total: 21.5 }]);
  await ask(orders('delete_one', { _id: 2 }));
  await ask({ method: 'insert_many', collection: 'orders', documents: [{ total: 1 }, { total: 2 }] });
  // Three orders, less the deleted one, plus the two inserted: 3 - 1 + 2 = 4.
  expect(await ask(orders('count'))).toEqual([{ count: 4 }]);
  expect(await ask({ method: 'collection_list' })).toEqual([{ name: 'customers' }, { name: 'orders' }]);
  // An operator that is not known has to fail with its name, as an empty result would look like a
  // filter that matches nothing.
  expect(await ask(orders('find', { total: { $near: 1 } }))).toBe(
    'The sample database does not know "$near".',
  );
  const schema = await service.api.databaseQueryExecutions.runDatabaseQuery({
    workspace_id,
    database_connection_id: 'sample-documents',
    execution_command: 'get_schema',
  });
  const field = { table_name: 'customers', column_name: 'address', data_type: 'object' };
  expect(schema.result!.rows).toContainEqual(field);
});

test('measurements are taken, and files get their addresses whoever encrypts them', async () => {
  const { metrics, reports } = service.api;
  const measurement = { type: 'test_editor_load_time', value: { int64_value: 900 } } as const;
  expect((await metrics.recordTimeSeriesMeasurement(measurement)).ok).toBe(true);
  expect(await reports.createArtifactUploadAndRetrievalUrls(workspace_id, true)).toMatchObject({
    signed_upload_url: expect.any(String),
    signed_download_url: expect.any(String),
  });
});

test('what the local service does not have it says in words', async () => {
  const { snippets, testGenerations, databaseQueryExecutions, prompts } = service.api;
  // All three calls are expected to reject; Promise.all would show only the first rejection.
  const refusals = await Promise.allSettled([
    snippets.generateCode({ workspace_id, prompt: 'Add up' }),
    testGenerations.generateSteps(workspace_id, { intent: 'Log in' }),
    databaseQueryExecutions.generateDatabaseQuery({ workspace_id, prompt: 'All orders' }),
  ]);
  for (const refusal of refusals) {
    const { status, reason } = refusal as PromiseRejectedResult;
    // The client rejects with the response itself, so the status and the message are read from it.
    // A call that succeeded would have no reason, and the test would fail here.
    expect([status, reason.status, await reason.json()]).toEqual([
      'rejected',
      501,
      { message: 'The local service has no AI that could answer this.' },
    ]);
  }
  // Feedback is accepted all the same, although there is no AI to receive it.
  expect((await prompts.submitPromptFeedback({ workspace_id, rating: 1 })).ok).toBe(true);
});

test('there is a device and an app for each system; a session with another app says why it has ended', async () => {
  const { mobileTrainingSessions, mobileDeviceConfigurations, mobileAppFiles } = service.api;
  const { configurations } = await mobileDeviceConfigurations.queryMobileDeviceConfigurations(workspace_id);
  expect(configurations).toMatchObject([{ platform: 'android' }, { platform: 'ios' }]);

  const own = await mobileAppFiles.createMobileAppFile({
    workspace_id,
    name: 'Notes',
    platform: 'ios',
    size: 9,
  });
  const options = { sort_columns: [{ column_name: 'name', sort_direction: 'DESC' }] } as const;
  const names = async (more: object) =>
    (
      await mobileAppFiles.queryMobileAppFiles(workspace_id, { ...options, ...more } as never)
    ).mobile_app_files!.map(({ name }) => name);
  // Descending by name puts Notes first; the sample has an app called Invoices for each of the two
  // systems.
  expect(await names({})).toEqual(['Notes', 'Invoices', 'Invoices']);
  const forAndroid = { column_name: 'platform', comparator: 'equal', string_value: 'android' };
  // Notes was created for ios, so the filter leaves only the android one of the sample.
  expect(await names({ filter_conditions: [forAndroid] })).toEqual(['Invoices']);

  // Uses the app created above, which the sample phone cannot run. Creating the session still
  // succeeds as queued, and the failure shows only when the session is read.
  const request = { workspace_id, mobile_app_file_id: own.id! };
  const { id, status } = await mobileTrainingSessions.createMobileTrainingSession(request);
  expect(status).toBe('queued');
  expect(await mobileTrainingSessions.getMobileTrainingSession(id!)).toMatchObject({
    status: 'terminated',
    termination_reason: 'startup_failed',
    status_cause: 'The sample phone runs its own sample app only.',
  });
  // Extending a session that has ended is answered, not refused with an error: the reason stands
  // in the answer beside the session.
  expect(await mobileTrainingSessions.extendMobileTrainingSession(id!)).toMatchObject({
    extended: false,
    rejection_reason: 'expired',
    can_extend_again: false,
    session: { id },
  });
});

test('environments, credentials and branches have the fields of their records', async () => {
  const { environments, credentials, branches, deployments, findSummarys, findModels, tests } = service.api;
  const created = await credentials.createCredentials({
    workspace_id,
    name: 'Admin',
    type: 'basic_with_totp',
    properties: { username: 'ada', password: 'secret' },
  });
  // The workspace is given once, as workspace_id, and comes back under organization_id as well.
  // The author is the person whom the service takes the caller for.
  expect(await credentials.getCredentials(created.id!)).toMatchObject({
    type: 'basic_with_totp',
    properties: { username: 'ada' },
    workspace_id,
    organization_id: workspace_id,
    created_by_id: 'sample-author',
  });
  const [environment] = (await environments.queryEnvironments(workspace_id)).environments!;
  expect(environment).toMatchObject({ name: 'Default', variables: {}, workspace_id });
  expect((await branches.queryBranches(workspace_id)).branches).toMatchObject([
    { name: 'master', workspace_id },
  ]);
  const deployment = await deployments.createDeployment({ organization_id: workspace_id, name: 'Shop' });
  expect(await deployments.getDeployment(deployment.id!)).toMatchObject({ name: 'Shop' });

  const { id } = await tests.createTest({ organization_id: workspace_id, name: 'Learned' });
  // A new test has nothing learned yet, which is an empty list and not a 404. The two answers
  // spell their keys differently, and the client relies on each as it is.
  expect(await findSummarys.queryFindSummarys(id!, environment!.id!)).toEqual({ findsummaries: [] });
  expect(await findModels.getTestFindModels(id!, environment!.id!)).toEqual({ findModels: [] });
});
