/*
 * Walks through the application as a person does: one long test logs in, adds steps through the
 * trainer's forms, plays them, saves, opens the test again and plays it once more. Each stage
 * builds on the steps that the earlier ones have left around the cursor, so their order matters.
 * Between the actions, says and endsWith check what a window shows before the walk goes on.
 */
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, test } from 'vitest';
import { type OwnWalk, startOwnWalk } from './own-walk.ts';
import { clickOn } from './walk.ts';
import { leaveOutPausesBetweenSteps } from './without-pauses.ts';

let walk: OwnWalk;

beforeAll(async () => {
  leaveOutPausesBetweenSteps();
  walk = await startOwnWalk({ ownShop: true });
});
// If the start has failed there is no walk, and the hook must not add a second error to the first.
afterAll(() => walk?.end());

/** Clicks an element for a form that waits for one; what shows the selection lies above it. */
async function pick(page: Page, selector: string): Promise<void> {
  // The mouse goes to coordinates, not to the element, so the click lands on whatever is on top
  // there. A box at x 100 with a width of 40 is clicked at x 120.
  const box = await (await page.waitForSelector(selector))!.boundingBox();
  await page.mouse.click(box!.x + box!.width / 2, box!.y + box!.height / 2);
}

/** With the Tab key. */
async function reach(page: Page, selector: string): Promise<void> {
  // Looked up before each press, so an element that has the focus already gets no Tab. After 30
  // presses the loop gives up without an error, and what follows has to show that the focus is
  // elsewhere.
  const hasFocus = () => page.$eval(selector, element => element === document.activeElement);
  for (let presses = 0; presses < 30 && !(await hasFocus()); presses++) await page.keyboard.press('Tab');
}

