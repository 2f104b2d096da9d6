import { afterAll, beforeAll, expect, test } from 'vitest';
import { bringBackPausesBetweenSteps, leaveOutPausesBetweenSteps } from '../../test/without-pauses.ts';
import { startTraining, type Training } from '../browser/testing/training.ts';
import { TestContext } from '../execution/test-context.ts';
import { type Page, servePages } from '../execution/testing/stage.ts';
import { VornAppAction } from '../shell/channels/web-application.ts';
import type { ReplayResponse } from '../trainer/store/replay-response.ts';

/** The shop after somebody has broken it: each of its things is wrong in one way. */
const shop = `<!doctype html><html lang="en"><title>Shop</title><h1>Shop</h1>
<select id="size" aria-label="Size"><option>Small<option>Medium<option selected>Large</select>
<input id="news" type="checkbox" aria-label="News"> <input id="card" type="radio" aria-label="Card">
<textarea id="note" aria-label="Note">at first</textarea><script>note.value = 'something else'</script>
<button id="dark" role="switch" aria-checked="false">Dark</button>
<p id="price">9 kr</p><p id="load">95%</p><p id="total">1.234</p><p id="release">1.9.0</p><p id="day">2027-01-02</p>
<p id="bar" style="width: 16.125px">Bar</p><ul><li>one</ul><img src="data:,">
<div id="story" contenteditable>one two</div><script>document.onselectionchange = () => getSelection().collapse(story, 0)</script>
<a id="pay" href="/broken">Pay</a> <a id="away" href="http://localhost:59999/">Away</a>`;

const answer: Page = (_, response) => {
  response.setHeader('x-state', ['paid', 'refused']);
  response.writeHead(200, { 'content-type': 'application/json' });
  response.end('{"id": 12345678901234567890, "items": []}');
};

const one = (id: string, tag: string) =>
  `find_one({selector_type: "element", tag_name: "${tag}", id: "${id}", uuid: "${id}"})`;
const goesOn = '{onFailure: "FailTestAtEnd"}';
const says = (id: string, tag: string, attribute: string, comparison: string, expected: string) =>
  `${one(id, tag)}.extract_attribute("${attribute}").evaluate_condition("${comparison}", "${expected}").assert(${goesOn})`;
const paragraph = (id: string, comparison: string, expected: string) =>
  says(id, 'p', 'innerText', comparison, expected);
const answered = (source: string, target: string, assertion: string, value: string) =>
  `send_http_request(${JSON.stringify({
    url: 'SITE/answer',
    options: { onFailure: 'FailTestAtEnd' },
    assertions: [{ source, target, assertion, value }],
  })})`;

