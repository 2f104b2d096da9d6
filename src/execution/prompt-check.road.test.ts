/*
 * Exercises `evaluate_ai_prompt` steps against a local server that plays both the shop's pages and
 * the judging service. The `judge` handler records each request in `asked` and replies with
 * whatever `answer` holds, so a test sets `answer` first, then runs a step, then inspects what was
 * sent. Pages, scripts and stage are opened once and shared, as is `asked`, which is never
 * emptied. The tests therefore depend on running in their written order: the counts of the first
 * one hold only while nothing has been asked before it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import { PNG } from 'pngjs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { VornApiWrapper } from '../api/client/index.ts';
import { TestContext } from './test-context.ts';
import { buildPageScripts, openStage, type Stage, servePages } from './testing/stage.ts';

/** What the service's model has been asked, and what it answers next. */
const asked: Record<string, any>[] = [];
/**
 * Read when a request arrives, so a test can change it between two steps. Until a test sets it,
 * the service answers with an error.
 */
let answer: [status: number, body: object] = [500, {}];

/**
 * The body is read to its end before the reply, so a step that has its verdict has also left its
 * request in `asked`.
 */
const judge = async (request: IncomingMessage, response: ServerResponse) => {
  asked.push((await json(request)) as object);
  response.writeHead(answer[0], { 'content-type': 'application/json' });
  response.end(JSON.stringify(answer[1]));
};

let pages: Awaited<ReturnType<typeof servePages>>;
let scripts: Awaited<ReturnType<typeof buildPageScripts>>;
let stage: Stage;

beforeAll(async () => {
  pages = await servePages({
    '/': '<body style="margin: 0"><button style="width: 120px; height: 40px; background: red">Buy</button>',
    '/order': `<style>b { display: inline-block; width: 100px } p + p b { width: 200px }</style>
      <p>Status: <b>Paid</b></p><p>Deposit: <b>Open</b></p>`,
    '/analysis/assertion': judge,
  });
  scripts = await buildPageScripts();
  const api = new VornApiWrapper({ authType: 'public', apiBaseUrl: pages.url });
  const context = new TestContext({ journey: { organization_id: 'shop' }, startUrl: pages.url });
  const service = { api, httpRequestConfig: { fetch } as never, fetchAddress: fetch };
  stage = await openStage(pages.url, scripts.folder, {}, context, service);
});
// The optional calls let this run even where `beforeAll` failed halfway and some of the three were
// never set.
afterAll(async () => {
  await stage?.close();
  scripts?.remove();
  pages?.close();
});

const verdict = (success: boolean, explanation: string): typeof answer => [
  200,
  { workspace_id: 'shop', success, explanation },
];
/**
 * Decodes the screenshot of the latest request, so its size tells whether the page or a single
 * element was sent.
 */
const picture = () => PNG.sync.read(Buffer.from(asked.at(-1)!.screenshot, 'base64'));

test("the service's model judges a picture of the page or of an element, once", async () => {
  answer = verdict(true, 'The button is red.');
  expect(
    await stage.step('evaluate_ai_prompt("Is it red?", {"criteria": ["No blue"]}).assert()'),
  ).toMatchObject({
    status: 'Passed',
    logInfo: 'The button is red.',
  });
  expect(asked).toMatchObject([{ workspace_id: 'shop', user_prompt: 'Is it red?', criteria: ['No blue'] }]);
  const whole = picture();
  expect(whole.width).toBeGreaterThan(500);

  answer = verdict(false, 'The button is red.');
  expect(await stage.step('«button».evaluate_ai_prompt("Is it blue?", {}).assert()')).toMatchObject({
    status: 'Failed',
    assertResult: { success: false, shortReason: 'The button is red.' },
  });
  // One request for each of the two steps: a negative verdict is not asked for again.
  expect(asked).toHaveLength(2);
  expect(picture()).toMatchObject({ width: 120, height: 40 });
});

test('what is looked at, or shown, is the same thing, whatever it says by now', async () => {
  await stage.open('/order');
  // Recorded while the first `b` says Paid; the script then swaps the texts, so that the second
  // says Paid instead. A picture 100 pixels wide proves that the first was still chosen, as the
  // second is 200 wide.
  const line = await stage.record('«b».evaluate_ai_prompt("Is it done?", {}).assert()');
  await stage.value(
    "void document.querySelectorAll('b').forEach((b, at) => (b.textContent = at ? 'Paid' : 'Open'))",
  );
  answer = verdict(true, 'Yes.');
  expect(await stage.step(line)).toMatchObject({ status: 'Passed' });
  expect(picture()).toMatchObject({ width: 100 });
  const shown = await stage.executor.executeSingleStep(line, { findOnly: true });
  expect(shown.status).toBe('Passed');
});

test.each<[string, typeof answer, RegExp]>([
  ['has no model', [501, { message: 'None here' }], /need a service that judges them, and this one does not/],
  [
    'is out of order',
    [400, { message: 'Too many questions' }],
    /has not judged the assertion: Too many questions/,
  ],
  ['answers something else', [200, { notice: 'Log in to this network' }], /no verdict/],
])('nobody has judged it where the service %s', async (_, answered, reason) => {
  answer = answered;
  const result = await stage.step('evaluate_ai_prompt("Is it red?", {}).assert()');
  expect(result).toMatchObject({ status: 'Failed', logInfo: expect.stringMatching(reason) });
  // A failed step without an `assertResult` differs from a verdict of false, which carries one.
  expect(result.assertResult).toBeUndefined();
});
