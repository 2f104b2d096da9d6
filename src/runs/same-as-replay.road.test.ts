/*
 * Saves four flows as one test for a small local page, plays it once in the trainer and once
 * through the runner, and expects the same answers from both. The trainer's answers are read from
 * its store while it replays, the runner's from the steps it returns, and both become lines of
 * status and log text. The replay is first held against a written list, then the run against the
 * replay. Page and training session are shared, and the run reads the saved test through the
 * session's own client.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { bringBackPausesBetweenSteps, leaveOutPausesBetweenSteps } from '../../test/without-pauses.ts';
import { startTraining, type Training } from '../browser/testing/training.ts';
import type { StepResult } from '../execution/contract.ts';
import { servePages } from '../execution/testing/stage.ts';
import { VornAppAction } from '../shell/channels/web-application.ts';

let site: Awaited<ReturnType<typeof servePages>>;
let training: Training;

beforeAll(async () => {
  // The page tells by its title how long the writer waited: "later" if "b" comes more than 600 ms
  // after the key before it, otherwise "at once". The flow asks for 700 ms, so "later" proves that
  // this wait was kept.
  site = await servePages({
    '/': `<!doctype html><title>Bill</title><button id="b">Save all</button><input aria-label="User"><script>
      let last = 0;
      onkeydown = ({ key, timeStamp }) => {
        if (key === 'b') document.title = timeStamp - last > 600 ? 'later' : 'at once';
        last = timeStamp;
      };
    </script>`,
  });
  training = await startTraining();
  // Only the pauses between steps go. The 700 ms inside the key step must stay, or the title would
  // read "at once".
  leaveOutPausesBetweenSteps();
});
afterAll(async () => {
  // Comes first, so the pauses are back even if ending the session fails.
  bringBackPausesBetweenSteps();
  await training?.end();
  site?.close();
});

/**
 * The stored text is "Save" while the page shows "Save all", so the click has to find a changed
 * button and say so in its log.
 */
const button =
  'find_one({selector_type: "element", tag_name: "button", id: "b", text: "Save", uuid: "save"})';
const field = 'find_one({selector_type: "element", tag_name: "input", aria_label: "User", uuid: "user"})';
const size = `evaluate_js({"encodedJS":"${btoa('return [innerWidth, innerHeight].join()')}"}).as("size")`;

/** Editors undo together what was written quickly. */
const undone = [
  `${field}.send_keys({key: "a"}, {key: "b", afterMs: 700})`,
  `${field}.send_keys({key: "z", ctrlKey: true})`,
  `evaluate_js({"encodedJS":"${btoa('return document.title')}"}).as("pause")`,
].join('\n');

/** Each flow with how often it is to run. */
const flows: [flow: object, iterations?: object][] = [
  [
    {
      variables: { inputs: [{ name: 'who', default_value: 'Ann' }] },
      script: ['echo("{{@who}} {{@loop.index}}")', 'generate_random_string("Bob").as("who")', size].join(
        '\n',
      ),
    },
    { iteration_type: 'fixed', iteration_value: 2 },
  ],
  [
    { reusable: true, script: `${button}.click()\necho("{{@who}} {{@loop.index}} {{@size}}")` },
    { iteration_type: 'fixed', iteration_value: '2' },
  ],
  [
    { reusable: true, script: 'echo("list {{@loop.index}}")' },
    { iteration_type: 'list', iteration_value: 'a,b' },
  ],
  [
    {
      script: `${undone}\necho("{{@loop.index}}")\n${field}.enter_text("{{@web.defaults.credentials.username}}")`,
    },
  ],
];

async function saveTest(): Promise<string> {
  const { api } = training.getCurrentApiClient();
  const shared = { organization_id: 'sample-workspace', flow_type: 'zerezuzezo' };
  const ids: string[] = [];
  // Saved one after another, so that the ids keep the order of the flows.
  for (const [flow] of flows) ids.push((await api.flows.createFlow({ ...shared, ...flow } as never)).id!);
  // Iterations are keyed by the flow's position: 0 and 1 repeat twice, 2 has a list, and 3 gets an
  // empty object.
  const { id } = await api.tests.createTest({
    organization_id: 'sample-workspace',
    name: 'Bill',
    url: `${site.url}/`,
    flows: ids,
    iterations: Object.fromEntries(flows.map(([, iterations = {}], position) => [position, iterations])),
  } as never);
  return id!;
}

async function replay(testId: string): Promise<string[]> {
  await training.begin(`${site.url}/`, { action: VornAppAction.EDIT_TRAINING_SESSION, testId });
  await expect.poll(() => training.steps().length).toBeGreaterThan(0);
  // A set of objects, not of texts: a response seen at several store changes counts once, while
  // two rounds with the same text remain two answers.
  const answers = new Set<Partial<StepResult>>();
  // Listens before the replay starts, or the first answers could be missed.
  const forget = training.store.subscribe(() => {
    const { replayResponse } = training.state().replay;
    if (replayResponse?.status) answers.add(replayResponse as Partial<StepResult>);
  });
  await training.replay();
  forget();
  return [...answers].map(tell);
}

async function run(testId: string): Promise<string[]> {
  const [{ prepareRun }, { runTest }] = await Promise.all([
    import('./prepare-run.ts'),
    import('../execution/runs/run-test.ts'),
  ]);
  const service = training.getCurrentApiClient();
  const { journey, context, launch } = await prepareRun('run', { testId, headless: true }, service as never);
  const { steps } = await runTest(journey, context, { launch, service: service as never });
  return steps.map(({ result }) => tell(result));
}

/**
 * Leaves out all but status and log, so other differences between the two results do not count.
 */
const tell = ({ status, logInfo }: Partial<StepResult>) => `${status}: ${logInfo}`;

test('the replay in the trainer and a run beside it say the same of the same test', async () => {
  const testId = await saveTest();
  const replayed = await replay(testId);
  const healed = expect.stringMatching(/^Passed: Clicked .+ has changed since .+ "Save all" button/);
  // The first flow is not reusable and runs once, with index -1, despite its count of 2. It sets
  // "who" to "Bob", which the next flow reads in rounds 1 and 2. The failing step stands last, so
  // that a failure is compared without cutting off other steps.
  expect(replayed).toEqual([
    'Passed: Ann -1',
    'Passed: Kept "Bob" in the variable "who".',
    'Passed: Kept "1000,800" in the variable "size".',
    healed,
    'Passed: Bob 1 1000,800',
    healed,
    'Passed: Bob 2 1000,800',
    'Passed: list 1',
    expect.stringMatching(/^Passed: Pressed a, b/),
    expect.stringMatching(/^Passed: Pressed/),
    'Passed: Kept "later" in the variable "pause".',
    'Passed: -1',
    'Failed: Cannot resolve variable "app.defaults.username": choose credentials for the test under Variables, Session settings.',
  ]);
  // The replayed lines are real texts, not patterns, so here even the messages about the changed
  // button must agree word for word.
  expect(await run(testId)).toEqual(replayed);
});