/** What tests say of the shop as it was, and why that is no longer so. */
const checks: [step: string, reason: RegExp][] = [
  [says('size', 'select', 'chosenText', 'equals', 'Medium'), /is "Large", but/],
  [says('news', 'input', 'checked', 'equals', 'true'), /is "false", but/],
  [says('card', 'input', 'checked', 'equals', 'true'), /is "false", but/],
  [says('note', 'textarea', 'value', 'equals', 'at first'), /is "something else", but/],
  [says('dark', 'button', 'aria-checked', 'equals', 'true'), /is "false", but/],
  [paragraph('price', 'greater_than', '10 kr'), /is "9 kr", but/],
  [paragraph('load', 'greater_than_or_equals', '100%'), /is "95%", but/],
  [paragraph('total', 'greater_than', '999'), /can be read in two ways/],
  [paragraph('release', 'greater_than', '1.10.0'), /is "1.9.0", but/],
  [paragraph('day', 'less_than', 'tomorrow'), /can't be compared by size/],
  [paragraph('day', 'matches_regex', '(2027'), /is no pattern/],
  [paragraph('day', 'does_not_equal', '{{@typo}}'), /^Cannot resolve variable "typo"/],
  [paragraph('gone', 'does_not_equal', 'Sold out'), /^Could not find/],
  [`${one('price', 'p')}.evaluate_presence("not_present").assert(${goesOn})`, /is there\.$/],
  [
    `${one('bar', 'p')}.extract_css_properties("width").evaluate_condition("greater_than", "100px").assert(${goesOn})`,
    /is "16.125px", but/,
  ],
  [
    `find_all({"primarySelectors":{"css_query":"li"}}).count().evaluate_condition("greater_than", "2").assert(${goesOn})`,
    /is "1", but/,
  ],
  [
    `find_cookie({name: "login"}).extract_attribute("value").evaluate_condition("does_not_equal", "ben").assert(${goesOn})`,
    /is not there/,
  ],
  [answered('json', 'error.code', 'does_not_equal', '3'), /error\.code of the response is not there/],
  [answered('json', 'items[0].total', 'less_than', '5'), /total of the response is not there/],
  [answered('json', 'id', 'equals', '12345678901234567891'), /is "12345678901234567890", but/],
  [answered('header', 'x-state', 'does_not_contain', 'refused'), /is "paid, refused", but/],
];

/** Steps after which no check follows that would find out what has come of them, or none that could. */
const ends: [name: string, steps: string[], reason: RegExp][] = [
  [
    'a press that the server answers with an error',
    [`${one('pay', 'a')}.click()`],
    /\/broken: the server answers with the error 500\.$/,
  ],
  ['a link to a server that is down', [`${one('away', 'a')}.click()`], /: the server refuses connections\.$/],
  [
    'nothing shows on an error page',
    [`${one('pay', 'a')}.click()`, `${one('price', 'p')}.evaluate_presence("not_present").assert()`],
    /\/broken: the server answers with the error 500\.$/,
  ],
  [
    'an editor that does not let the caret go where it was',
    [`${one('story', 'div')}.send_keys({"caret":{"after":"","before":"one two","from":8,"to":8},"key":"s"})`],
    /: the caret does not stay where it was\.$/,
  ],
  [
    'a picture without words',
    ['accessibility_check({failOn: {severity: "serious"}})'],
    /^The accessibility check failed/,
  ],
];

let site: Awaited<ReturnType<typeof servePages>>;
let training: Training;

beforeAll(async () => {
  const broken: Page = (_, response) => response.writeHead(500).end('<h1>Something went wrong</h1>');
  site = await servePages({ '/': shop, '/answer': answer, '/broken': broken });
  training = await startTraining();
  leaveOutPausesBetweenSteps();
});
afterAll(async () => {
  bringBackPausesBetweenSteps();
  await training?.end();
  site?.close();
});

const failures = (results: Iterable<{ status?: string; logInfo?: string }>) =>
  [...results].filter(({ status }) => status === 'Failed').map(({ logInfo }) => logInfo);

async function replay(steps: readonly string[]): Promise<(string | undefined)[]> {
  const { api } = training.getCurrentApiClient();
  const workspace = { organization_id: 'sample-workspace' };
  const script = steps.join('\n');
  const { id } = await api.flows.createFlow({ ...workspace, flow_type: 'zerezuzezo', script } as never);
  const saved = { ...workspace, name: 'Shop', url: `${site.url}/`, flows: [id] };
  const { id: testId } = await api.tests.createTest(saved as never);
  await training.sessions.closeSession();
  await training.begin(`${site.url}/`, { action: VornAppAction.EDIT_TRAINING_SESSION, testId });
  await expect.poll(() => training.steps().length).toBe(steps.length);
  Object.assign(training.testBrowser.context!, { pageInteractionSpeed: 'FAST' });
  const answers = new Set<ReplayResponse>();
  const forget = training.store.subscribe(() => void answers.add(training.state().replay.replayResponse));
  await training.replay();
  forget();
  return failures(answers);
}

async function run(steps: readonly string[]): Promise<(string | undefined)[]> {
  const { runTest } = await import('../execution/runs/run-test.ts');
  const flows = [{ id: 'own', script: steps.join('\n') }];
  const context = new TestContext({ startUrl: `${site.url}/`, flows, pageInteractionSpeed: 'FAST' });
  const result = await runTest({ flows: ['own'] }, context);
  expect(result.outcome).toBe('failed');
  return failures(result.steps.map(each => each.result));
}

test('whatever is wrong with a page or an answer makes its check fail, in the trainer and in a run', async () => {
  const steps = checks.map(([step]) => step.replace('SITE', site.url));
  const [replayed, ran] = await Promise.all([replay(steps), run(steps)]);
  expect(replayed).toEqual(checks.map(([, reason]) => expect.stringMatching(reason)));
  expect(ran).toEqual(replayed);
});

test.each(ends)('%s: red in the trainer and in a run', async (_, steps, reason) => {
  const [replayed, ran] = await Promise.all([replay(steps), run(steps)]);
  expect(replayed).toEqual([expect.stringMatching(reason)]);
  expect(ran).toEqual(replayed);
});
