import { beforeEach, expect, test } from 'vitest';
import { inEnglish } from '../model/page/index.ts';
import type { ChromePage } from './chrome/chrome-page.ts';
import { sharedStage } from './testing/shared-stage.ts';
import type { Page } from './testing/stage.ts';

/** Each button stands in the way of a click in its own manner. */
const trouble = `<!doctype html><title>Trouble</title>
<style>.shade { position: fixed; inset: 0; } #danger { position: absolute; left: 8px; top: 120px; } </style>
<button id="calm" onclick="document.title = 'Clicked'">Calm</button>
<button id="off" disabled>Off</button>
<button id="ghost" style="visibility: hidden">Ghost</button>
<input id="fixed" readonly value="fixed" aria-label="Fixed">
<button id="nervous" onmousemove="outerHTML = outerHTML.replace('onmousemove', 'data-was')"
  onclick="document.title = 'Caught'">Nervous</button>
<button id="danger" onclick="document.title = 'Hurt'">Danger</button>
<button id="jumper" style="position: absolute; left: 8px; top: 120px"
  onmousemove="style.left = '300px'" onclick="document.title = 'Jumped'">Jumper</button>
<select id="list" aria-label="List"><option>One</option></select>
<label>Day <input id="day" type="date"></label> <p id="words">Words</p>
<button id="hang" onclick="for (;;);">Hang</button> <a id="silent" href="/never">Silent</a>
<a id="login" href="/login">Log in</a>
<input id="name" aria-label="Name"><dialog id="question">Sure? <input id="answer"></dialog>
<div id="locked" contenteditable aria-label="Locked" onbeforeinput="event.preventDefault()">old</div>
<a id="idle" href="#x" style="pointer-events: none">Idle</a>
<button id="print" onclick="print(); document.title = 'Printed'">Print</button>`;
const sticky = `<!doctype html><title>Sticky</title><button id="stay" onclick="onbeforeunload = () => 'no'">Stay</button>`;

/** The button is still on its way when the next page comes. */
const splash = `<!doctype html><title>Splash</title>
<style>@keyframes come { from { translate: 300px; } } button { animation: come 1s; }</style>
<button>Calm</button><script>setTimeout(() => { location.href = '/'; }, 300)</script>`;

let visits = 0;
const waking: Page = (_, response) => {
  const isAwake = ++visits > 1;
  response.writeHead(isAwake ? 200 : 503, { 'content-type': 'text/html' });
  response.end(isAwake ? trouble : '<meta http-equiv="refresh" content="1">Please wait');
};

const slow = `<!doctype html><title>Slow</title><button onclick="document.title = 'Clicked'">Calm</button>
<script src="/never"></script>`;

const stage = sharedStage({
  '/': trouble,
  '/sticky': sticky,
  '/slow': slow,
  '/framed': '<title>Framed</title><iframe src="/never"></iframe>',
  '/splash': splash,
  '/never': () => {},
  '/news/1': () => {},
  '/news/2': () => {},
  '/login': (_, response) => {
    const headers = { 'set-cookie': 'user=ann', 'content-type': 'text/html' };
    setTimeout(() => response.writeHead(200, headers).end('Welcome'), 700);
  },
  '/nothing': (_, response) => response.writeHead(204).end(),
  '/waking': waking,
  '/broken': (_, response) => response.writeHead(500).end('<title>Broken</title>'),
  '/missing': (_, response) => response.writeHead(404).end(),
  '/gone': (_, response) => response.writeHead(404).end('<title>Gone</title>'),
});
beforeEach(() => stage.open(''));

