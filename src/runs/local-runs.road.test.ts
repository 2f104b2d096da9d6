/*
 * Walks the whole application, from the web application through the trainer to the windows of
 * local runs, against a shop whose pages lie in a folder on disk. The tests share one walk and
 * depend on their order: the first records and saves a test and then changes the shop's pages, the
 * second edits and runs that same test, and the third makes its own through the service. Runs are
 * started by a button or a posted message and then followed by polling the text of the window that
 * opens.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type OwnWalk, startOwnWalk } from '../../test/own-walk.ts';
import { clickOn } from '../../test/walk.ts';
import type { DesktopWindow } from '../platform/index.ts';
import { VORN_APP_MESSAGE_TYPE, VornAppAction } from '../shell/channels/web-application.ts';

let walk: OwnWalk;

// Logging in passes through a browser, so the last line waits until the web application offers
// “New test”; the tests press that button first.
beforeAll(async () => {
  walk = await startOwnWalk({ ownShop: true });
  await walk.webApplication.press('Log in');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await walk.webApplication.says('New test');
});
// When the walk could not be started, walk is still undefined, and the question mark keeps this
// hook from failing as well.
afterAll(() => walk?.end());

/**
 * An upper limit only: each poll ends as soon as its condition holds.
 */
const longestWaitMs = 60_000;

/** The browsers that this process has started and that are still there. */
const browsers = () =>
  readdirSync('/proc/self/task')
    .flatMap(task => readFileSync(`/proc/self/task/${task}/children`, 'utf8').split(' '))
    .filter(id => id && readFileSync(`/proc/${id}/cmdline`, 'utf8').includes('--user-data-dir')).length;

/**
 * Reads the list anew on each call, so polls see windows that open later.
 */
const outputWindows = () => walk.app.desktop.allWindows().filter(({ title }) => title === 'vorn :: Output');

/** Gives the window that shows the run. */
async function run(start = () => walk.webApplication.press('Run')): Promise<DesktopWindow> {
  // Windows of earlier runs stay open under the same title, so the new one is told apart by not
  // being in this list. With the second run's window still open, the third run's is the one that
  // was not there before.
  const before = outputWindows();
  await start();
  const opened = () => outputWindows().find(window => !before.includes(window));
  await expect.poll(opened, { timeout: longestWaitMs }).toBeTruthy();
  return opened()!;
}

/**
 * Gives an empty text while the page has no list yet, so that a poll tries again instead of
 * failing.
 */
const textOf = (window: DesktopWindow) =>
  window.page.run(`document.querySelector('ol')?.innerText ?? ''`) as Promise<string>;
/**
 * A string has to occur somewhere in the text; a regular expression can also tie several lines
 * together.
 */
const says = (window: DesktopWindow, text: string | RegExp) =>
  expect.poll(() => textOf(window), { timeout: longestWaitMs }).toMatch(text);

function changeShop(page: string, before: string, after: string): void {
  const path = join(walk.folder, 'shop', page);
  const text = readFileSync(path, 'utf8');
  // Without this check, a text that is not on the page would leave the file as it was, and the
  // test would fail much later for no visible reason.
  expect(text).toContain(before);
  writeFileSync(path, text.replace(before, after));
}

test('a saved test runs beside the trainer; its window and the web application tell how each step went', async () => {
  const { webApplication } = walk;
  // Compared with later counts, so browsers that were there already do not matter.
  const browsersBefore = browsers();
  await webApplication.press('New test');
  await webApplication.says('Kind of test');
  await webApplication.type('Send an invoice');
  await webApplication.key('Enter');
  const { trainer } = await walk.trainer();
  const shop = await walk.tab('Log in');
  // What is done in the shop from here on becomes the steps of the test.
  await clickOn(shop, 'textbox', 'Email');
  await shop.keyboard.type('ann@example.test');
  await clickOn(shop, 'textbox', 'Password');
  await shop.keyboard.type('secret');
  await clickOn(shop, 'button', 'Log in');
  await clickOn(shop, 'link', 'New invoice');
  await clickOn(shop, 'checkbox', 'Send it at once');
  // The trainer has to have taken in the last click before the test is saved, or that step could
  // be missing.
  await trainer.endsWith('Click on the “Send it at once” checkbox');
  await trainer.press('Save');
  await trainer.says('All changes saved');
  await trainer.press('Close');
  await webApplication.says('Send it at once');

  const first = await run();
  await says(first, 'Passed. The browser is closed.');
  await webApplication.says('Passed');
  // Read once, without a poll: when the window says that the browser is closed, its process must
  // be gone.
  expect(browsers()).toBe(browsersBefore);

  // The two changes give one run two different endings of a step. The renamed link can still be
  // recognized, so its step heals; the page behind it has lost the checkbox, so the next step
  // fails.
  changeShop('invoices.html', 'New invoice</a>', 'Create invoice</a>');
  writeFileSync(
    join(walk.folder, 'shop', 'new-invoice.html'),
    '<title>New invoice</title><h1>Come back later</h1>',
  );
  await webApplication.press('Edit in the trainer');
  const { trainer: again } = await walk.trainer();
  await again.endsWith('Click on the “Send it at once” checkbox');
  // Started before the two runs, so that the trainer's replay and both of them go on side by side.
  await again.press('Play from the cursor');
  const second = await run();
  await says(second, /Healed: it has changed, and is now .*Create invoice/);
  // Both wait for the element that is missing, each in a browser of its own.
  const third = await run();
  await says(third, /Healed/);
  // Pressed in the third window, this must end the third run alone. The second is left to wait
  // until its own step fails, which is checked two lines below.
  await new walk.app.Person(third).click('[role=group] button', third.page);
  await says(third, /Stopped before step \d+\. The browser is closed\./);
  await says(second, /Failed: Could not find the .*checkbox[\s\S]*Failed in step/);
  // The trainer has replayed the same test meanwhile, and says the same.
  const missing = 'Could not find the “Send it at once” checkbox.';
  // The steps are read again at each poll, since the replay may still be waiting for the checkbox.
  // The last row is the failed click, and the one before it the healed link.
  await expect
    .poll(async () => (await again.steps()).at(-1))
    .toContain(`Click on the “Send it at once” checkbox | Failed | ${missing}`);
  expect((await again.steps()).at(-2)).toMatch(/ \| Healed \| Has changed, and is now .*Create invoice/);
  await again.press('Close');
  // Polled, unlike above, because nothing on the screen tells when the trainer's browser has gone.
  await expect.poll(browsers).toBe(browsersBefore);
  await webApplication.says('Failed in step');
  await webApplication.says('Stopped');
  // The reason of the failure is looked for only after this click on the failed run.
  await walk.app.person.click('.run .failed', walk.app.view());
  await webApplication.says('Failed: Could not find the “Send it at once” checkbox.');
});

