/*
 * Runs the built service as a child process on a temporary data folder, kills it at awkward
 * moments and checks what the next start finds there. `spawnService` puts the current child into
 * `service`, `kill` ends that one and waits for it, and `start` also logs in and returns a client.
 * Each test has a folder of its own, and every start within a test uses it again unless the test
 * names another. The service has to be built into `dist` beforehand.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { logIn } from '../../test/log-in.ts';
import { uploadFileInChunks, VornApiWrapper } from '../api/client/index.ts';
import type { ServiceAddresses } from './addresses.ts';

const main = join(import.meta.dirname, '../../dist/service/main.js');
const workspace_id = 'sample-workspace';

let folder: string;
let service: ChildProcess;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'killed-service-'));
});
afterEach(async () => {
  await kill();
  rmSync(folder, { recursive: true, force: true });
});

function spawnService() {
  const env = { ...process.env, VORN_SERVICE_DATA: folder };
  // The service ends with its standard input, so the pipe also ends it when the test process dies.
  // Its addresses come through standard output.
  service = spawn(process.execPath, [main], { env, stdio: ['pipe', 'pipe', 'ignore'] });
}

async function kill() {
  // A child that has ended emits no second `exit`, and waiting for one would hang. After a signal
  // `exitCode` stays null, so `signalCode` is looked at too.
  if (service.exitCode !== null || service.signalCode !== null) return;
  // Listening begins before the signal is sent, so the event can't be missed.
  const ended = once(service, 'exit');
  service.kill('SIGKILL');
  await ended;
}

async function start() {
  spawnService();
  // The service prints its addresses as one line of JSON once it runs, so this line also tells
  // that it is ready.
  const [line] = await once(createInterface(service.stdout!), 'line');
  const addresses = JSON.parse(line) as ServiceAddresses;
  const { access_token: bearer } = await logIn(addresses);
  const options = {
    authType: 'id_token',
    authToken: bearer,
    apiBaseUrl: addresses.api,
    maxTryCount: 1,
  } as const;
  return { api: new VornApiWrapper(options), apiBaseUrl: addresses.api, bearer: bearer as string };
}

test('whenever its first start is killed, the next one has everything', async () => {
  // Fifteen starts on one folder, killed after 60, 70 and so on up to 200 ms, to break off the
  // first filling at different points. The exact counts below fail on missing as well as on
  // doubled records.
  for (let delayMs = 60; delayMs <= 200; delayMs += 10) {
    spawnService();
    await new Promise(resolve => setTimeout(resolve, delayMs));
    await kill();
  }
  const { api } = await start();
  const { organizations } = await api.users.getUserOrganizations((await api.users.getSelf()).id!);
  expect(organizations).toHaveLength(2);
  expect((await api.fileUploads.queryFileUploads(workspace_id)).fileUploads).toHaveLength(2);
});

test('one that waits for its port ends with whoever has started it', async () => {
  const { apiBaseUrl } = await start();
  const { port } = new URL(apiBaseUrl);
  // A data folder of its own, so that the port is all the two services compete for.
  const env = { ...process.env, VORN_SERVICE_DATA: join(folder, 'other'), VORN_SERVICE_PORT: port };
  const waiting = spawn(process.execPath, [main], { env, stdio: ['pipe', 'ignore', 'pipe'] });
  // The first words on standard error tell that the port is taken and the service is waiting.
  // Ending its input before that would test something else.
  await once(waiting.stderr, 'data');
  waiting.stdin.end();
  expect(await once(waiting, 'exit')).toEqual([0, null]);
});

test('a query without an end stops nobody for long: the service ends, to be started again', async () => {
  const { api } = await start();
  const { database_connections } = await api.databaseConnections.queryDatabaseConnections(workspace_id);
  const endless = 'WITH RECURSIVE a(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM a) SELECT count(*) FROM a';
  const asked = api.databaseQueryExecutions.runDatabaseQuery({
    workspace_id,
    database_connection_id: database_connections![0]!.id,
    query: btoa(endless),
  });
  await expect(asked).rejects.toThrow();
  // `start` returns only after a new process has told its addresses and accepted a log-in; that is
  // the real check.
  expect(await start()).toBeDefined();
});

test('a killed service has all that it had acknowledged, and nothing by halves', async () => {
  const acknowledged = { tests: new Set<string>(), uploads: new Set<string>() };
  let { api, apiBaseUrl, bearer } = await start();
  const table = await api.dataTables.createDataTable({ workspace_id, name: 'Cities' });
  const variables = [{ name: 'city-0', value: 'Kyoto' }];
  // Sixty scenarios share one variable, so a rename has many places to change, and one done by
  // halves would show two names.
  for (let at = 0; at < 60; at++)
    await api.dataTables.createScenario(table.id!, { name: `${at}`, variables });

  let renames = 0;
  for (let round = 0; round < 6; round++) {
    // Each job notes its result only after the service has answered, so the sets hold nothing that
    // was not acknowledged.
    const work = [
      async () => {
        const { id } = await api.tests.createTest({ organization_id: workspace_id, name: 'Pay' });
        acknowledged.tests.add(id!);
      },
      async () => {
        const names = { name: `city-${renames}`, new_name: `city-${renames + 1}` };
        await api.dataTables.updateVariableName(table.id!, names);
        renames++;
      },
      async () => {
        const file = {
          workspaceId: workspace_id,
          name: 'a.txt',
          content: new Blob([`${round}`.repeat(5000)]),
        };
        const target = { apiBaseUrl, authorization: { type: 'bearer', bearer } as const };
        const { id } = await uploadFileInChunks(file, { ...target, signal: stop.signal });
        acknowledged.uploads.add(id!);
      },
    ];
    // The jobs above use `stop` only when they run, which is after this line.
    const stop = new AbortController();
    // A failed call is expected once the kill has begun; before that it ends its loop with an
    // error.
    const giveUp = () => (stop.signal.aborted ? undefined : Promise.reject(new Error('Refused')));
    const untilKilled = work.map(async act => {
      while (!stop.signal.aborted) await act().catch(giveUp);
    });
    const { size } = acknowledged.uploads;
    // Waits for one more upload than before. The polling interval grows from 3 to 23 ms over the
    // rounds, which shifts the moment of the kill.
    await expect.poll(() => acknowledged.uploads.size, { interval: 3 + round * 4 }).toBeGreaterThan(size);
    stop.abort(new Error('The service was killed'));
    await kill();
    // No job of this round may still count or note anything when `api` and `renames` are set anew.
    await Promise.allSettled(untilKilled);
    ({ api, apiBaseUrl, bearer } = await start());

    const { variable_names } = (await api.dataTables.getVariableNames(table.id!)) as {
      variable_names: string[];
    };
    expect(variable_names).toHaveLength(1);
    // A rename can be stored while its answer is lost: `renames` is then 41 but the name is
    // `city-42`. The next round has to start from the stored name.
    renames = Number(variable_names[0]!.slice('city-'.length));
  }
  const { journeys } = await api.tests.queryTests(workspace_id);
  // Records that were stored but not acknowledged are allowed; the list holds the ids that got
  // lost.
  expect([...acknowledged.tests].filter(id => !journeys!.some(stored => stored.id === id))).toEqual([]);
  const { fileUploads } = await api.fileUploads.queryFileUploads(workspace_id);
  for (const id of acknowledged.uploads) {
    expect(fileUploads).toContainEqual(expect.objectContaining({ id }));
    const { redirectUrl } = await api.fileUploads.signedFileUploadUrl(id);
    // One digit 5000 times, as round 3 uploads 5000 threes. A file cut short or mixed from two
    // rounds doesn't match.
    expect(await (await fetch(redirectUrl!)).text()).toMatch(/^(\d)\1{4999}$/);
  }
});
