import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page as DriverPage } from 'puppeteer-core';
import { logIn } from '../../../test/log-in.ts';
import { build, startRunningShell } from '../../../test/running-shell.ts';
import type { ChromePage } from '../../execution/chrome/chrome-page.ts';
import { startService } from '../../service/service.ts';
import { VORN_APP_MESSAGE_TYPE, VornAppAction } from '../../shell/channels/web-application.ts';

const longestWaitMs = 60_000;

/** The whole application with its local service, and somebody logged in, for tests of training. */
export async function startTraining() {
  const folder = mkdtempSync(join(tmpdir(), 'training-'));
  const service = await startService({
    dataFolder: join(folder, 'service'),
    webApplicationFolder: join(build, 'web-application'),
    staticFolder: join(build, 'static'),
    sampleShopFolder: join(build, 'sample-shop'),
  });
  const app = await startRunningShell({ folder, addresses: service.addresses, secrets: new Map() });
  const [model, selectors, executor, requests] = await Promise.all([
    import('../../model/steps/index.ts'),
    import('../../trainer/store/selectors.ts'),
    import('../control/test-browser.ts'),
    import('../../trainer/store/requests/replay.ts'),
  ]);
  const { access_token, refresh_token } = await logIn(service.addresses);
  await app.createAndCacheAuthSession({ accessToken: access_token, refreshToken: refresh_token });

  const state = () => app.store.getState();
  const steps = () => selectors.getRecordedSteps(state());
  return {
    ...app,
    addresses: service.addresses,
    folder,
    state,
    steps,
    ...executor,
    ...requests,
    /** The step list as the user reads it. */
    sentences: () => model.generateHumanizedSteps([], steps() as never, {} as never).map(({ step }) => step),
    /** What the web application sends when somebody starts a test. */
    async ask(url: string, more: object = {}): Promise<void> {
      const message = {
        messageType: VORN_APP_MESSAGE_TYPE,
        action: VornAppAction.START_TRAINING_SESSION,
        organizationId: 'sample-workspace',
        testName: 'Road',
        testType: 'browser',
        url,
        ...more,
      };
      await app.person.until('document.body.innerText', app.view(), longestWaitMs);
      await app.view().run(`window.postMessage(${JSON.stringify(message)}, location.origin)`);
    },
    /** Asks for a session and gives its first tab. */
    async begin(url: string, more: object = {}): Promise<DriverPage> {
      await this.ask(url, more);
      for (const until = Date.now() + longestWaitMs; Date.now() < until; ) {
        const page = (await executor.testBrowser.browser?.pages())?.[0] as ChromePage | undefined;
        if (page?.url().startsWith(url)) return page.driver;
        await new Promise(resolve => setTimeout(resolve, 50));
      }
      throw new Error('No session has begun');
    },
    /** Plays all steps from the given one on; tells where and why it stopped. */
    async replay(from = 0) {
      app.store.dispatch(requests.goToStep([from]));
      await app.store.dispatch(requests.startPlay());
      const { nextStepIndex } = state().recordingState.present ?? {};
      return { at: nextStepIndex, ...state().replay.replayResponse };
    },
    async end() {
      await app.sessions.closeSession();
      await app.end();
      await service.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
export type Training = Awaited<ReturnType<typeof startTraining>>;
