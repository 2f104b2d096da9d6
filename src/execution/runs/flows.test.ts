/*
 * Runs shared flows from a few script lines, without a browser, and checks how they branch,
 * repeat, take parameters and stop. The helper `run` hands the lines to `runFlow` with a `perform`
 * that reads a step's outcome from its own text, so a test writes its expectations into the
 * script. Back come the texts performed, in order, and whether the flow reached its end. A
 * `Branches` passed to several calls carries an open condition from one flow into the next.
 */
import { expect, test } from 'vitest';
import { namespace } from '../../model/page/index.ts';
import type { StepResult } from '../contract.ts';
import { Branches } from './branches.ts';
import { runFlow } from './flows.ts';

/** Runs a flow whose steps are echoes; each echo that is "no" fails, and "?" cannot be judged. */
async function run(
  lines: string[],
  iterations?: object,
  branches = new Branches(),
  signal?: AbortSignal,
): Promise<{ ran: string[]; isDone: boolean }> {
  const ran: string[] = [];
  const flow = { invariant_id: 'f', flow_type: 'zerezuzezo', script: lines.join('\n') };
  const isDone = await runFlow(flow as never, { iterations } as never, {
    variables: namespace({ user: namespace({ times: { value: '2' } }) }),
    perform: async step => {
      const text = /"(yes|no|\?|then|else|a)"/.exec(step.toZerezuzezo())?.[1] ?? '';
      ran.push(text);
      // Both "no" and "?" give a failed status. The extra flag on "?" makes `isUnmet` false, so
      // `runSteps` ends the flow there, while a "no" on a condition just leads to the other
      // branch.
      const isOpen = text === '?';
      return {
        status: text === 'no' || isOpen ? 'Failed' : 'Passed',
        logInfo: '',
        ...(isOpen && { isConditionalFailure: true }),
      } as StepResult;
    },
    report: (_, { status }) => status === 'Passed' && !signal?.aborted,
    branches,
  });
  return { ran, isDone };
}

const branches = (condition: string) => [
  `evaluate_js("${condition}").conditional_if()`,
  'echo("then")',
  'conditional_else()',
  'echo("else")',
  'conditional_end()',
];

test('a condition takes a branch; one that could not be judged ends the flow', async () => {
  expect(await run(branches('yes'))).toEqual({ ran: ['yes', 'then'], isDone: true });
  expect(await run(branches('no'))).toEqual({ ran: ['no', 'else'], isDone: true });
  expect(await run(branches('?'))).toEqual({ ran: ['?'], isDone: false });
});

test.each([
  ['yes', ['yes', 'a', 'a']],
  ['no', ['no', 'else']],
])('a condition that is "%s" also counts for a shared flow in its block', async (condition, expected) => {
  const all = new Branches();
  const lines = branches(condition);
  // Performs the IF alone and leaves its block open in `all`. After "no" the flow in the middle is
  // passed over, and the ELSE in the last call still finds its condition; after "yes" the echo
  // runs twice and the ELSE stays closed.
  const before = await run(lines.slice(0, 1), undefined, all);
  const shared = await run(['echo("a")'], { iteration_type: 'fixed', iteration_value: 2 }, all);
  const after = await run(lines.slice(2), undefined, all);
  expect([before, shared, after].flatMap(({ ran }) => ran)).toEqual(expected);
});

test.each([
  [undefined, 1],
  [{ iteration_type: 'fixed', iteration_value: 0 }, 0],
  [{ iteration_type: 'variable', iteration_value: 'times' }, 2],
  [{ iteration_type: 'fixed', iteration_value: 'many' }, undefined],
  [{ iteration_type: 'variable', iteration_value: 'unknown' }, undefined],
])('%j is %s times; what is no number fails', async (iterations, times) => {
  const running = run(['echo("a")'], iterations);
  if (times === undefined) await expect(running).rejects.toThrow('cannot be told');
  else expect((await running).ran).toHaveLength(times);
});

test('what a use of the flow gives to its parameters is worked out as in the trainer', async () => {
  const parameters = ['who', 'size', 'colour'].map(name => ({ name, default_value: `any ${name}` }));
  const flow = { invariant_id: 'f', flow_type: 'zerezuzezo', script: 'echo("")', parameters };
  const ann = { name: 'user.name', humanizedName: 'name', value: 'Ann' };
  const variables = namespace<any>({ user: namespace({ name: ann }) });
  const read = () => parameters.map(({ name }) => variables[`flow.${name}`]?.value);
  let values: unknown[] = [];
  // An empty value counts as not given, so `size` falls back to its default, as `colour` does
  // without any entry.
  await runFlow(flow as never, { parameters: { who: '{{@name}}', size: '' } } as never, {
    variables,
    // The values have to be read while the step runs, because `runFlow` takes the parameters back
    // before it returns.
    perform: async () => {
      values = read();
      return { status: 'Passed' } as StepResult;
    },
    report: () => true,
  });
  expect(values).toEqual(['Ann', 'any size', 'any colour']);
  // Outside of the flow there are none.
  expect(read()).toEqual([undefined, undefined, undefined]);
});

// Without an end for whoever waits.
const endless = { iteration_type: 'fixed', iteration_value: 5_000_000 };

test('a flow without a step that runs is over at once, however often it is to be repeated', async () => {
  // An ELSE without an IF closes the block, so the echo is skipped. After round 1 `hasRun` is
  // still false, which ends the loop instead of going through five million rounds.
  expect((await run(['conditional_else()', 'echo("a")', 'conditional_end()'], endless)).ran).toEqual([]);
});

test('a flow that is repeated without an end can be stopped, also when its steps wait for nothing', async () => {
  const stop = new AbortController();
  // The timer can fire because `runFlow` yields to the event loop after a round; with steps that
  // resolve at once, promises alone would keep it waiting.
  setTimeout(() => stop.abort(), 20);
  expect((await run(['echo("a")'], endless, new Branches(), stop.signal)).isDone).toBe(false);
});
