import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { build } from '../../test/running-shell.ts';
import { startWalk, type Walk } from '../../test/walk.ts';
import { type RunningService, startService } from '../service/service.ts';

let folder: string;
let service: RunningService;
let walk: Walk;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'mobile-'));
  service = await startService({
    dataFolder: join(folder, 'service'),
    webApplicationFolder: join(build, 'web-application'),
    staticFolder: join(build, 'static'),
    sampleShopFolder: join(build, 'sample-shop'),
    samplePhoneFolder: join(build, 'sample-phone'),
  });
  walk = await startWalk({ folder, secrets: new Map(), addresses: service.addresses });
});
afterEach(async () => {
  await walk.end();
  await service.close();
  rmSync(folder, { recursive: true, force: true });
});

test('a mobile test is trained on the sample phone, which ends with the session', async () => {
  const { webApplication, app } = walk;
  await webApplication.press('Log in');
  await app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await app.person.click('//label[contains(., "Mobile app")]', webApplication.page);
  await webApplication.says('Sample phone');
  await app.person.click('//input[@name="name"]', webApplication.page);
  await webApplication.type('Send an invoice');
  await webApplication.press('Start the device');
  await walk.trainer();
  const { mobile } = app.surroundings();
  await expect.poll(() => app.store.getState().training.mobile.connection).toBe('connected');
  const environment = mobile!.getActiveMobileTestEnvironment()!;
  expect(await mobile!.getPageSource('full')).toContain('Log in');

  await app.sessions.closeSession();
  await mobile!.closeSession();
  await expect.poll(() => environment.getDriver()!.takeScreenshot().catch(String)).toContain('ECONNREFUSED');
});
