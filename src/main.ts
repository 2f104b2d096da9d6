import { prepareShell, startShell } from './shell/start.ts';
import { trainerServices } from './shell/trainer-services.ts';
import { desktopStorePort } from './trainer/main/desktop-store-port.ts';
import { noTestBrowser } from './trainer/main/no-test-browser.ts';
import { shellActions } from './trainer/main/shell-actions.ts';
import { startTrainerCore } from './trainer/main/start.ts';

const desktop = await prepareShell();
const store = startTrainerCore({
  ports: { ...trainerServices, store: desktopStorePort(desktop), testBrowser: noTestBrowser },
});
await startShell(desktop, { store, actions: shellActions });
