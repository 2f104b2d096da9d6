import { ENV } from '../config/constants.ts';
import { buildProcessArgs, platform } from '../config/platform.ts';
import { MenuManager } from '../menus/menu-manager.ts';
import { getMainWindowConfig } from '../settings/settings.ts';
import { setOpenNewWindowsInExternalBrowser } from '../windows/external-links.ts';
import { openWindow } from '../windows/open-window.ts';
import { WindowTracker } from '../windows/window-tracker.ts';
import { mainAuthenticator } from './authenticator.ts';
import { setVornAppViewSizeToWindow } from './layout.ts';
import { reinitializeNotificationBarIfNeeded } from './notification-bar.ts';
import { getMainWindow, getVornAppView, setMainWindow, setVornAppView, shell } from './state.ts';
import { autoUpdater } from './updater.ts';
import { createVornWebAppView } from './web-application-view.ts';

const DEFAULT_MAIN_WINDOW_WIDTH = 1280;
const DEFAULT_MAIN_WINDOW_HEIGHT = 840;

let menuManager: MenuManager | undefined;

function showMenus(): MenuManager {
  menuManager?.stopWindowListener();
  menuManager = new MenuManager(ENV, platform, autoUpdater, shell.windowTracker);
  menuManager.setAppMenus();
  return menuManager;
}

/** Opens the first window, which stays open as long as the application runs. Settles when it can be used. */
export async function createMainWindow(): Promise<void> {
  // The menu bar is there from the first moment, or the page below it would move when it comes.
  showMenus();
  const saved = getMainWindowConfig();
  const window = openWindow({
    width: saved?.width ?? DEFAULT_MAIN_WINDOW_WIDTH,
    height: saved?.height ?? DEFAULT_MAIN_WINDOW_HEIGHT,
    minWidth: 800,
    minHeight: 450,
    title: 'vorn',
    processArgs: buildProcessArgs(),
  });
  setMainWindow(window);
  if (!getMainWindow()) throw new Error('Error starting up, no primary window found');
  setOpenNewWindowsInExternalBrowser(window.page);
  window.on('closed', () => {
    setVornAppView(undefined);
    setMainWindow(undefined);
  });
  reinitializeNotificationBarIfNeeded().catch(error =>
    console.error(`Error reinitializing notification bar: ${error}`),
  );

  const view = getVornAppView();
  if (view) {
    window.addView(view);
    setVornAppViewSizeToWindow();
  } else {
    await createVornWebAppView();
  }
  await mainAuthenticator
    .startAuthChecker()
    .catch(error => console.error('Could not initialize auth checker', error));

  shell.windowTracker = new WindowTracker();
  const menus = showMenus();
  menus.startWindowListener();
  menus.updateMenus();
}