test('steps that nobody does in the page are added in forms, run, are saved and run again', async () => {
  const { webApplication } = walk;
  await webApplication.press('Log in');
  // Permission is given on the service's page in the browser, not in the web application.
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await webApplication.says('Window size');
  await webApplication.type('Checks');
  await webApplication.key('Enter');
  const { trainer } = await walk.trainer();
  await trainer.endsWith('Visit URL assigned to variable app.url');
  const shop = await walk.tab('Log in');
  await clickOn(shop, 'textbox', 'Email');
  await shop.keyboard.type('ann@example.test');
  await shop.keyboard.press('Tab');
  await shop.keyboard.type('secret');
  await clickOn(shop, 'button', 'Log in');
  await trainer.endsWith('Click on the “Log in” button');
  // Waits for the page behind the log-in; shop remains the handle for this tab.
  await walk.tab('Invoices');

  // The browser goes along with the new steps, and is recorded where they have led.
  const visit = async (address: string, sentence = address) => {
    await trainer.press('Add step');
    await trainer.pick('Visit URL');
    await trainer.says('choose a variable');
    await trainer.type(address);
    await trainer.key('Enter');
    await trainer.endsWith(`Visit URL “${sentence}” | Passed`);
    // The next click in the page is to be recorded, so the recording has to have arrived there
    // first.
    await trainer.says('recording here');
  };
  await visit(`${walk.service.addresses.sampleShop}/terms.html`);
  await clickOn(shop, 'checkbox', 'I agree');
  await trainer.endsWith('Click on the “I agree” checkbox');
  await visit('{{@app.url}}invoices.html', 'app.urlinvoices.html');

  // An element says what it says now: the button, the element, OK.
  await trainer.press('Assert');
  await trainer.says('Click the element in the page');
  await pick(shop, 'h1');
  await trainer.says('equals “Invoices”');
  await trainer.press('OK');
  const check = 'Assert text of the “Invoices” heading equals “Invoices”';
  await trainer.endsWith(`${check} | Passed`);

  // Steps that run only if an element is there.
  await trainer.press('Add step');
  await trainer.pick('Condition');
  await trainer.press('IF');
  await trainer.pick('Element');
  await trainer.says('Click the element in the page');
  await pick(shop, 'a.button');
  await trainer.says('equals “New invoice”');
  await trainer.press('OK');
  const address = `${walk.service.addresses.sampleShop}/new-invoice.html`;
  const condition = `IF text of the link “New invoice” equals “New invoice” to ${address}`;
  // The condition brings ELSE and END along, and the cursor stays in front of them. The steps
  // added from here on therefore belong to the IF branch, and the checks below end with these two
  // lines.
  await trainer.endsWith(`${condition} | Passed`, 'ELSE', 'END');

  // All of this can be done without a mouse.
  await trainer.go('Variables', 'Create a variable');
  await trainer.says('Text from a pattern');
  await trainer.go('Kind');
  // One down from the kind that is shown first is the one that reads from an element.
  await trainer.key('ArrowDown');
  await trainer.key('Enter');
  await trainer.go('Select element');
  await trainer.says('Click the element in the page');
  // Tab stops at links but not at a plain heading. So the link gets the focus, ArrowLeft moves the
  // choice on to the heading, and Enter takes it.
  await reach(shop, 'a.button');
  await shop.keyboard.press('ArrowLeft');
  await shop.keyboard.press('Enter');
  await trainer.says('heading');
  await trainer.reach('Name');
  await trainer.type('heading');
  await trainer.key('Enter');
  const extract = 'Extract text from the “Invoices” heading and assign it to variable heading';
  // Checked without a result; that this step passes is asked for after the run below.
  await trainer.endsWith(extract, 'ELSE', 'END');

  await trainer.go('Add step', 'JavaScript');
  await trainer.reach('Choose a snippet');
  await trainer.type('Amount');
  await trainer.says('Amount with tax');
  await trainer.key('Enter');
  await trainer.says('percent');
  await trainer.go('OK');
  const script = 'Evaluate reusable JavaScript snippet “Amount with tax”';
  await trainer.endsWith(`${script} | Passed`, 'ELSE', 'END');

  await trainer.go('Add step', 'API request');
  // The request is edited in a window of its own, and the trainer lists the step after Save there.
  const requestEditor = await walk.window('API request');
  await requestEditor.reach('Address');
  const products = `${walk.service.addresses.sampleShop}/api/products`;
  await requestEditor.type(products);
  await requestEditor.key('Enter');
  // The answer to the request, which Enter has sent from the address field.
  await requestEditor.says('"products"');
  await requestEditor.go('Save');
  const request = `Send GET request to “${products}” and assert the status equals “200”`;
  await trainer.endsWith(request, 'ELSE', 'END');

  await trainer.go('Add step', 'Database query');
  const queryEditor = await walk.window('Database query');
  await queryEditor.go('Database');
  await queryEditor.key('Enter');
  await queryEditor.says('Sample database');
  await queryEditor.reach('Query');
  await queryEditor.key('ArrowDown');
  await queryEditor.says('Orders by status');
  await queryEditor.key('Enter');
  await queryEditor.says('Parameters');
  await queryEditor.go('Save');
  const query = 'Execute reusable database query “Orders by status”';
  await trainer.endsWith(query, 'ELSE', 'END');

  // The query runs twice.
  const place = (await trainer.steps()).length - 2;
  // ELSE and END are the last two lines, so the length less 2 is the number of the query in front
  // of them: step 10 of 12 lines.
  await trainer.reach(`Select step ${place}`);
  await trainer.key(' ');
  await trainer.go('Make a flow of them');
  // Its name is asked for at once.
  await trainer.says('Once the test is saved');
  await trainer.type('Open orders');
  await trainer.key('Enter');
  await trainer.endsWith('Open orders', query, '', 'ELSE', 'END');
  await trainer.reach('Steps of the test. The arrow keys move the cursor.');
  for (let line = 0; line < 3; line++) await trainer.key('ArrowUp');
  // The same number now means the flow, whose heading has taken the place of the query.
  await trainer.go(`Actions for step ${place}`, 'Edit', 'How often the flow runs');
  await trainer.key('ArrowDown');
  await trainer.key('Enter');
  await trainer.reach('Times');
  await trainer.type('2');
  await trainer.key('Enter');
  // Two runs are set, and none has happened yet.
  await trainer.says('Loop 0 / 2');

  await trainer.go('Back to the start', 'Play from the cursor');
  // Used for both runs, so the saved test has to give the same results as the one just built. The
  // list starts at the assertion; endsWith compares the end of the steps, not those before it.
  const passed = [check, condition, extract, script, request, 'Open orders', query].map(
    sentence => `${sentence} | Passed`,
  );
  await trainer.endsWith(...passed, '', 'ELSE', 'END');

  await trainer.go('Save');
  // The trainer may close only when the changes have been saved, since the rest relies on them.
  await trainer.says('All changes saved');
  await trainer.go('Close');
  await webApplication.press('Edit in the trainer');
  // The first trainer is closed, so these steps come from the saved test.
  const { trainer: nextDay } = await walk.trainer();
  // Waits for the steps to be there before they are played.
  await nextDay.endsWith('ELSE', 'END');
  await nextDay.go('Play from the cursor');
  await nextDay.endsWith(...passed, '', 'ELSE', 'END');
});