test.each([
  ['«#off».click()', 'Could not click the "Off" button: it is disabled.'],
  ['«#idle».click()', /: it is disabled\.$/],
  ['«#ghost».click()', 'Could not click the button with ID "ghost": it is not visible.'],
  ['«#fixed».enter_text("x")', 'Could not enter text into the "Fixed" text field: it cannot be changed.'],
  ['«#list».select({text: "Two"}, "exact")', /^Could not choose "Two" in .+: it has no such option\.$/],
  [
    '«#calm».set_files({id: "1", name: "a.txt"})',
    'Could not give files to the "Calm" button: it takes none.',
  ],
  ['find_first({"primarySelectors":{"css_query":"#none"}}).click()', /^Could not find .+"#none"\.$/],
  [
    'find_one({selector_type: "element", tag_name: "b", text: "198 €", spoken_value: "To pay"}).extract_attribute("innerText").as("sum")',
    /^Could not find "To pay"\./,
  ],
  [
    'visit_url("http://localhost:59999/timeout")',
    'Could not open http://localhost:59999/timeout: the server refuses connections.',
  ],
  // What the step's owner reads can be read by others: no password stands there.
  [
    'send_http_request({"url":"http://ann:pa55@localhost:59999/"})',
    /^The request to http:\/\/localhost:59999\/ got no answer: .+: http:\/\/localhost:59999\/\.$/,
  ],
  ['tap()', 'vorn cannot run "tap" steps in a browser.'],
  // What cannot be done as it is written must not pass either.
  ['«#day».enter_text("31.12.2027")', /: the field does not take it\.$/],
  ['«#words».enter_text("x")', /: the field does not take it\.$/],
  ['«#locked».enter_text("x")', /: the field does not take it\.$/],
  ['«#calm».send_keys()', 'The step does not say which keys to press.'],
  ['set_cookie({name: "a", value: "b;c"})', 'The cookie "a" holds ";", which none can.'],
  ['visit_url("/nothing")', /: the server gives no page\.$/],
  ['visit_url("/missing")', /: the server answers with the error 404\.$/],
  ['visit_url("/broken")', /: the server answers with the error 500\.$/],
  ['navigate("forward")', 'Could not go forward: there is no page after this one.'],
  ['«#calm».evaluate_presence("gone").assert()', /does not know how to check that something is "gone"/],
  ['find_cookie({name: ""}).evaluate_presence("not_present").assert()', /which cookie/],
  ['accessibility_check({"tags":["odd"]})', /has no rules for odd/],
  ['accessibility_check({"failOn":{"severity":"odd"}})', /knows no severity "odd"/],
])('%s says why it fails', async (line, sentence) => {
  stage.executor.shortCircuitStepRetries();
  const { status, logInfo } = await stage.step(line.replace('("/', `("${stage.url}/`));
  stage.executor.clearStepRetryShortCircuit();
  expect(status).toBe('Failed');
  expect(logInfo).toMatch(sentence);
});

test('Whoever waits for an element hears what is tried, until the find is over', async () => {
  const line = await stage.record('«#calm».click()');
  await stage.value('void (window.kept = document.querySelector("#calm")).remove()');
  const told: (string | undefined)[] = [];
  const step = stage.executor.executeSingleStep(line, {
    tellAttempt: said => told.push(said && inEnglish(said)),
  });
  await expect.poll(() => told[0], { timeout: 15_000 }).toBe('Looking for the "Calm" button');
  await stage.value('document.body.prepend(window.kept)');
  expect((await step).status).toBe('Passed');
  expect(told.at(-1)).toBeUndefined();
});

