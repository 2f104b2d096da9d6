import { fork } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import sandbox, { type SandboxContext } from 'postman-sandbox';
import { type Bench, best, now } from '../../../test/bench.ts';
import type { StepExecutionResult } from '../document/types.ts';
import { startRunner } from '../testing/script-places.ts';
import type { RunPlan } from './contract.ts';
import { takeTurnsAtOnce } from './quick-turns.ts';
import { rehearse } from './rehearsal.ts';
import { ScriptHost, startState } from './run-flow.ts';
import { runTest } from './run-test.ts';

const rounds = 6;
const longAnswer = 'x'.repeat(39_000_000);

const shortCheck = [
  'const answer = pm.response.json();',
  'pm.test("answered", () => pm.expect(answer.at).to.equal(pm.variables.get("at")));',
  'pm.collectionVariables.set("last", answer.at);',
];
const longCheck = ['pm.test("long", () => pm.expect(pm.response.text()).to.have.length.above(1000));'];

/** Each request has a script before and one after it. */
const planOf = (address: string, count: number, exec: string[]): RunPlan => ({
  strictSSL: true,
  flows: [
    {
      flowInstanceId: 'f',
      variables: {},
      collection: {
        item: Array.from({ length: count }, (_, at) => ({
          id: `${at}`,
          name: `Request ${at}`,
          request: { method: 'GET', url: address as never },
          event: [
            { listen: 'prerequest', script: { exec: [`pm.variables.set("at", "${at}");`] } },
            { listen: 'test', script: { exec } },
          ],
        })),
      },
    },
  ],
});

/** Of all rounds the best time for each request: what else the machine does hits another one each time. */
function sumOfBest(rounds: number[][]): number {
  const count = Math.min(...rounds.map(times => times.length));
  return Array.from({ length: count }, (_, at) => best(rounds.map(times => times[at]!))).reduce(
    (sum, ms) => sum + ms,
    0,
  );
}

const withoutWall = 'without a wall';

/** The yardstick: a process like that of the application, with the scripts in a thread of its own. */
if (process.argv[2] === withoutWall) {
  takeTurnsAtOnce();
  const open = new Promise<SandboxContext>((resolve, reject) =>
    sandbox.createContext({}, (error, context) => (error ? reject(error) : resolve(context))),
  );
  const scripts = new ScriptHost(open);
  let isAsked = false;
  const rehearsal = rehearse(scripts, () => isAsked);
  process.on('message', async (plan: RunPlan) => {
    isAsked = true;
    await rehearsal;
    let passed = 0;
    await runTest(plan, startState({}), scripts, (_, __, result) => {
      passed += passedIn(result);
    });
    process.send!(passed, () => process.exit());
  });
}

const passedIn = ({ assertions }: StepExecutionResult) => assertions.filter(({ error }) => !error).length;

/** Somebody else's scripts run behind the browser's walls. */
const bench: Bench = async () => {
  let asked: number[] = [];
  const server = createServer(({ url }, response) => {
    asked.push(now());
    const [, at] = url!.split('?');
    if (at === undefined) response.end(longAnswer);
    else response.setHeader('content-type', 'application/json').end(JSON.stringify({ at }));
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const { runner, close } = await startRunner();

  const measure = async (count: number, path = '?{{at}}', exec = shortCheck) => {
    const plan = planOf(`${host}/${path}`, count, exec);
    let passed = 0;
    const time = async (run: () => Promise<unknown>) => {
      asked = [];
      const started = now();
      await run();
      const moments = [started, ...asked, now()];
      return moments.slice(1).map((moment, at) => moment - moments[at]!);
    };
    const times = { ours: [] as number[][], beside: [] as number[][] };
    for (let round = 0; round < rounds; round++) {
      // As when somebody has looked at the test before running it.
      runner.prepare();
      const yardstick = fork(fileURLToPath(import.meta.url), [withoutWall], { serialization: 'advanced' });
      await new Promise(resolve => setTimeout(resolve, 3000));
      const ours = () =>
        runner.run(plan, (_, __, result) => {
          passed += passedIn(result);
        });
      const theirs = async () => {
        yardstick.send(plan);
        const [count] = await once(yardstick, 'message');
        passed += count;
      };
      times.ours.push(await time(ours));
      times.beside.push(await time(theirs));
    }
    if (passed !== 2 * rounds * count)
      throw new Error(`${passed} of ${2 * rounds * count} checks have passed`);
    return { ms: sumOfBest(times.ours), besideMs: sumOfBest(times.beside) };
  };
  try {
    return {
      title: 'Scripts of API tests behind a wall',
      beside: 'the same run without a wall',
      aim: 'nobody notices the wall',
      figures: [
        { name: 'Run 1 request with scripts', ...(await measure(1)) },
        { name: 'Run 50 requests with scripts', ...(await measure(50)) },
        { name: 'Run 500 requests with scripts', ...(await measure(500)), atMost: { times: 1.2 } },
        { name: 'Check an answer of 39 MB', ...(await measure(1, '', longCheck)) },
      ],
    };
  } finally {
    await close();
    server.close();
  }
};

export default bench;
