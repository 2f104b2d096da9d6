import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type OwnWalk, startOwnWalk } from './own-walk.ts';
import { clickOn } from './walk.ts';
import { bringBackPausesBetweenSteps, leaveOutPausesBetweenSteps } from './without-pauses.ts';

let walk: OwnWalk;

beforeEach(async () => {
  leaveOutPausesBetweenSteps();
  walk = await startOwnWalk({ ownShop: true });
});
afterEach(() => walk.end());

const email = 'ann@example.test';

/** What has happened to the shop over night: other ids, classes, names, texts, another order, and no newsletter. */
const changes: Record<string, [before: string, after: string][]> = {
  'index.html': [
    [
      '<label>Email <input id="email" name="email" type="email" autocomplete="username" required></label>',
      '',
    ],
    [
      '<label>Password <input id="password" name="password" type="password" autocomplete="current-password" required></label>',
      `<div class="f2"><label>Your password
         <input id="f-72" class="x1" name="secret" type="password" autocomplete="current-password" required></label></div>
       <div class="f2"><label>E-mail address
         <input id="f-71" class="x1" name="user" type="email" autocomplete="username" required></label></div>`,
    ],
    [
      '<button type="submit" id="submit">Log in</button>',
      '<div class="bar"><button type="submit" id="b-1" class="go">Sign in</button></div>',
    ],
    ['const { email, password }', 'const { user: email, secret: password }'],
  ],
  'invoices.html': [
    [
      '<a class="button" href="new-invoice.html">New invoice</a>',
      '<nav><a class="btn" id="n" href="new-invoice.html">Create invoice</a></nav>',
    ],
    ['<iframe src="newsletter.html" title="Newsletter" name="newsletter"></iframe>', 'Write to us.'],
  ],
  'new-invoice.html': [
    [
      '<button type="submit">Save invoice</button>',
      '<p class="end"><button type="submit" class="btn">Save</button></p>',
    ],
  ],
};

function changeShop(): void {
  for (const [page, edits] of Object.entries(changes)) {
    const path = join(walk.folder, 'shop', page);
    let text = readFileSync(path, 'utf8');
    for (const [before, after] of edits) {
      expect(text).toContain(before);
      text = text.replace(before, after);
    }
    writeFileSync(path, text);
  }
}