test('a saved test is changed and run without a test browser', async () => {
  const { webApplication } = walk;
  await webApplication.press('Open the test');
  await webApplication.press('Quick edit');
  const { trainer } = await walk.trainer();
  await trainer.choose('Edit', 'Enter “ann@example.test” in the “Email” text field');
  await trainer.says('Text to enter');
  await trainer.type('.au');
  await trainer.key('Enter');
  await trainer.press('Save');
  // A run reads the test from the service, so it must not start before the change has been saved.
  await trainer.says('All changes saved');
  // Here the trainer starts the run, so the default of pressing “Run” in the web application is
  // replaced.
  const output = await run(() => trainer.press('Run on this computer'));
  await says(output, 'Enter “ann@example.test.au” in the “Email” text field');
  await trainer.press('Close');
  await webApplication.says('ann@example.test.au');
});

test('a run tells of a flow that it passes over, and leads to the report of an accessibility check', async () => {
  const { app } = walk;
  const { api } = app.getCurrentApiClient();
  const organization_id = 'sample-workspace';
  const script = `accessibility_check({"runInMainFrame":true})`;
  const script_description = 'Check accessibility of the page';
  const common = { organization_id, flow_type: 'zerezuzezo' };
  const flow = await api.flows.createFlow({ ...common, script, script_description } as never);
  const pay = { ...common, reusable: true, description: 'Pay', script: 'echo("Paid")' };
  const shared = await api.flows.createFlow(pay as never);
  const url = `${walk.service.addresses.sampleShop}/invoices.html`;
  // The iterations are keyed by the place in flows: 0 is the shared flow “Pay”, which is to run
  // zero times, while the accessibility check at place 1 runs as usual. The shared flow is named
  // by its invariant_id, the other by its id.
  const { id } = await api.tests.createTest({
    organization_id,
    name: 'Invoices',
    url,
    flows: [shared.invariant_id!, flow.id!],
    iterations: { 0: { iteration_type: 'fixed', iteration_value: 0 } },
  } as never);
  const message = { messageType: VORN_APP_MESSAGE_TYPE, action: VornAppAction.START_LOCAL_RUN, testId: id };
  const before = outputWindows().length;
  // Posts the message from within the page, as the web application would, and asks for a browser
  // without a window.
  await app
    .view()
    .run(`window.postMessage(${JSON.stringify({ ...message, headless: true })}, location.origin)`);
  await expect.poll(() => outputWindows().length, { timeout: longestWaitMs }).toBe(before + 1);
  const output = outputWindows().at(-1)!;
  await says(output, /Pay\s+It ran 0 times\.[\s\S]*View accessibility check results/);
  await new app.Person(output).click('//a[contains(., "View accessibility")]', output.page);
  const report = () => app.desktop.allWindows().find(({ title }) => title === 'vorn :: Accessibility report');
  await expect.poll(report, { timeout: longestWaitMs }).toBeTruthy();
  const person = new app.Person(report()!);
  await person.until(`/\\d+% passed/.test(document.querySelector('h1')?.innerText)`, report()!.page);
  await person.until(`document.body.innerText.includes('checks attempted')`, report()!.page);

  // What the run has said is kept for as long as a window shows any of it.
  const runs = () => Object.keys(app.store.getState().output.localRuns);
  // The address of the output window contains the id of its run, which is also the key in the
  // store.
  const runId = runs().find(id => output.page.url().includes(id))!;
  output.destroy();
  // The report still shows something of the run, so closing the output window alone must not
  // remove it.
  expect(runs()).toContain(runId);
  report()!.destroy();
  await expect.poll(runs).not.toContain(runId);
});
