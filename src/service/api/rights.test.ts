/*
 * Checks the rights of the whole API by walking through the routes that the app has registered, so
 * a new route is tested without being named here. beforeAll fills a database in a temporary folder
 * with the same records for three workspaces and logs in the built-in user. routesTo turns route
 * patterns into addresses for one workspace, and send calls them without a network. The tests
 * share the database, and the last one sends changes to the user's own workspace.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Files } from '../files.ts';
import { builtInUser, writeFirstRecords } from '../first-records.ts';
import { Tokens } from '../identity/tokens.ts';
import { Records } from '../records.ts';
import { collections } from './collections.ts';
import { restApi } from './rest-api.ts';

const folder = mkdtempSync(join(tmpdir(), 'vorn-rights-'));
const records = new Records(join(folder, 'records.sqlite'));
let app: ReturnType<typeof restApi>;
let authorization: string;

/**
 * Kinds that routes use and that are created in addition to those of the collections.
 */
const kinds = ['testRun', 'scenario', 'planRun', 'databaseQueryExecution', 'mobileTrainingSession'];
const own = 'sample-workspace';
/**
 * The expected answers rest on the user's roles: reading works in this workspace but changing does
 * not, and in the next one neither does.
 */
const readable = 'shared-workspace';
const foreign = 'elsewhere';

beforeAll(async () => {
  writeFirstRecords(records, { sampleShop: 'http://shop', mail: 'http://mail' });
  // One record of each kind, all of them under the workspace's own id and name.
  for (const id of [own, readable, foreign]) {
    // The id of each record is that of its workspace, so one value fits every :id in a path,
    // whatever kind it leads to.
    const fields = { id, name: id, organization_id: id, table_id: id };
    for (const kind of [...collections.map(collection => collection.kind), ...kinds]) {
      records.create(kind, fields);
      // Created and removed at once, so that the addresses under /recover have something to find.
      records.remove(kind, records.create(kind, { ...fields, id: `removed-${id}` }));
    }
  }
  const tokens = await Tokens.open(records, { accessSeconds: 3600, refreshSeconds: 3600 });
  authorization = `Bearer ${(await tokens.issue(builtInUser.id)).access_token}`;
  const files = new Files(records, join(folder, 'files'), 'http://files');
  app = restApi({ records, tokens, files, databaseFolder: join(folder, 'databases') });
});
afterAll(() => {
  // Closed first, as some systems do not delete a file that is still open.
  records.close();
  rmSync(folder, { recursive: true });
});

/** Every route that leads to the records of a workspace. */
function routesTo(workspace: string) {
  // What these routes ask for in the query before they come to the rights. Without it they would
  // answer 400 and prove nothing.
  const needed: Record<string, string> = {
    '/dataTables/scenarios': `&data_table_id=${workspace}`,
    '/findSummarys': `&test_id=${workspace}`,
    '/fileUploads': '&upload_id=u&name=x',
  };
  // Routes for all methods are the checks before and the refusals around the real ones. The paths
  // named here do not lead to a workspace.
  return app.routes
    .filter(({ method, path }) => method !== 'ALL' && !/^\/(self|users|accounts|razarevo|metrics)/.test(path))
    .map(({ method, path }) => {
      const id = path.startsWith('/recover') ? `removed-${workspace}` : workspace;
      const query = method === 'POST' || path !== '/fileUploads' ? needed[path] : '';
      // For "elsewhere", /dataTables/:id/variableNames becomes
      // /dataTables/elsewhere/variableNames?workspace_id=elsewhere.
      const address = `${path.replace(/:\w+/g, id).replace('*', 'x')}?workspace_id=${workspace}${query ?? ''}`;
      return { method, path, address };
    });
}

/** Who gets the answer can use the device. */
const isKey = (path: string) => path.endsWith('/backend');
/** What they ask for does not fit into an address. */
const readingPosts = ['/flows/references/task', '/mobileAppFiles/query'];
const isAi = (path: string) => /generate|analysis|visualFinds/.test(path);

/**
 * Text goes out as it is, so a test can send broken JSON such as "{"; other bodies are written as
 * JSON.
 */
const send = ({ method, address }: { method: string; address: string }, body?: unknown, headers = {}) =>
  app.request(address, {
    method,
    headers,
    ...(method !== 'GET' && { body: typeof body === 'string' ? body : JSON.stringify(body) }),
  });

/**
 * Reads the table itself through a second connection, so a change to a record of any kind shows.
 */
function everyRecord() {
  const database = new DatabaseSync(join(folder, 'records.sqlite'), { readOnly: true });
  const rows = database.prepare('SELECT * FROM records').all();
  database.close();
  return rows;
}

test('no address answers without a log-in', async () => {
  for (const { method, path } of app.routes) {
    // The pattern is sent as it stands, since the log-in is checked before any id matters.
    const response = await app.request(path, { method: method === 'ALL' ? 'GET' : method });
    expect([method, path, response.status]).toEqual([method, path, 401]);
  }
});

/**
 * One body with the fields that the various routes require, so that a refusal comes from the
 * rights and not from a missing field.
 */
const request = (workspace: string) => ({
  workspace_id: workspace,
  database_connection_id: workspace,
  mobile_app_file_id: 'a',
  flow_type: 'api',
  name: 'x',
  new_name: 'y',
  context_id: 'c',
  test_id: workspace,
  task_description: 'x',
});

test('who may only read a workspace changes nothing in it, and who has no role does not even read it', async () => {
  const before = everyRecord();
  for (const workspace of [readable, foreign]) {
    for (const route of routesTo(workspace)) {
      const { status } = await send(route, request(workspace), { authorization });
      const isRead = route.method === 'GET' ? !isKey(route.path) : readingPosts.includes(route.path);
      // The AI routes answer 501 before any rights are checked. A GET for a device's address
      // counts as a change and is refused even where reading is allowed.
      const expected = isAi(route.path) ? 501 : isRead && workspace === readable ? 200 : 403;
      // Method and path stand on both sides so that a failure names its route.
      expect([workspace, route.method, route.path, status]).toEqual([
        workspace,
        route.method,
        route.path,
        expected,
      ]);
    }
  }
  expect(everyRecord()).toEqual(before);
});

test('a wrong body is refused in words', async () => {
  const odd = { name: {}, workspace_id: 5, flows: 1, id: [], variables: 'x', plan_overrides: 'x' };
  for (const route of routesTo(own).filter(({ method }) => method !== 'GET')) {
    // The odd body comes twice: with its wrong workspace_id, and with a good one that gets it
    // further into the handlers.
    for (const body of ['{', '[]', 'null', odd, { ...odd, workspace_id: own }]) {
      const response = await send(route, body, { authorization });
      // Success is fine too, as some routes ignore the odd fields. Only an unexpected server error
      // fails, and 501 is the planned answer of the AI routes.
      expect([route.path, body, response.status >= 500 && response.status !== 501]).toEqual([
        route.path,
        body,
        false,
      ]);
      if (!response.ok) expect(await response.json()).toEqual({ message: expect.any(String) });
    }
  }
});
