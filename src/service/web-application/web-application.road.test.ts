/*
 * Drives the built web application in Chromium against a local service, from a keyboard log-in and
 * accessibility checks to the messages it exchanges with the desktop application. The service, the
 * browser and one page are started once and shared, so the tests depend on their order. The first
 * needs a plain browser and leaves the page logged out on the application's origin. The third
 * marks each later document of that page as running in the desktop, which the tests after it rely
 * on. Waits double as assertions, because a text or element that never appears ends in a timeout.
 */
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { AxeResults } from 'axe-core';
import type { Browser, Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchChromium } from '../../../test/chromium.ts';
import { startLocalService } from '../../../test/local-service.ts';
import { authorize } from '../../../test/log-in.ts';
import {
  TrainerMessageToUiAction,
  VORN_DESKTOP_ENVIRONMENT_ACTIVE,
  VornAppAction,
} from '../../shell/channels/web-application.ts';

const build = join(import.meta.dirname, '../../../dist');
/**
 * The tests need the path of the script, not the module, because axe has to run inside the page.
 * An ES module has no require of its own, so one is made to resolve it.
 */
const axe = createRequire(import.meta.url).resolve('axe-core/axe.min.js');
const organization_id = 'sample-workspace';

let service: Awaited<ReturnType<typeof startLocalService>>;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  service = await startLocalService(join(build, 'web-application'));
  // Gives the source text of a call and runs nothing: the lines are joined and stored as the
  // script of the flow.
  const element = (more: string) => `find_one({selector: {selector_type: "element", ${more}}})`;
  // The description says nothing but "Wait" on three lines, while the first test expects sentences
  // about visiting a URL and entering a value. So these must come from the script, whatever the
  // description claims.
  const flow = await service.api.flows.createFlow({
    organization_id,
    flow_type: 'zerezuzezo',
    script: [
      'visit_url(web.defaults.url)',
      `${element('tag_name: "button", text: "Log in"')}.click()`,
      `${element('tag_name: "input", label: "Name"')}.enter_text("{{@app.name}}")`,
    ].join('\n'),
    // Whoever has written the test may say anything.
    script_description: 'Wait\nWait a little\nWait',
  });
  // Both tests use the same flow, so either of them can be opened to see its steps.
  for (const name of ['Send an invoice', 'Cancel an order']) {
    await service.api.tests.createTest({ organization_id, name, flows: [flow.id!] });
  }
  await service.api.branches.createBranch({ organization_id, name: 'other', status: 'open' });
  // The second argument puts this test on the branch "other". Its name is how later tests
  // recognize that the page shows that branch.
  await service.api.tests.createTest({ organization_id, name: 'Only here' }, 'other');
  browser = await launchChromium();
  page = await browser.newPage();
});
// If the set-up fails half-way, either variable may still be unset. The optional calls keep the
// clean-up from hiding the first error behind a second one.
afterAll(async () => {
  await browser?.close();
  await service?.close();
});

/**
 * Polls until the text is somewhere in the body and fails by timeout. It reads textContent, so
 * hidden text counts as well.
 */
const shows = (text: string) =>
  page.waitForFunction(wanted => document.body.textContent.includes(wanted), {}, text);

