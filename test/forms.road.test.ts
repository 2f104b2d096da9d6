import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, test } from 'vitest';
import { type RunningService, startService } from '../src/service/service.ts';
import { build } from './running-shell.ts';
import { clickOn, startWalk, type Walk } from './walk.ts';
import { leaveOutPausesBetweenSteps } from './without-pauses.ts';

let folder: string;
let service: RunningService;
let walk: Walk;

beforeAll(async () => {
  leaveOutPausesBetweenSteps();
  folder = mkdtempSync(join(tmpdir(), 'forms-'));
  cpSync(join(build, 'sample-shop'), join(folder, 'shop'), { recursive: true });
  service = await startService({
    dataFolder: join(folder, 'service'),
    webApplicationFolder: join(build, 'web-application'),
    staticFolder: join(build, 'static'),
    sampleShopFolder: join(folder, 'shop'),
  });
  walk = await startWalk({ folder, secrets: new Map(), addresses: service.addresses });
});
afterAll(async () => {
  await walk?.end();
  await service?.close();
  rmSync(folder, { recursive: true, force: true });
});

/** Clicks an element for a form that waits for one; what shows the selection lies above it. */
async function pick(page: Page, selector: string): Promise<void> {
  const box = await (await page.waitForSelector(selector))!.boundingBox();
  await page.mouse.click(box!.x + box!.width / 2, box!.y + box!.height / 2);
}

test('steps that nobody does in the page are added in forms, and run', async () => {
  const { webApplication } = walk;
  await webApplication.press('Log in');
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
  await walk.tab('Invoices');

  // An element says what it says now: the button, the element, OK.
  await trainer.press('Assert');
  await trainer.says('Click the element in the page');
  await pick(shop, 'h1');
  await trainer.says('equals “Invoices”');
  await trainer.press('OK');
  const check = 'Assert “innerText” of the <h1> element with text “Invoices” equals “Invoices”';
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
  const link = `link “New invoice” to ${service.addresses.sampleShop}/new-invoice.html`;
  const condition = `IF “innerText” of the ${link} equals “New invoice”`;
  await trainer.endsWith(`${condition} | Passed`, 'ELSE', 'END');

  await trainer.press('Variables');
  await trainer.press('Create a variable');
  await trainer.says('Text from a pattern');
  await trainer.type('customer');
  await trainer.key('Enter');
  const create =
    'Generate a random string with format “text-alphaLower:6” and assign it to variable customer';
  await trainer.endsWith(create, 'ELSE', 'END');

  await trainer.press('Play from the cursor');
  await trainer.press('Play again from the start');
  const passed = [check, condition, create].map(sentence => `${sentence} | Passed`);
  await trainer.endsWith(...passed, 'ELSE', 'END | Passed');
});

test('a mail that the test has caused is found in the inbox, by its check and in the next run', async () => {
  const { trainer } = await walk.trainer();
  const addMailStep = async (name: string) => {
    await trainer.press('Add step');
    await trainer.pick('E-mail');
    await trainer.press(name);
  };
  await addMailStep('Create a mailbox');
  await trainer.says('Value now');
  await trainer.type('inbox');
  await trainer.key('Enter');
  const create = 'Generate a new vorn mailbox email address and assign it to variable inbox';
  await trainer.endsWith(create);

  const shop = await walk.tab('Invoices');
  await shop.goto(`${service.addresses.sampleShop}/newsletter.html`);
  await trainer.endsWith(`Visit URL “${service.addresses.sampleShop}/newsletter.html”`);
  await addMailStep('Enter a mailbox’s address');
  await trainer.says('Click the text field');
  await pick(shop, 'input');
  await trainer.enter('Mailbox');
  await trainer.press('inbox');
  await trainer.press('OK');
  await trainer.endsWith('Enter the value of variable inbox in the “Newsletter” text field');
  await clickOn(shop, 'button', 'Subscribe');
  await trainer.endsWith('Click on the “Subscribe” button');

  await addMailStep('Show inbox');
  const inbox = await walk.window('Inbox');
  await inbox.enter('Mailbox');
  await inbox.press('All mailboxes of this session');
  await inbox.says('Welcome to our newsletter');
  await inbox.press('Check this mail');
  await trainer.says('Subject');
  await trainer.press('Next');
  await trainer.says('Expected value');
  await trainer.press('OK');
  const mail =
    'the email sent from “shop@example.test”, with the exact subject of “Welcome to our newsletter”';
  const check = `Assert “subject” of ${mail} equals “Welcome to our newsletter” | Passed`;
  await trainer.endsWith(check);

  await trainer.press('Play again from the start');
  await trainer.endsWith('Click on the “Subscribe” button | Passed', check);
});
