import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBuiltService } from '../../test/built-service.ts';
import { clickOn, startWalk, type Walk } from '../../test/walk.ts';
import type { RunningService } from './service.ts';

let folder: string;
let service: RunningService;
let walk: Walk;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'restarted-service-'));
  service = await startBuiltService(folder);
  walk = await startWalk({ folder, secrets: new Map(), addresses: service.addresses });
});
afterAll(async () => {
  await walk?.end();
  await service?.close();
  rmSync(folder, { recursive: true, force: true });
});

test('training goes on while the service is away, says why nothing is saved, and saves once it is back', async () => {
  const { webApplication, app } = walk;
  await webApplication.press('Log in');
  await app.clickInBrowser('/identity/authorize', 'button[value=allow]');
  await webApplication.press('New test');
  await webApplication.says('Window size');
  await webApplication.type('Terms');
  await webApplication.key('Enter');
  const { trainer } = await walk.trainer();
  const shop = await walk.tab('Log in');
  await clickOn(shop, 'textbox', 'Email');
  await trainer.endsWith('Click on the “Email” text field');

  await service.close();
  await shop.keyboard.type('ann');
  const typed = 'Enter “ann” in the “Email” text field';
  await trainer.endsWith(typed);
  await trainer.press('Save');
  await trainer.says('Not saved: the service did not answer. Your changes are still here');

  const port = Number(new URL(service.addresses.api).port);
  service = await startBuiltService(folder, { port });
  await trainer.press('Save');
  await trainer.says('All changes saved');
  await trainer.press('Close');
  await expect.poll(webApplication.steps).toContain(typed);
});