test('somebody logs in with a plain browser and reads a test by keyboard', async () => {
  await page.goto(service.addresses.webApplication);
  // The network goes away after the page has loaded, so it is the log-in itself that fails. The
  // same button must then work again without a reload.
  await page.setOfflineMode(true);
  await page.locator('.log-in button').click();
  await shows('Please try again.');
  await page.setOfflineMode(false);
  await page.locator('.log-in button').click();
  // The application would have shown whose log-in it is.
  await page.locator('input[name=key]').fill('a guess');
  await page.locator('button').click();
  await shows('This is not the key.');
  // The refused guess leaves the form in place, and fill replaces what was typed before.
  await page.locator('input[name=key]').fill(service.addresses.logInKey);
  await page.locator('button').click();
  await page.locator('button[value=allow]').click();
  await shows('Training needs the vorn desktop application.');
  await shows('Send an invoice');

  // Compares the beginning only, since the focused element may hold more text than the name of the
  // test.
  const isOn = (text: string) =>
    page.evaluate(wanted => document.activeElement?.textContent?.startsWith(wanted), text);
  // Twenty presses are the limit, so a list that the keyboard cannot reach fails at the heading
  // below instead of looping for ever.
  for (let presses = 0; presses < 20 && !(await isOn('Send an invoice')); presses++)
    await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => document.querySelector('main h1')?.textContent === 'Send an invoice');
  await shows('Visit URL assigned to variable app.url');
  await shows('Enter the value of variable app.name in the “Name” text field');

  // A late answer says nothing about the branch that was chosen meanwhile.
  await page.evaluate(() => {
    // The original function is kept because the replacement calls it. Requests still go out at
    // once; just the answers for master are held back until the "release" event.
    const ask = window.fetch;
    const released = new Promise(resolve => window.addEventListener('release', resolve));
    window.fetch = async (...request) => {
      const answer = await ask(...request);
      if (String(request[0]).includes('branch=master')) await released;
      return answer;
    };
  });
  // Master is asked for and left again while its answer is held. Once released, that answer
  // arrives after "other" has been chosen for the second time.
  for (const branch of ['other', 'master', 'other']) await page.select('select[aria-label=Branch]', branch);
  await page.waitForFunction(() => document.querySelectorAll('aside .row').length === 4);
  await page.evaluate(async () => {
    window.dispatchEvent(new Event('release'));
    // Time for a wrong list to appear.
    await new Promise(resolve => setTimeout(resolve, 100));
  });
  expect(await page.$$('aside .row')).toHaveLength(4);
  // Whoever comes back is where they were.
  await page.goto(service.addresses.webApplication);
  await shows('Only here');
  // No training is running here, so the button logs out without asking. The last but one test
  // covers the case with a question.
  await page.locator('header button').click();
  await shows('Log in');
});

test('who logs in from the application goes on in its language', async () => {
  const tab = await browser.newPage();
  // The language is handed over in the authorization request and nowhere else in this test, so a
  // Japanese page shows that it was taken from there. A tab of its own leaves the shared page
  // alone.
  await tab.goto((await authorize(service.addresses, 'allow', 'ja')).href);
  await tab.waitForSelector('::-p-text(vorn を開く)');
  await tab.close();
});

test('every screen can be used by everybody, in both languages, narrow and wide', async () => {
  const ids = (await service.api.tests.queryTests(organization_id)).journeys!.map(
    ({ invariant_id }) => invariant_id,
  );
  const step = (number: number, outcome: string, reason?: string) => ({
    number,
    outcome,
    reason,
    description: 'Click on the "Log in" button',
  });
  // The four steps have four different outcomes, so the page of the run is checked with each of
  // these looks. The summary names step 3, the one that failed.
  await service.api.testRuns.recordTestRun({
    id: 'run',
    workspace_id: organization_id,
    test_id: ids[0],
    test_name: 'Send an invoice',
    status: 'failed',
    outcome: 'failed',
    started_time: Date.now(),
    failure_summary: { step_number: 3 },
    step_runs: [
      step(1, 'passed'),
      step(2, 'healed', '"Sign in" button'),
      step(3, 'failed', 'It is disabled.'),
      step(4, 'skipped'),
    ],
  });
  // Each entry holds a path, whether to log in, and the buttons to click in this order once the
  // page is there. The same path may come up again with other buttons.
  const screens: [path: string, isLoggedIn: boolean, ...buttons: string[]][] = [
    ['/', false],
    ['/help/guided-tour?workspace=any', false],
    ['/', true],
    ...ids
      .slice(0, 2)
      .map((id): [string, boolean] => [`/workspaces/${organization_id}/train/tests/${id}/current`, true]),
    [`/workspaces/${organization_id}/results/tests/run/logs`, true],
    ['/', true, 'aside .primary'],
    ['/', true, 'aside .primary', '.kind:last-child'],
    ['/workspaces/shared-workspace', true],
  ];
  // This applies to each document that the page loads from now on, also in the tests below, and
  // cannot be confined to this test.
  await page.evaluateOnNewDocument(
    name => Object.assign(window, { [name]: true }),
    VORN_DESKTOP_ENVIRONMENT_ACTIVE,
  );
  const { accessToken } = service;
  for (const language of ['en', 'ja']) {
    for (const [path, isLoggedIn, ...buttons] of screens) {
      // Storage belongs to an origin, so the page must already be on the application, where the
      // first test left it. The language is set before the load so that the new document starts
      // with it.
      await page.evaluate(chosen => localStorage.setItem('vorn.language', chosen), language);
      await page.goto(service.addresses.webApplication + path);
      // The desktop knows who is logged in.
      const message = { action: TrainerMessageToUiAction.AUTHENTICATE_WEB_APP, accessToken };
      if (isLoggedIn) await page.evaluate(login => window.postMessage(login, location.origin), message);
      await page.waitForSelector(isLoggedIn ? '.row, .empty' : '.log-in button, article');
      if (path.includes('/tests/')) await page.waitForSelector('.steps');
      for (const button of buttons) await page.locator(button).click();
      // Whatever kind of test somebody has chosen, the name is typed next.
      const focused = await page.evaluate(() => document.activeElement?.getAttribute('name'));
      if (buttons.length) expect(focused).toBe('name');
      // A load discards injected scripts, so axe is added again for each screen; both widths then
      // use the same copy.
      await page.addScriptTag({ path: axe });
      for (const width of [600, 1400]) {
        await page.setViewport({ width, height: 800 });
        const { violations } = await page.evaluate(
          (runOnly): Promise<AxeResults> => (window as any).axe.run(document, { runOnly }),
          ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
        );
        const found = violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
        // Path, buttons, language and width stand on both sides just so that a failure names the
        // screen along with what was found.
        expect([path, buttons, language, width, found]).toEqual([path, buttons, language, width, []]);
        // Content 640 pixels wide in a window of 600 would give 40, which means that people have
        // to scroll sideways.
        const overflow = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth);
        expect(overflow).toBe(0);
        if (process.env.VORN_SCREENSHOTS) {
          const name = `${language}-${width}-${screens.findIndex(screen => screen[0] === path)}.png`;
          await page.screenshot({ path: join(process.env.VORN_SCREENSHOTS, name) });
        }
      }
    }
  }
});

