/*
 * Drives the HTTP request editor as a person would, in a trainer opened on a small test, with the
 * background request replaced by a stub. Each test opens the editor on a new or an existing step,
 * sends the request if it needs an answer, and reads the result from the page or from the steps in
 * the store. The tests cover saving without changes, checks and variables taken from an answer,
 * cut answers, slow patterns, failures, scrolling and accessibility.
 */
import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press, resizeWindow, type } from '../../../../test/page/person.ts';
import { openTrainer } from '../../../../test/page/trainer-window.tsx';
import { getLastStepForIndex } from '../../../model/steps/index.ts';
import { tryRequest } from '../../../trainer/store/actions/http-steps.ts';
import { answer } from '../../../trainer/store/background-requests.ts';
import {
  getHttpRequestEditorCreationPath,
  getHttpRequestEditorEditPath,
  trainerNavigation,
} from '../../../trainer/store/navigation.ts';
import type { ReplayResponse } from '../../../trainer/store/replay-response.ts';
import { getFlowSteps, getRecordedSteps } from '../../../trainer/store/selectors.ts';

/**
 * The default reply. Its JSON has a value at the top and one inside a list, so that both "id" and
 * "lines[0].name" can be clicked as paths.
 */
const answered = {
  status: 201,
  headers: [{ name: 'Location', value: '/invoices/7' }],
  json: { id: 7, lines: [{ name: 'Lamp' }] },
};

/**
 * Opens the editor on the first of the given lines, or on a new step if there are none. An echo
 * step always comes first, so the line under test has index 1.
 */
async function openEditor(lines: string[] = [], language = 'en') {
  const trainer = await openTrainer({ test: [['echo("a")', ...lines]], language });
  const asked = vi.fn();
  let reply: ReplayResponse = { level: 'success', data: { response: answered } };
  // The reply is looked up when the request runs, so a test can change it after the editor is
  // open. Each call is recorded first, for checks of what was sent.
  answer(tryRequest, fields => async () => {
    asked(fields);
    return reply;
  });
  const path = lines.length ? getHttpRequestEditorEditPath([1]) : getHttpRequestEditorCreationPath();
  trainer.main.dispatch(trainerNavigation(path));
  // The editor is loaded on demand, so its address field has to be awaited before anything can be
  // clicked.
  await vi.waitFor(() => expect(trainer.place.querySelector('[name=url]')).not.toBeNull());
  const says = (text: string) => vi.waitFor(() => expect(trainer.place.textContent).toContain(text));
  // The trainer's own input container is taken as the sign that the editor has gone; the store is
  // only read after that.
  const hasClosed = () =>
    vi.waitFor(() => expect(trainer.place.querySelector('#trainer-input-container')).not.toBeNull());
  return {
    ...trainer,
    asked,
    says,
    hasClosed,
    // Takes effect with the next request that is sent; an answer already shown stays as it is.
    answerWith: (next: ReplayResponse) => {
      reply = next;
    },
  };
}

// The lines differ in which optional parts they have, and one holds an assertion type named
// "old_one". Saving must neither add defaults to a line nor drop what it already says.
test.each([
  'send_http_request({"url":"https://a.b"})',
  'send_http_request({"headers":[],"method":"GET","url":"https://a.b/{{@web.defaults.url}}"})',
  'send_http_request({"authorization":{"properties":{"token":"t"},"type":"bearer"},"body":"{}","headers":[{"name":"Accept","value":"*/*"}],"method":"POST","options":{"loadResponseCookies":true,"onFailure":"ContinueWithWarning"},"url":"https://a.b"})',
  'send_http_request({"assertions":[{"assertion":"equals","source":"status","value":200},{"assertion":"old_one","source":"json","target":"a[0]","value":"x"}],"url":"https://a.b","variables":[{"name":"id","source":"json","target":"data.id"}]})',
])('%s comes out of the editor as it went in', async line => {
  const { main, hasClosed } = await openEditor([line]);
  // Looks the step up again at each call, because saving puts another object in its place.
  const step = () => getLastStepForIndex(getFlowSteps(main.getState()), [1])!;
  const before = step();
  expect(before.generateZerezuzezo()).toBe(line);
  await click('Save');
  await hasClosed();
  // Without this check, the next one would also pass if saving had done nothing and the old step
  // were still there.
  expect(step()).not.toBe(before);
  expect(step().generateZerezuzezo()).toBe(line);
});