test('a test is trained, edited, replayed, saved and opened again, and still runs when the page has changed', async () => {
  const shopAddress = walk.service.addresses.sampleShop;
  const { webApplication } = walk;
  await webApplication.press('Log in');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await webApplication.says('Window size');
  await webApplication.type('Send an invoice');
  await webApplication.key('Enter');
  const { trainer, notices } = await walk.trainer();
  expect(notices).toContain('Initializing training session...');
  await trainer.endsWith(
    'Set viewport size to width 1000 and height 800',
    'Visit URL assigned to variable app.url',
  );

  // Whatever is done in the browser stands in the trainer window at once.
  const shop = await walk.tab('Log in');
  await clickOn(shop, 'textbox', 'Email');
  await trainer.endsWith('Click on the “Email” text field');
  await shop.keyboard.type(email);
  await trainer.endsWith(`Enter “${email}” in the “Email” text field`);
  await shop.keyboard.press('Tab');
  await trainer.endsWith('Press [TAB] in the “Email” text field');
  await shop.keyboard.type('secret');
  await trainer.endsWith('Enter password in the “Password” text field');
  await clickOn(shop, 'button', 'Log in');
  await trainer.endsWith('Click on the “Log in” button');
  await clickOn(shop, 'link', 'Terms');
  await trainer.endsWith(
    `Click on the link “Terms” to ${shopAddress}/terms.html`,
    'Wait for the tab “Terms – Sample shop”',
  );
  const terms = await walk.tab('Terms');
  await clickOn(terms, 'checkbox', 'I agree');
  const agree = 'Click on the “I agree” checkbox';
  await trainer.endsWith('Switch context to the tab “Terms – Sample shop”', agree);
  await terms.close();
  await clickOn(shop, 'link', 'New invoice');
  const create = `Click on the link “New invoice” to ${shopAddress}/new-invoice.html`;
  await trainer.endsWith('Switch context to the initial tab', create);
  await clickOn(shop, 'combobox', 'Customer');
  await shop.keyboard.type('Blue');
  await shop.keyboard.press('Enter');
  const choose = 'Select “Blue Bicycle Club” from the “Customer” list';
  await trainer.endsWith(choose);
  await clickOn(shop, 'checkbox', 'Send it at once');
  const send = 'Click on the “Send it at once” checkbox';
  await trainer.endsWith(send);
  await clickOn(shop, 'button', 'Save invoice');
  await trainer.endsWith('Click on the “Save invoice” button');
  const newsletter = await shop.waitForFrame(frame => frame.url().endsWith('/newsletter.html'));
  await clickOn(newsletter, 'textbox', 'Newsletter');
  await trainer.endsWith('Switch context to the “Newsletter” frame', 'Click on the “Newsletter” text field');
  await shop.keyboard.type(email);
  await shop.keyboard.press('Enter');
  const subscribe = 'Press [ENTER] in the “Newsletter” text field';
  await trainer.endsWith(`Enter “${email}” in the “Newsletter” text field`, subscribe);

  await trainer.press('Undo');
  await trainer.endsWith(`Enter “${email}” in the “Newsletter” text field`);
  await trainer.press('Redo');
  await trainer.endsWith(subscribe);
  await trainer.choose('Delete', 'Press [TAB] in the “Email” text field');
  await trainer.dragAbove(send, choose);
  await trainer.choose('Disable', agree);
  await trainer.choose('Change description', 'Switch context to the initial tab');
  await trainer.type('Back to the invoices');
  await trainer.key('Enter');

  bringBackPausesBetweenSteps();
  await trainer.press('Play again from the start');
  await trainer.press('Pause');
  await trainer.press('Play from the cursor');
  leaveOutPausesBetweenSteps();
  await trainer.endsWith(`${subscribe} | Passed`);
  await trainer.says('18 steps in');

  await trainer.choose('Disable', create);
  await trainer.press('Play again from the start');
  await trainer.says('Step 13 failed');
  const missing = `${send} | Failed | Could not find the “Send it at once” checkbox.`;
  expect(await trainer.steps()).toContainEqual(expect.stringContaining(missing));
  await trainer.choose('Show element in the page', create);
  await shop.waitForFunction(() => {
    const link = document.querySelector('main a')!.getBoundingClientRect();
    const marks = [...document.documentElement.children].map(element => element.getBoundingClientRect());
    return marks.some(({ x, y }) => Math.abs(x - link.x) < 5 && Math.abs(y - link.y) < 5);
  });
  await trainer.choose('Enable', create);

  await trainer.press('Save');
  await trainer.says('All changes saved');
  await trainer.press('Close');
  const saved = [
    'Set viewport size to width 1000 and height 800',
    'Visit URL assigned to variable app.url',
    'Click on the “Email” text field',
    `Enter “${email}” in the “Email” text field`,
    'Enter password in the “Password” text field',
    'Click on the “Log in” button',
    `Click on the link “Terms” to ${shopAddress}/terms.html`,
    'Wait for the tab “Terms – Sample shop”',
    'Switch context to the tab “Terms – Sample shop”',
    `(${agree})`,
    'Back to the invoices',
    create,
    send,
    choose,
    'Click on the “Save invoice” button',
    'Switch context to the “Newsletter” frame',
    'Click on the “Newsletter” text field',
    `Enter “${email}” in the “Newsletter” text field`,
    subscribe,
  ];
  await expect.poll(webApplication.steps).toEqual(saved);

  walk = await walk.restart();
  await walk.webApplication.press('Edit in the trainer');
  const { trainer: nextDay } = await walk.trainer();
  await nextDay.endsWith(...saved.slice(-3));
  await nextDay.press('Play from the cursor');
  await nextDay.endsWith(`${subscribe} | Passed`);

  changeShop();
  await nextDay.press('Play again from the start');
  await nextDay.says('Step 16 failed');
  const healed = (sentence: string, element: string) =>
    `${sentence} | Healed | Has changed, and is now the ${element}.`;
  expect(await nextDay.steps()).toEqual(
    expect.arrayContaining([
      healed('Enter password in the “Password” text field', '“Your password” text field'),
      healed('Click on the “Log in” button', '“Sign in” button'),
      healed(create, 'link “Create invoice”'),
      `${choose} | Passed`,
      healed('Click on the “Save invoice” button', '“Save” button'),
      expect.stringContaining(`${saved[15]} | Failed | Could not find the “Newsletter” frame.`),
    ]),
  );
});

test('the same road in Japanese', async () => {
  const { webApplication } = walk;
  await webApplication.choose('Language', 'ArrowDown');
  await webApplication.press('ログイン');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('新規テスト');
  await webApplication.says('ウィンドウサイズ');
  await webApplication.type('請求書を送る');
  await webApplication.key('Enter');
  const { trainer, notices } = await walk.trainer();
  expect(notices).toContain('トレーニングセッションを初期化しています');

  const shop = await walk.tab('Log in');
  await clickOn(shop, 'textbox', 'Email');
  await shop.keyboard.type('山田@example.test');
  await clickOn(shop, 'button', 'Log in');
  const last = '「Log in」ボタンをクリック';
  await trainer.endsWith(last);
  await trainer.press('最初からもう一度再生');
  await trainer.endsWith(`${last} | 成功`);
  await trainer.press('保存');
  await trainer.says('すべて保存済み');
  await trainer.press('閉じる');
  await webApplication.says('請求書を送る');
  await expect.poll(webApplication.steps).toContain(last);
});
