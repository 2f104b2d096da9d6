import { ApiTestEditorWindows } from './api-tests/main/editor-windows.ts';
import { createTestBrowserSessions } from './browser/test-browser-sessions.ts';
import { withDevice } from './mobile/main/session/execution.ts';
import { createMobileTrainer } from './mobile/mobile-trainer.ts';
import { localRuns } from './runs/local-runs.ts';
import { failToStart, prepareShell, startShell } from './shell/start.ts';
import { trainerServices } from './shell/trainer-services.ts';
import { desktopStorePort } from './trainer/main/desktop-store-port.ts';
import { shellActions } from './trainer/main/shell-actions.ts';
import { startTrainerCore } from './trainer/main/start.ts';

const desktop = await prepareShell().catch(failToStart);
const { context, testBrowser, sessions } = createTestBrowserSessions();
const store = startTrainerCore({
  ports: { ...trainerServices, store: desktopStorePort(desktop), testBrowser: withDevice(testBrowser) },
  context,
});
await startShell(desktop, {
  store,
  actions: shellActions,
  testBrowser: sessions,
  mobile: createMobileTrainer(),
  localRuns,
  apiTestEditor: new ApiTestEditorWindows(),
});
