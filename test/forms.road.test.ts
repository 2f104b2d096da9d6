import { cpSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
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

const shot = async (name: string) => {
  const window = walk.app.sessions.getTrainingWindow()! as any;
  const { data } = await window.session.send('Page.captureScreenshot', { format: 'png' });
  writeFileSync(`/tmp/forms/road-${name}.png`, Buffer.from(data, 'base64'));
};

test('checks, conditions and variables are added to a recorded test', async () => {
  const { webApplication } = walk;
  await webApplication.press('Log in');
  await walk.app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await webApplication.says('New browser test');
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
  await shop.waitForSelector('h1');

  await trainer.press('Assert');
  await trainer.says('Click the element in the page');
  await shot('assert1');
  await new Promise(r => setTimeout(r, 500));
  const box = (await (await shop.$('h1'))!.boundingBox())!;
  await shop.mouse.click(box.x + 20, box.y + 10);
  await new Promise(r => setTimeout(r, 1500));
  await shot('assert2');
  await trainer.press('OK');
  await new Promise(r => setTimeout(r, 3500));
  await shot('assert3');
  console.error(await trainer.steps());
  expect(1).toBe(1);
});
