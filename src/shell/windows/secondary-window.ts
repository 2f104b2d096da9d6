/*
 * Opens windows that are looked up by page name, so that a second request focuses the first window
 * instead of adding one. A new window is registered with the tracker, may ask its page before
 * closing, and listens for its close message. However it closes, the windows still open are told
 * its page name.
 */
import { type CloseSecondaryWindowMessageEnum, SECONDARY_WINDOW_CLOSED } from '../channels/local-pages.ts';
import { isRunningInDevServer } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { shell } from '../main/state.ts';
import { getTrainerSettings } from '../settings/settings.ts';
import { surroundings } from '../surroundings.ts';
import { type AppWindowOptions, createNewAppWindow, hasFailedToLoad } from './app-window.ts';
import { letPageDecide } from './page-decides.ts';
import { getCoordinatesToCenterWindowOnCurrentScreen } from './screens.ts';

interface SecondaryWindowOptions
  extends Pick<
    AppWindowOptions,
    | 'alwaysOnTop'
    | 'disableControlBar'
    | 'hideMenuBarOnWindows'
    | 'path'
    | 'pathSearch'
    | 'showFrame'
    | 'title'
  > {
  pageName: string;
  width: number;
  height: number;
  /** Any page closes the window with it. */
  closeMessage: CloseSecondaryWindowMessageEnum;
}

/** There is one window for each page name; asked for again, it gets the focus. */
export function createSecondaryWindow({ closeMessage, ...options }: SecondaryWindowOptions): void {
  const { pageName, width, height } = options;
  const { windowTracker } = shell;
  const open = windowTracker.getAlreadyOpenWindowByName(pageName);
  if (open && !hasFailedToLoad(open)) {
    open.focus();
    return;
  }
  // What is still open here failed to load and was never shown; focusing it would show the user
  // nothing, so it makes way for a new one.
  open?.destroy();

  const { x, y } = getCoordinatesToCenterWindowOnCurrentScreen(width, height);
  // The trainer may stay on top, and would cover what it asks.
  const isTraining = surroundings().testBrowser?.isTrainingWindowActive() ?? false;
  const alwaysOnTop = isTraining && getTrainerSettings().alwaysOnTop;
  const window = createNewAppWindow({ alwaysOnTop, ...options, xOffset: x, yOffset: y });
  console.debug(`Creating window [${pageName}]`);
  // Callers such as openSecondaryWindowFor look the window up by name straight after this function
  // returns, so it has to be registered by then.
  windowTracker.registerWindow({ windowId: window.id, pageName, secondaryWindow: true });
  if (isRunningInDevServer()) {
    console.debug(`Loading devtools for [${pageName}]`);
    window.on('show', () => window.page.openDevTools());
  }
  letPageDecide(window);
  // Destroying skips the question that letPageDecide would put to the page, so this message closes
  // even a window with unsaved work.
  const stopListening = desktop().channels.on(closeMessage, 'local', () => {
    console.debug(`Closing window [${pageName}]`);
    window.destroy();
  });
  // The channel outlives the window, so the listener has to be removed, or each reopening would
  // leave another one behind.
  window.on('closed', () => {
    stopListening();
    tellClosed(pageName);
  });
}

function tellClosed(pageName: string): void {
  for (const window of shell.windowTracker.getAllWindows()) {
    window.page.send(SECONDARY_WINDOW_CLOSED, pageName);
  }
}

/** As the button in the window's frame does. */
export function wishSecondaryWindowClosed(pageName: string): void {
  // A normal close, which the page may still hold up. With no such window the closing is announced
  // anyway, so whoever waits for it gets an answer.
  const open = shell.windowTracker.getAlreadyOpenWindowByName(pageName);
  if (open) open.close();
  else tellClosed(pageName);
}