test('A page can be used while a part of it is still loading', async () => {
  const { options } = (stage.executor as any).session;
  options.visitUrlTimeout = 500;
  expect((await stage.step(`visit_url("${stage.url}/slow")`)).status).toBe('Passed');
  options.visitUrlTimeout = undefined;
  expect((await stage.step('«button».click()')).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Clicked');

  const begin = performance.now();
  expect((await stage.step(`visit_url("${stage.url}/framed")`)).status).toBe('Passed');
  expect(performance.now() - begin).toBeLessThan(15_000);
});

test('A link whose server never answers is clicked, and the next step says what it waits for', async () => {
  const next = await stage.record('«#calm».click()');
  expect((await stage.step('«#silent».click()')).status).toBe('Passed');
  stage.executor.shortCircuitStepRetries();
  const { logInfo } = await stage.executor.executeSingleStep(next);
  stage.executor.clearStepRetryShortCircuit();
  expect(logInfo).toBe(`The next page has not come: ${stage.url}/never gives no answer.`);
});

test('Whoever is on the way to a page gets there before the test opens another one', async () => {
  await stage.step('«#login».click()');
  await stage.step(`visit_url("${stage.url}/")`);
  expect(await stage.value('document.cookie')).toBe('user=ann');
});

test('A page that waits for news all the time holds up one step, and not each', async () => {
  const durations: number[] = [];
  for (const known of [1, 2]) {
    await stage.value(`void fetch('/news/${known}')`);
    const begin = performance.now();
    await stage.step('echo("Hello")');
    durations.push(performance.now() - begin);
  }
  expect(durations[1]).toBeLessThan(1_500);
});

test('What is meant to be pressed in a page that goes on by itself is pressed in the next one', async () => {
  const line = await stage.record('«#calm».click()');
  await stage.open('splash');
  expect((await stage.executor.executeSingleStep(line)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Clicked');
});

test.each([
  ['/broken', /^Could not open .+\/broken: the server answers with the error 500\.$/],
  ['http://localhost:59999/', /: the server refuses connections\.$/],
  ['/gone', /^The server answers with the error 404\.$/],
])('What the last step has led to is judged as visits are: %s', async (address, says) => {
  await stage.value(`void (document.querySelector('#login').href = '${address}')`);
  expect((await stage.step('«#login».click()')).status).toBe('Passed');
  const { status, logInfo, remark } = await stage.executor.finishSteps();
  expect([status, remark ? inEnglish(remark) : logInfo]).toEqual([
    address === '/gone' ? 'Passed' : 'Failed',
    expect.stringMatching(says),
  ]);
});

test('Nobody waits for what a paused run has asked for', async () => {
  await stage.step('«#silent».click()');
  stage.executor.shortCircuitStepRetries();
  expect((await stage.executor.finishSteps()).status).toBe('Skipped');
  stage.executor.clearStepRetryShortCircuit();
});

test("A server's error is no page of the application: nothing is absent from it, and nobody leaves it in silence", async () => {
  const absent = await stage.record('«#calm».evaluate_presence("not_present").assert()');
  const toError = `void (document.querySelector('#login').href = '/broken')`;
  for (const next of [absent, `visit_url("${stage.url}/")`]) {
    await stage.open('');
    await stage.value(toError);
    await stage.step('«#login».click()');
    const { status, logInfo } = await stage.executor.executeSingleStep(next);
    expect([status, logInfo]).toEqual(['Failed', expect.stringMatching(/\/broken: .+ error 500\.$/)]);
  }
});

test('A server that is just waking up is waited for', async () => {
  expect((await stage.step(`visit_url("${stage.url}/waking")`)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Trouble');
});

test('A link to a program of this machine opens no window over the page', async () => {
  const calm = await stage.record('«#calm».click()');
  for (let time = 0; time < 3; time++) {
    await stage.value(`void (document.querySelector('#login').href = 'tel:${time}')`);
    expect((await stage.step('«#login».click()')).status).toBe('Passed');
  }
  expect((await stage.executor.executeSingleStep(calm)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Clicked');
});

test('A page that prints does not wait for somebody to close a window', async () => {
  expect((await stage.step('«#print».click()')).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Printed');
});

test('Something that covers an element is named; once it is gone, the click goes through', async () => {
  const click = await stage.record('«#calm».click()');
  await stage.value('document.body.insertAdjacentHTML("beforeend", `<div class="shade" id="shade"></div>`)');
  stage.executor.shortCircuitStepRetries();
  const failed = await stage.executor.executeSingleStep(click);
  stage.executor.clearStepRetryShortCircuit();
  expect(failed.logInfo).toBe(
    'Could not click the "Calm" button: <div> element with class name "shade" covers it.',
  );
  await stage.value('setTimeout(() => shade.remove(), 300)');
  expect((await stage.executor.executeSingleStep(click)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Clicked');
});

test('A notice that stays while the pointer is on it is waited for', async () => {
  const click = await stage.record('«#calm».click()');
  await stage.value(`document.body.insertAdjacentHTML("beforeend", \`<div class="shade" onmouseenter="clearTimeout(this.timer)"
    onmouseleave="this.timer = setTimeout(() => this.remove(), 300)"></div>\`)`);
  expect((await stage.executor.executeSingleStep(click)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Clicked');
});

test('An entry of a list is pressed once the list rests from being scrolled to it', async () => {
  await stage.value(`document.body.insertAdjacentHTML("beforeend", \`<ul id="days" style="position: absolute; height: 60px; overflow: auto">
    \${'<li>Day</li>'.repeat(20)}<li id="last" onclick="if (!days.timer) document.title = 'Chosen'">Last</li></ul>\`);
    days.onscroll = () => { clearTimeout(days.timer); days.timer = setTimeout(() => { days.timer = undefined; }, 300); }; 0`);
  expect((await stage.step('«#last».click()')).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Chosen');
});

test('A dialog over a field gets nothing of what is meant for the field', async () => {
  const steps = await Promise.all(
    ['«#name».enter_text("x")', '«#name».send_keys({"key":"y"})'].map(line => stage.record(line)),
  );
  const run = async () => {
    const results = [];
    for (const step of steps) results.push((await stage.executor.executeSingleStep(step)).status);
    return [...results, await stage.value('document.getElementById("name").value + answer.value')];
  };
  await stage.value('question.showModal()');
  stage.executor.shortCircuitStepRetries();
  expect(await run()).toEqual(['Failed', 'Failed', '']);
  stage.executor.clearStepRetryShortCircuit();
  await stage.value('setTimeout(() => question.close(), 300), 0');
  expect(await run()).toEqual(['Passed', 'Passed', 'xy']);
});

test.each([
  ['is drawn anew', '#nervous', 'Caught'],
  ['moves away and leaves another in its place', '#jumper', 'Jumped'],
])('An element that %s under the pointer still gets the click', async (_name, css, title) => {
  expect((await stage.step(`«${css}».click()`)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe(title);
});

test('A page that does not want to be left is left', async () => {
  await stage.open('sticky');
  await stage.step('«#stay».click()');
  expect((await stage.step(`visit_url("${stage.url}/")`)).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Trouble');
});

test('The user can stop a step; the next one runs', async () => {
  let result: object | undefined;
  stage.step('wait(60000)').then(given => {
    result = given;
  });
  const stop = async () => {
    await stage.executor.cutShortActiveStep();
    return result;
  };
  await expect.poll(stop).toMatchObject({ status: 'Skipped', logInfo: 'Stopped by the user.' });
  expect((await stage.step('«#calm».click()')).status).toBe('Passed');
});

test.each([
  ['has pressed comes to its end: it would press again when it runs again', '#calm', 'Passed', 'Clicked'],
  ['has only missed its element is stopped', '#jumper', 'Skipped', 'Trouble'],
])('A step that %s', async (_name, css, status, title) => {
  await stage.value(`addEventListener('pointerdown', () => {
    console.log('pressed');
    for (const end = Date.now() + 300; Date.now() < end; );
  }, { capture: true })`);
  const { driver } = stage.executor.getPageFrameContext().getCurrentPage() as ChromePage;
  const pressed = new Promise(resolve => driver.once('console', resolve));
  const clicking = stage.step(`«${css}».click()`);
  await pressed;
  await stage.executor.cutShortActiveStep();
  expect(await clicking).toMatchObject({ status });
  expect(await stage.value('document.title')).toBe(title);
});

test('A page that never has time again ends the step', async () => {
  stage.executor.shortCircuitStepRetries();
  expect((await stage.step('«#hang».click()')).logInfo).toBe('The page does not respond.');
  await stage.executor.initializeNewBrowser();
});

test('A crash of the page or of the browser ends the step, and the session goes on', async () => {
  const { executor } = stage;
  const click = await stage.record('«#calm».click()');
  const crashing = stage.step('wait(60000)');
  void executor
    .getPageFrameContext()
    .getCurrentPage()
    .makeCDPCall('Page.crash')
    .catch(() => {});
  expect((await crashing).logInfo).toBe('The page crashed while the step ran. Load it again to go on.');
  expect((await executor.executeSingleStep(click)).logInfo).toBe(
    'The page has crashed. Load it again to go on.',
  );
  expect((await stage.step(`visit_url("${stage.url}/")`)).status).toBe('Passed');
  expect((await executor.executeSingleStep(click)).status).toBe('Passed');

  const dying = stage.step('wait(60000)');
  void executor
    .getBrowser()!
    .makeCDPCall('Browser.crash')
    .catch(() => {});
  expect((await dying).logInfo).toBe('The test browser was closed while the step ran.');
  expect((await executor.executeSingleStep(click)).logInfo).toBe('The test browser has been closed.');
  await expect(executor.reconnectBrowser()).rejects.toThrow('ECONNREFUSED');
  await executor.initializeNewBrowser();
  await executor.gotoStartingUrl();
  expect((await executor.executeSingleStep(click)).status).toBe('Passed');

  const page = executor.getPageFrameContext().getCurrentPage();
  await executor.getBrowser()!.newPage();
  await page.evaluate('document.querySelector("#calm").remove()');
  const [lost] = await Promise.all([executor.executeSingleStep(click), page.close()]);
  expect(lost.logInfo).toBe('The tab was closed while the step ran.');
});