test('a request is tried, its answer checked and kept, and the step is new at the cursor', async () => {
  const { main, asked, says, hasClosed } = await openEditor([], 'en');
  await click('Address');
  await type('https://a.b/invoices');
  await press('Enter');
  // The new step starts with an assertion that a status of 201 does not meet, so the first verdict
  // is a failure.
  await says('Assertion fails: the answer has “201”.');
  expect(asked.mock.lastCall![0].request).toEqual({
    url: 'https://a.b/invoices',
    method: 'GET',
    headers: [],
    body: '',
  });
  // Copies the actual value into the expected one. It is kept as text, which is why the saved line
  // below has "201" in quotes.
  await click('Transfer response value');
  await control('Assertion passes');
  await click('Variables');
  await click('Add variable');
  await click('Save');
  await says('The variable name is required');
  // A refused save must lead the person to the field at fault, so the typing that follows needs no
  // click.
  expect(document.activeElement).toBe(await control('Variable name'));
  await type('1');
  await says('Invalid variable name.');
  await press('Backspace');
  await type('answer');
  // With the default source the variable takes the whole answer, so its value contains the JSON.
  await says('"id":7');
  await click('Save');
  await hasClosed();
  const [step] = getRecordedSteps(main.getState());
  expect(step?.generateZerezuzezo()).toBe(
    'send_http_request({"assertions":[{"assertion":"equals","source":"status","value":"201"}],"body":"","headers":[],"method":"GET","options":{"loadResponseCookies":false,"onFailure":"FailImmediately"},"url":"https://a.b/invoices","variables":[{"name":"answer","source":"response"}]})',
  );
  // The generated line has no room for the received values; they are kept on the step itself.
  expect(step).toMatchObject({ responseVariables: [{ value: answered }], response: answered });
});

test('a value of the answer is checked or kept where it was clicked; a path that leads nowhere is named', async () => {
  const { main, says, hasClosed, place } = await openEditor(['send_http_request({"url":"https://a.b"})']);
  await click('Send');
  await says('Click a value to check or keep it.');
  // Finds a clickable value by its exact text. Strings carry their JSON quotes, so Lamp has to be
  // asked for as "Lamp" in quotes, while 7 stands bare.
  const value = (text: string) =>
    [...place.querySelectorAll('pre b')].find(({ textContent }) => textContent === text) as HTMLElement;
  // The assertions tab is open, so the click adds a check that already expects the value it was
  // made from.
  await click(value('"Lamp"'));
  await control('Assertion passes');
  await click('Variables');
  await click(value('7'));
  // The name is proposed from the last part of the path, here "id". The typing that follows
  // replaces it rather than adding to it.
  expect(await control('Variable name')).toHaveProperty('value', 'id');
  await type('order');
  await click('Assertions');
  await click('Path');
  await press('End');
  // Turns the path into "lines[0].name.x", which looks for a member inside the string "Lamp" and
  // so finds nothing.
  await type('.x');
  await says('Assertion fails: the answer has no “lines[0].name.x”.');
  await click('Save');
  await hasClosed();
  expect(getRecordedSteps(main.getState())[1]).toMatchObject({
    responseAssertions: [{ source: 'json', target: 'lines[0].name.x', assertion: 'equals', value: 'Lamp' }],
    responseVariables: [{ source: 'json', target: 'id', name: 'order' }],
  });
});

test('a value that is taken from the answer asks for no value of the test', async () => {
  const line =
    'send_http_request({"assertions":[{"assertion":"equals","source":"json","target":"name","value":""}],"url":"https://a.b"})';
  const { answerWith } = await openEditor([line]);
  // The value looks like a reference to a variable. It must be expected literally once
  // transferred; if it were resolved, it would no longer equal the answer and the assertion would
  // go on failing.
  const response = { status: 200, headers: [], json: { name: '{{@web.defaults.url}}' } };
  answerWith({ level: 'success', data: { response } });
  await click('Send');
  await control('Assertion fails');
  await click('Transfer response value');
  await control('Assertion passes');
});

