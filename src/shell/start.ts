import { messageOf } from '../model/page/index.ts';
import { type DesktopApp, type DesktopOptions, startDesktop } from '../platform/index.ts';
import { bridgeScripts } from './bridges/scripts.ts';
import { RAZAREVO_CHANGELOG } from './channels/release-notes.ts';
import { determinePathFromBuildDir } from './config/build-folder.ts';
import { BASE_WEB_APP_URL, IS_PACKAGED } from './config/constants.ts';
import { platform } from './config/platform.ts';
import { registerHandlers } from './handlers/register-handlers.ts';
import { setAccessTokenAccessor } from './http/access-token.ts';
import { checkAuthAndMaybeCacheUrlProtocolRequest } from './links/deep-links.ts';
import { getProtocolByEnv } from './links/url-scheme.ts';
import { getAccessToken } from './main/authenticator.ts';
import { dataFolder } from './main/data-folder.ts';
import { createMainWindow } from './main/main-window.ts';
import { getMainWindow, shell } from './main/state.ts';
import { followTrainingSessions } from './main/training-messages.ts';
import { prepareMainProcess, tellOfDamagedSettings } from './prepare.ts';
import type { CredentialStore } from './settings/credential-store.ts';
import { type Surroundings, setSurroundings } from './surroundings.ts';

/**
 * Starts the desktop and all that the main process stands on. Where the application runs already, that instance
 * gets the arguments and this process ends.
 */
export async function prepareShell(
  options: Partial<DesktopOptions> = {},
  credentials?: CredentialStore,
): Promise<DesktopApp> {
  const [version = '0.0.0'] = Object.keys(RAZAREVO_CHANGELOG);
  const desktop = await startDesktop({
    name: 'vorn',
    version,
    dataFolder: dataFolder(),
    localPages: determinePathFromBuildDir('ui'),
    webApplication: BASE_WEB_APP_URL,
    bridges: bridgeScripts(BASE_WEB_APP_URL),
    isPackaged: IS_PACKAGED,
    ...options,
  });
  if (!desktop.requestSingleInstance()) {
    console.log('vorn runs already: its window is in front now.');
    desktop.exit(0);
  }
  await prepareMainProcess(desktop, credentials);
  return desktop;
}

/** Whoever started the application reads in one sentence why there is none. */
export function failToStart(error: unknown): never {
  console.error(`vorn can't start: ${messageOf(error)}`);
  process.exit(1);
}

/** Opens the application. Settles when it can be used. */
export async function startShell(desktop: DesktopApp, surroundings: Surroundings): Promise<void> {
  setSurroundings(surroundings);
  setAccessTokenAccessor(getAccessToken);
  const { store, actions } = surroundings;
  store.dispatch(actions.setSystemOS(platform));
  registerHandlers();
  followTrainingSessions();
  await desktop.whenReady();
  desktop.onActivate(() => {
    if (!getMainWindow()) void createMainWindow();
  });
  const opened = createMainWindow();
  // A link that came meanwhile finds the main window there, and opens no second one.
  followLinks(desktop);
  await opened;
  shell.appIsReady = true;
  tellOfDamagedSettings();
}

function followLinks(desktop: DesktopApp): void {
  const scheme = getProtocolByEnv();
  desktop.registerUrlScheme(scheme);
  desktop.onOpenUrl(url => void checkAuthAndMaybeCacheUrlProtocolRequest(url));
  desktop.onSecondInstance(async argv => {
    const window = getMainWindow();
    // Closed while other windows stayed, it is back with the next start.
    if (window) window.focus();
    else await createMainWindow();
    const hasLink = argv.some(argument => argument.startsWith(`${scheme}:`));
    if (hasLink) void checkAuthAndMaybeCacheUrlProtocolRequest(argv);
  });
}
