import { afterAll, beforeAll, expect, test } from 'vitest';
import { exportedCollection } from '../files/export-collection.ts';
import { grouped, imported, runWithNewman, savedAndOpened, startRuns } from '../testing/both-runs.ts';
import { type EchoServer, startEchoServer } from '../testing/echo-server.ts';
import { teamCollections } from '../testing/team-collections.ts';

let echo: EchoServer;
let runs: Awaited<ReturnType<typeof startRuns>>;
beforeAll(async () => {
  [echo, runs] = await Promise.all([startEchoServer(), startRuns()]);
});
afterAll(async () => {
  await runs?.close();
  echo?.close();
});

test.each(teamCollections('').map(({ name }) => name))(
  '%s: the same is sent, passes and fails as elsewhere',
  async name => {
    const { collection, environment } = teamCollections(echo.address).find(one => one.name === name)!;
    const theirs = await runWithNewman(echo, collection, environment);
    const values = await imported(collection);
    const opened = savedAndOpened(values);
    const [flow] = Object.values(opened.flows);
    const exported = exportedCollection(flow!, opened.test);
    const ours = {
      imported: await runs.run(echo, values, environment),
      opened: await runs.run(echo, opened, environment),
      grouped: await runs.run(echo, grouped(opened), environment),
      exported: await runWithNewman(echo, exported, environment),
      'exported and imported': await runs.run(echo, await imported(exported), environment),
    };
    for (const [form, doings] of Object.entries(ours)) expect.soft(doings, form).toEqual(theirs);
  },
);