test('of an answer that is too long to be shown, nothing is judged that a run could see otherwise', async () => {
  // Builds the JSON of one assertion on an entry of "items", given its index and the expected
  // text.
  const check = (path: string, value: string) =>
    `{"assertion":"equals","source":"json","target":"items[${path}]","value":"${value}"}`;
  const { answerWith, says } = await openEditor([
    `send_http_request({"assertions":[${check('0', 'a')},${check('7', 'b')}],"url":"https://a.b"})`,
  ]);
  // Only entry 0 is there and the answer is marked as cut. Entry 0 can be judged and passes; entry
  // 7 might exist in the full answer, so its verdict has to stay open instead of failing.
  const response = { status: 200, headers: [], json: { items: ['a'] }, isCut: true };
  answerWith({ level: 'success', data: { response } });
  await click('Send');
  await says('only its beginning stands here');
  await control('Assertion passes');
  await control('Response value unavailable for assertion');
});

test('a pattern that would go on for hours leaves the window alive', async () => {
  const check = (value: string) =>
    `send_http_request({"assertions":[{"assertion":"matches_regex","source":"json","target":"name","value":"${value}"}],"url":"https://a.b"})`;
  // The first pattern shows that ordinary ones still get a verdict. The second can split the
  // letters into groups in a huge number of ways, and tries them all before it gives up at the "!"
  // that it cannot match.
  for (const [pattern, verdict] of [
    ['^a+!$', 'Assertion passes'],
    ['^(a+)+$', 'This pattern takes too long to compare with the answer'],
  ] as const) {
    const { answerWith } = await openEditor([check(pattern)]);
    // Each further letter doubles the time.
    const response = { status: 200, headers: [], json: { name: `${'a'.repeat(40)}!` } };
    answerWith({ level: 'success', data: { response } });
    await click('Send');
    await control(verdict);
  }
});

test('a long answer and its headers scroll by themselves, and nothing around them does', async () => {
  await resizeWindow(1000, 740);
  const { place, answerWith } = await openEditor();
  // Forty headers and two hundred lines of body are far more than a window 740 pixels high can
  // show, so something has to scroll.
  const headers = Array.from({ length: 40 }, (_, at) => ({ name: `x-${at}`, value: 'a' }));
  const response = { status: 200, headers, body: 'line\n'.repeat(200) };
  answerWith({ level: 'success', data: { response } });
  await click('Address');
  await type('https://a.b');
  await press('Enter');
  // The headers' details are only drawn once an answer is shown, so waiting for them also waits
  // for the reply.
  const details = await vi.waitUntil(() => place.querySelector('details'));
  details.open = true;
  // Takes each element from the page's outermost container down to the details themselves, as
  // contains() is also true for the element itself.
  const around = [...place.querySelectorAll('*')].filter(element => element.contains(details));
  // A difference of one pixel is allowed, since both heights are rounded to whole numbers.
  expect(around.filter(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight + 1)).toEqual([]);
});

test('why a request got no answer is shown, and is no answer of the step', async () => {
  const { main, answerWith, says, hasClosed } = await openEditor([
    'send_http_request({"url":"https://a.b"})',
  ]);
  // Carries both messages, so that the text awaited below proves which of them is shown.
  answerWith({ level: 'error', message: 'Request failed', debugMessage: 'no such host' });
  await click('Send');
  await says('The request got no answer: no such host');
  await click('Save');
  await hasClosed();
  // The failure stays in the editor's view; saved as a response, it would pass for something the
  // server had answered.
  expect(getRecordedSteps(main.getState())[1]).toMatchObject({ response: undefined });
});

test.each(['en', 'ja'])('the editor can be used by everybody (%s)', async language => {
  const { place } = await openEditor(
    [
      'send_http_request({"assertions":[{"assertion":"equals","source":"json","target":"a","value":200}],"url":"https://a.b"})',
    ],
    language,
  );
  expect(await faults()).toEqual([]);
  // The check runs once on the editor as it opens and again after each tab is chosen, because a
  // tab's content may only be there while it is open.
  for (const tab of place.querySelectorAll<HTMLElement>('[role=tab]')) {
    await click(tab);
    expect(await faults()).toEqual([]);
  }
});
