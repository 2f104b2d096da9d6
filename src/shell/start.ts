import type { DesktopApp } from '../platform/index.ts';
import { platform } from './config/platform.ts';
import { registerHandlers } from './handlers/register-handlers.ts';
import { setAccessTokenAccessor } from './http/access-token.ts';
import {
  checkAuthAndMaybeCacheUrlProtocolRequest,
  maybeActOnCachedCreateEditSession,
} from './links/deep-links.ts';
import { getProtocolByEnv } from './links/url-scheme.ts';
import { getAccessToken, hasLoginBeenTold } from './main/authenticator.ts';
import { createMainWindow } from './main/main-window.ts';
import { getMainWindow, shell } from './main/state.ts';
import { followTrainingSessions } from './main/training-messages.ts';
import { finishUnsavedWork } from './main/unsaved-work.ts';
import { tellOfDamagedSettings, tellOfLostLogIn } from './prepare.ts';
import { type Surroundings, setSurroundings } from './surroundings.ts';

/** Opens the application. Settles when it can be used. */
export async function startShell(desktop: DesktopApp, surroundings: Surroundings): Promise<void> {
  setSurroundings(surroundings);
  setAccessTokenAccessor(getAccessToken);
  const { store, actions } = surroundings;
  store.dispatch(actions.setSystemOS(platform));
  registerHandlers();
  followTrainingSessions();
  desktop.beforeEnd(finishUnsavedWork);
  await desktop.whenReady();
  desktop.onActivate(() => {
    if (!getMainWindow()) void createMainWindow();
  });
  const opened = createMainWindow();
  // A link that came meanwhile finds the main window there, and opens no second one.
  followLinks(desktop);
  await opened;
  shell.appIsReady = true;
  // A link that came after the log-in has nothing more to wait for.
  if (hasLoginBeenTold()) void maybeActOnCachedCreateEditSession();
  tellOfDamagedSettings();
  tellOfLostLogIn();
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
