import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page as DriverPage } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import { logIn } from '../../../test/log-in.ts';
import { build, startRunningShell } from '../../../test/running-shell.ts';
import { servePages } from '../../execution/testing/stage.ts';
import { startService } from '../../service/service.ts';
import { VORN_APP_MESSAGE_TYPE, VornAppAction } from '../../shell/channels/web-application.ts';

test('a training that the application left unsaved goes on after the next log-in, and is saved then', async () => {
  await using begun = new AsyncDisposableStack();
  const folder = mkdtempSync(join(tmpdir(), 'unsaved-session-'));
  begun.defer(() => rmSync(folder, { recursive: true, force: true }));
  const site = await servePages({ '/': '<button id="buy">Buy</button><button id="pay">Pay</button>' });
  begun.defer(() => site.close());
  const service = await startService({
    dataFolder: join(folder, 'service'),
    webApplicationFolder: join(build, 'web-application'),
    staticFolder: join(build, 'static'),
    sampleShopFolder: join(build, 'sample-shop'),
  });
  begun.defer(() => service.close());
  const { addresses } = service;
  const secrets = new Map<string, string>();

  async function start() {
    const app = await startRunningShell({ folder, addresses, secrets });
    const logInAgain = async () => {
      const { access_token: accessToken, refresh_token: refreshToken } = await logIn(addresses);
      await app.createAndCacheAuthSession({ accessToken, refreshToken });
      return { accessToken, refreshToken };
    };
    const tokens = await logInAgain();
    const send = (action: string, fields: object) => {
      const message = { messageType: VORN_APP_MESSAGE_TYPE, action, ...fields };
      return app.view().run(`window.postMessage(${JSON.stringify(message)}, location.origin)`);
    };
    await app.person.until('document.body.innerText', app.view(), 60_000);
    await send(VornAppAction.LOGIN_USER, tokens);
    const recording = () => (app.store.getState() as any).recordingState.present;
    return {
      ...app,
      send,
      logIn: async () => send(VornAppAction.LOGIN_USER, await logInAgain()),
      recording,
      steps: () => recording().flowSteps.steps.map(({ stepType }: { stepType: string }) => stepType),
      async click(selector: string) {
        const page = await vi.waitFor(async () => {
          const [first] = (await app.sessions.getCurrentBrowser()?.pages()) ?? [];
          expect(recording().activeRecording).toBe(true);
          return (first as unknown as { driver: DriverPage }).driver;
        });
        await (await page.waitForSelector(selector))!.click({ delay: 40 });
      },
    };
  }

  const first = await start();
  const session = { organizationId: 'sample-workspace', testName: 'Buy', testType: 'browser', url: site.url };
  await first.send(VornAppAction.START_TRAINING_SESSION, session);
  await first.click('#buy');
  await vi.waitFor(() => expect(first.steps()).toHaveLength(3));
  const steps = first.steps();
  // Who logs out is offered it as well, and may leave it for later.
  const isOffered = `document.querySelector('.box')?.innerText.includes('“Buy”')`;
  await first.send(VornAppAction.LOGOUT_USER, {});
  await expect.poll(() => first.getAccessToken()).toBeFalsy();
  await first.logIn();
  await first.person.until(isOffered);
  // Nobody is asked.
  await first.end();

  const second = await start();
  await second.person.until(isOffered);
  await second.person.click('//button[text()="Go on"]');
  await second.click('#pay');
  await vi.waitFor(() => expect(second.steps()).toEqual([...steps, 'click']));
  expect(second.recording()).toMatchObject({ sessionName: 'Buy', testPristine: false });
  const { saveTrainingToAPI } = await import('../../trainer/store/requests/saving.ts');
  await second.store.dispatch(saveTrainingToAPI('sample-workspace', 'save-and-close', { name: 'master' }));
  await second.end();
  const { readUnsavedWork } = await import('../../shell/main/unsaved-work.ts');
  const { currentPerson } = await import('../../shell/main/authenticator.ts');
  expect(await readUnsavedWork(currentPerson())).toEqual([]);
});
