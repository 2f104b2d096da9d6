import sandbox, { type SandboxContext } from 'postman-sandbox';
import { type Bench, best, now } from '../../../test/bench.ts';
import { startEchoServer } from '../testing/echo-server.ts';
import { startRunner } from '../testing/script-places.ts';
import type { RunPlan } from './contract.ts';
import { takeTurnsAtOnce } from './quick-turns.ts';
import { rehearse } from './rehearsal.ts';
import { ScriptHost, startState } from './run-flow.ts';
import { runTest } from './run-test.ts';

const rounds = 5;
const longAnswer = 39_000_000;

const script = [
  'const answer = pm.response.json();',
  'pm.test("answered", () => pm.expect(answer.args.at).to.equal(pm.variables.get("at")));',
  'pm.collectionVariables.set("last", answer.url);',
];

/** Each request has a script before and one after it. */
const planOf = (host: string, count: number, path = 'get?at={{at}}', exec = script): RunPlan => ({
  strictSSL: true,
  flows: [
    {
      flowInstanceId: 'f',
      variables: {},
      collection: {
        item: Array.from({ length: count }, (_, at) => ({
          id: `${at}`,
          name: `Request ${at}`,
          request: { method: 'GET', url: `${host}/${path}` as never },
          event: [
            { listen: 'prerequest', script: { exec: [`pm.variables.set("at", "${at}");`] } },
            { listen: 'test', script: { exec } },
          ],
        })),
      },
    },
  ],
});

/** Somebody else's scripts run behind the browser's walls. The yardstick runs them in a thread of this process. */
const bench: Bench = async () => {
  takeTurnsAtOnce();
  const [echo, { runner, close }] = await Promise.all([startEchoServer(), startRunner()]);
  const open = new Promise<SandboxContext>((resolve, reject) =>
    sandbox.createContext({}, (error, context) => (error ? reject(error) : resolve(context))),
  );
  const host = new ScriptHost(open);
  await rehearse(host, () => false);
  const measure = async (plan: RunPlan) => {
    const times = { ours: [] as number[], beside: [] as number[] };
    let passed = 0;
    const count = (_: string, __: string, { assertions }: { assertions: { error?: object }[] }) => {
      passed += assertions.filter(({ error }) => !error).length;
    };
    for (let round = 0; round < rounds; round++) {
      // As when somebody has looked at the test before running it.
      runner.prepare();
      await new Promise(resolve => setTimeout(resolve, 1500));
      let started = now();
      await runner.run(plan, count);
      times.ours.push(now() - started);
      started = now();
      await runTest(plan, startState({}), host, count);
      times.beside.push(now() - started);
    }
    const expected = 2 * rounds * plan.flows[0]!.collection.item!.length;
    if (passed !== expected) throw new Error(`${passed} of ${expected} checks have passed`);
    return { ms: best(times.ours), besideMs: best(times.beside) };
  };
  try {
    const long = ['pm.test("long", () => pm.expect(pm.response.text()).to.have.length.above(1000));'];
    return {
      title: 'Scripts of API tests behind a wall',
      beside: 'the same run without a wall',
      aim: 'people should not notice the wall',
      figures: [
        { name: 'Run 1 request with scripts', ...(await measure(planOf(echo.address, 1))) },
        { name: 'Run 50 requests with scripts', ...(await measure(planOf(echo.address, 50))) },
        {
          name: 'Run 500 requests with scripts',
          ...(await measure(planOf(echo.address, 500))),
          atMost: { times: 1.2 },
        },
        {
          name: 'A check of an answer of 39 MB',
          ...(await measure(planOf(echo.address, 1, `big/${longAnswer}`, long))),
        },
      ],
    };
  } finally {
    await close();
    echo.close();
  }
};

export default bench;
