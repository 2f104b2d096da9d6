/*
 * Trains a test against a service that is closed halfway and started again. Typing still adds its
 * step while nothing answers, the first save fails with a message, and the second one brings the
 * step to the web application.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBuiltService } from '../../test/built-service.ts';
import { type OwnWalk, startOwnWalk } from '../../test/own-walk.ts';
import { clickOn } from '../../test/walk.ts';

let walk: OwnWalk;

beforeAll(async () => {
  walk = await startOwnWalk();
});
// If the start failed, walk is still undefined; the optional call keeps this hook from adding an
// error of its own.
afterAll(() => walk?.end());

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

  await walk.service.close();
  await shop.keyboard.type('ann');
  const typed = 'Enter “ann” in the “Email” text field';
  await trainer.endsWith(typed);
  await trainer.press('Save');
  await trainer.says('Not saved: the service did not answer. Your changes are still here');

  // The open pages keep calling the old address, so the new service has to take the same port.
  const port = Number(new URL(walk.service.addresses.api).port);
  walk.service = await startBuiltService(walk.folder, { port });
  await trainer.press('Save');
  await trainer.says('All changes saved');
  await trainer.press('Close');
  await expect.poll(webApplication.steps).toContain(typed);
});
