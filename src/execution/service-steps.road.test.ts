/*
 * Tries the steps that need the service against one started for these tests, with its data in a
 * temporary folder. The setup logs in, builds the API client from the token and opens a stage on
 * the sample shop. Most tests then send script steps to that one stage, so its page, tabs and
 * variables pass from test to test, and their order matters. The last one uses `runTest` instead,
 * which starts a browser of its own.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { logIn } from '../../test/log-in.ts';
import { uploadFileInChunks, VornApiWrapper } from '../api/client/index.ts';
import { b64EncodeUnicode } from '../model/page/index.ts';
import { type RunningService, startService } from '../service/service.ts';
import type { ServiceAccess, TestCredentials } from './contract.ts';
import { runTest } from './runs/run-test.ts';
import { TestContext } from './test-context.ts';
import { buildPageScripts, openStage, type Stage } from './testing/stage.ts';

const workspace = 'sample-workspace';
const folder = mkdtempSync(join(tmpdir(), 'execution-service-'));
let service: RunningService;
let access: ServiceAccess;
let scripts: Awaited<ReturnType<typeof buildPageScripts>>;
let stage: Stage;
let token: string;

beforeAll(async () => {
  service = await startService({
    dataFolder: folder,
    webApplicationFolder: 'src/service/web-application',
    staticFolder: folder,
    sampleShopFolder: 'src/service/sample-shop',
  });
  token = (await logIn(service.addresses)).access_token;
  const { api: apiBaseUrl, sampleShop } = service.addresses;
  const api = new VornApiWrapper({ authType: 'id_token', authToken: token, apiBaseUrl });
  access = { api, httpRequestConfig: { fetch } as never, fetchAddress: fetch };
  scripts = await buildPageScripts();
  // The workspace has to be in the journey: `workspaceApi` refuses a step when the session has no
  // `organization_id`, even if it has a service.
  const context = new TestContext({
    journey: { organization_id: workspace },
    startUrl: `${sampleShop}/newsletter.html`,
  });
  context.credentials = (await api.credentials.getCredentials('sample-log-in-with-codes')) as TestCredentials;
  stage = await openStage(context.startUrl, scripts.folder, {}, context, access);
});
afterAll(async () => {
  // If the setup fails halfway, the later variables are still unset, hence the optional calls. The
  // folder goes last, once the service that keeps its data there is closed.
  await stage?.close();
  scripts?.remove();
  await service?.close();
  rmSync(folder, { recursive: true, force: true });
});

test('A mailbox gets the mail that the shop sends, which can be checked and opened', async () => {
  await stage.step('generate_email_address().as("mailbox")');
  await stage.step('«input».enter_text("{{@mailbox}}")');
  await stage.step('«button».click()');
  // A piece of script, not a result: the steps below append their own ending to it, so the mail is
  // looked up anew for them.
  const mail = 'find_email({selector: {selector_type: "email", subject: "Welcome to our newsletter"}})';
  const body = `${mail}.extract_email_attribute("body_text")`;
  expect(await stage.step(`${body}.evaluate_condition("contains", "SPRING-10").assert()`)).toMatchObject({
    status: 'Passed',
  });
  // The name given here becomes the id of the new tab, by which the next step finds it.
  expect((await stage.step(`${mail}.open_email("the-mail")`)).status).toBe('Passed');
  await stage.step('find_tab({selector_type: "tab", uuid: "the-mail"}).switch_context_to()');
  expect(await stage.value('document.querySelector("b").textContent')).toBe('SPRING-10');
  // Back to the first tab, on which the tests after this one work.
  await stage.step('find_tab("initial").switch_context_to()');
  const never = 'find_email({selector: {selector_type: "email", subject: "Never sent"}})';
  expect(await stage.step(`${never}.evaluate_presence("present").assert()`)).toMatchObject({
    logInfo: expect.stringContaining('Never sent'),
  });
});

test('A database query takes parameters, is judged by its cells and keeps values', async () => {
  // `more` is JSON text put in right behind the snippet, so it has to begin with a comma. With `,
  // "variables": [...]` the step gets one object with the keys `snippet` and `variables`.
  const query = (sql: string, more = '') => {
    const inlineSnippet = {
      snippet_type: 'sql',
      body: b64EncodeUnicode(sql),
      database_connection_id: `${workspace}-database`,
      parameters: [{ name: 'status', default_value: 'open' }],
    };
    const snippet = { inlineSnippet, parameterOverrides: [{ name: 'status', value: 'paid' }] };
    return stage.step(`database_query({"snippet": ${JSON.stringify(snippet)}${more}})`);
  };
  const orders = 'SELECT id, total FROM orders WHERE status = :status ORDER BY id';
  // Rows count from 0: `1.total` is the total of the second row, and `0.id` below is the id of the
  // first.
  const assertion =
    '"assertions": [{"source": "result", "target": "1.total", "assertion": "equals", "value": "120"}]';
  const variable = '"variables": [{"name": "order", "source": "result", "target": "0.id"}]';
  expect(await query(orders, `, ${assertion}, ${variable}`)).toMatchObject({
    status: 'Passed',
    logInfo: 'The query gave 2 rows.',
  });
  expect(stage.executor.getExecutionContext().variables['user.order']!.value).toBe(1);
  // The query above gave two rows, the first with id 1. The UPDATE takes that one out of the
  // status, so the DELETE finds one row left. The message says 1, not the 2 that both statements
  // changed together.
  const both = "UPDATE orders SET status = 'sent' WHERE id = 1; DELETE FROM orders WHERE status = :status";
  expect((await query(both)).logInfo).toBe('The query changed 1 row.');
  expect((await query('SELECT * FROM nowhere')).logInfo).toBe(
    'The database query failed: no such table: nowhere.',
  );
  for (const reach of [
    `ATTACH '${folder}/service.sqlite' AS other`,
    `PRAGMA temp_store_directory = '${folder}'`,
  ])
    expect((await query(reach)).logInfo).toContain('not authorized');
});

test('Files of the workspace go into a file input', async () => {
  const target = {
    apiBaseUrl: service.addresses.api,
    authorization: { type: 'bearer', bearer: token } as const,
  };
  const file = { workspaceId: workspace, name: 'orders.csv', content: new Blob(['id,total']) };
  // The step below names the file by the id that the upload returns.
  const { id } = await uploadFileInChunks(file, target);
  await stage.value('document.body.insertAdjacentHTML("beforeend", `<input type="file" id="file">`)');
  const result = await stage.step(`«#file».set_files({id: "${id}", name: "orders.csv"})`);
  expect(result.status).toBe('Passed');
  expect(await stage.value('document.getElementById("file").files[0].text()')).toBe('id,total');
  // The folder above holds the browser's own profile, with the log-ins of the run.
  await stage.value(
    'document.body.insertAdjacentHTML("beforeend", `<input type="file" id="all" webkitdirectory>`)',
  );
  // With `webkitdirectory` the input takes folders, so a path to the parent folder would be
  // accepted by the page. The step has to fail, and the count of files shows that nothing got into
  // the input.
  expect((await stage.step('«#all».set_files({id: "..", name: ".."})')).status).toBe('Failed');
  expect(await stage.value('document.getElementById("all").files.length')).toBe(0);
});

test("The code of the sample credentials is the one that the shop's account page asks for", async () => {
  await stage.step(`visit_url("${service.addresses.sampleShop}/account.html")`);
  await stage.step('«input[name=code]».enter_auth_code()');
  await stage.step('«#code-form button».click()');
  // A function, so that the poll reads the page again until the shop has answered.
  const answer = () => stage.value('document.querySelector("#code-answer").textContent');
  await expect.poll(answer).toBe('Your code is right.');
});

test('A whole test runs without a trainer: flows, loops, conditions, and what a failure means', async () => {
  const scriptOf = (...lines: string[]) => lines.join('\n');
  const address = 'get_current_location().extract_attribute("pathname")';
  // The flow is stored in the service and is not among the context's flows, so the run has to
  // fetch it by its id. On the newsletter page its first condition does not hold and the ELSE IF
  // does, since the path starts with "/news"; the last ELSE is then passed over because a branch
  // was taken.
  const flow = await access.api.flows.createFlow({
    organization_id: workspace,
    flow_type: 'zerezuzezo',
    reusable: true,
    description: 'Counting',
    parameters: [{ name: 'greeting', default_value: 'Hi' }],
    script: scriptOf(
      'echo("{{@flow.greeting}} {{@loop.index}}")',
      `${address}.evaluate_condition("equals", "/elsewhere").conditional_if()`,
      'echo("never")',
      `conditional_else().${address}.evaluate_condition("starts_with", "/news").conditional_else_if()`,
      'echo("on the newsletter")',
      'conditional_else()',
      'echo("never")',
      'conditional_end()',
      '//echo("disabled")',
    ),
  } as never);
  // The first assertion fails too, but with `ContinueWithWarning` the run goes on and does not
  // take it as the reason. The second ends the run, so the message speaks of "/b" and the echo
  // after it never runs.
  const last = {
    id: 'last',
    script: scriptOf(
      `${address}.evaluate_condition("equals", "/a").assert({onFailure: "ContinueWithWarning"})`,
      `${address}.evaluate_condition("equals", "/b").assert()`,
      'echo("not reached")',
    ),
  };
  const context = new TestContext({
    startUrl: `${service.addresses.sampleShop}/newsletter.html`,
    flows: [last],
  });
  Object.assign(context, { pageInteractionSpeed: 'FAST' });
  // The keys are positions in `flows`: 0 is the counting flow, which gets two rounds and its own
  // greeting, while `last` has no entry and no settings.
  const journey = {
    flows: [flow.id!, 'last'],
    iterations: { 0: { iteration_type: 'fixed', iteration_value: 2 } },
    flow_configuration: { 0: { parameters: { greeting: 'Round' } } },
  };
  const options = { launch: { resourcePathOverride: scripts.folder }, service: access };
  const result = await runTest(journey, context, options);
  // Drops what conditions and assertions log, which mentions an address or a condition, and leaves
  // the texts of the echoes.
  const said = result.steps.map(step => step.result.logInfo).filter(text => !/address|condition/i.test(text));
  expect(said).toEqual(['Round 1', 'on the newsletter', 'Round 2', 'on the newsletter']);
  // A note with variables tells their values beside its sentence.
  expect(result.steps.find(step => step.result.logInfo === 'Round 1')?.reason).toBe('Round 1');
  expect(result).toMatchObject({ outcome: 'failed', message: expect.stringContaining('equals "/b"') });
  // An empty list is still a list, so the context's flows are not used in its place. No step runs,
  // and that alone makes the outcome a failure.
  expect((await runTest({ flows: [] }, context, options)).outcome).toBe('failed');
});
