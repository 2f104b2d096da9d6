/*
 * Starts the desktop application by building its parts and handing them to each other. The main
 * process is prepared first, then the test browser sessions are created, then the trainer core,
 * and last the shell, which needs the store that the core returns. One context, made with the
 * sessions, is shared with the core.
 */
import { ApiTestEditorWindows } from './api-tests/main/editor-windows.ts';
import { createTestBrowserSessions } from './browser/test-browser-sessions.ts';
import { withDevice } from './mobile/main/session/execution.ts';
import { createMobileTrainer } from './mobile/mobile-trainer.ts';
import type { DesktopApp } from './platform/index.ts';
import { localRuns } from './runs/local-runs.ts';
import { prepareMainProcess } from './shell/prepare.ts';
import type { CredentialStore } from './shell/settings/credential-store.ts';
import { startShell } from './shell/start.ts';
import type { Surroundings } from './shell/surroundings.ts';
import { trainerServices } from './shell/trainer-services.ts';
import { desktopStorePort } from './trainer/main/desktop-store-port.ts';
import { shellActions } from './trainer/main/shell-actions.ts';
import { startTrainerCore } from './trainer/main/start.ts';

/** What a test may put in the place of the real thing. */
interface Replacements {
  /**
   * When left out, undefined is passed on to prepareMainProcess.
   */
  credentials?: CredentialStore;
  surroundings?: Partial<Surroundings>;
}

/** Everything but the desktop, put together. */
export async function runApplication(desktop: DesktopApp, { credentials, surroundings }: Replacements = {}) {
  // Awaited, so that nothing below is created before the preparation has finished; if it fails, no
  // part is started.
  await prepareMainProcess(desktop, credentials);
  const { context, testBrowser, sessions } = createTestBrowserSessions();
  // The store and the test browser come after the spread and so replace services of the same name.
  const store = startTrainerCore({
    ports: { ...trainerServices, store: desktopStorePort(desktop), testBrowser: withDevice(testBrowser) },
    context,
  });
  // The surroundings are spread last, so a test can replace any entry above, even the store. A key
  // given as undefined also replaces the real part. Spreading undefined itself adds nothing.
  await startShell(desktop, {
    store,
    actions: shellActions,
    testBrowser: sessions,
    mobile: createMobileTrainer(),
    localRuns,
    apiTestEditor: new ApiTestEditorWindows(),
    ...surroundings,
  });
  return { store, sessions };
}