test('who trains a test is asked before a log-out ends it', async () => {
  await page.goto(service.addresses.webApplication);
  const tell = (action: TrainerMessageToUiAction, more = {}) =>
    page.evaluate(message => window.postMessage(message, location.origin), { action, ...more });
  const told = () => page.evaluate(() => (window as any).told as string[]);
  // Collects the actions of messages that have a messageType. Those that tell posts have none, so
  // the list holds what the page says and not what it was told.
  await page.evaluate(() => {
    const told: string[] = [];
    Object.assign(window, { told });
    window.addEventListener('message', ({ data }) => data.messageType && told.push(data.action));
  });
  await tell(TrainerMessageToUiAction.AUTHENTICATE_WEB_APP, { accessToken: service.accessToken });
  await tell(TrainerMessageToUiAction.TRAINER_STARTED_EVENT);
  await page.locator('header button').click();
  // The primary button closes the question and lets the training go on, which is why the log-out
  // has to be clicked a second time.
  await page.locator('dialog[open] .primary').click();
  await page.locator('header button').click();
  await page.waitForSelector('dialog[open]');
  if (process.env.VORN_SCREENSHOTS)
    await page.screenshot({ path: join(process.env.VORN_SCREENSHOTS, 'log-out.png') });
  expect(await told()).not.toContain(VornAppAction.LOGOUT_USER);
  await page.locator('dialog[open] button:last-child').click();
  // Posted messages arrive asynchronously, so the list is read repeatedly until the log-out is in
  // it.
  await expect.poll(told).toContain(VornAppAction.LOGOUT_USER);
});

test('the desktop application comes back to the branch that it was closed on', async () => {
  // A place remembered from earlier tests could decide where the page opens. Without it, the
  // workspace and branch in the address have to.
  await page.evaluate(() => localStorage.removeItem('vorn.place'));
  await page.goto(`${service.addresses.webApplication}/?last=${organization_id}&lastBranch=other`);
  await page.evaluate(() => {
    const branches: string[] = [];
    Object.assign(window, { branches });
    window.addEventListener('message', ({ data }) => data.branchName && branches.push(data.branchName));
  });
  const message = { action: TrainerMessageToUiAction.AUTHENTICATE_WEB_APP, accessToken: service.accessToken };
  await page.evaluate(login => window.postMessage(login, location.origin), message);
  await shows('Only here');
  // It hears where the person is, and names that place the next time.
  await expect.poll(() => page.evaluate(() => (window as any).branches)).toEqual(['other']);
  // A branch that is made in the trainer meanwhile can be chosen here, too.
  await service.api.branches.createBranch({ organization_id, name: 'winter', status: 'open' });
  // The branch was made after the page had loaded its choices. The event plays the person's return
  // to the window, upon which the new one must turn up.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await page.waitForFunction(() =>
    document.querySelector('header select.pill')?.textContent?.includes('winter'),
  );
});
