import type { DesktopView, DesktopWindow } from '../../platform/index.ts';
import { WindowTracker } from '../windows/window-tracker.ts';

/** What the main process holds of its windows. State alone, so that every part of the shell may look here. */

let mainWindow: DesktopWindow | undefined;
let vornAppView: DesktopView | undefined;
let loadingWindow: DesktopWindow | undefined;

export const getMainWindow = (): DesktopWindow | undefined => mainWindow;
export function setMainWindow(window: DesktopWindow | undefined): void {
  mainWindow = window;
}

/** The view of the hosted web application in the main window. */
export const getVornAppView = (): DesktopView | undefined => vornAppView;
export function setVornAppView(view: DesktopView | undefined): void {
  vornAppView = view;
}

export const getMainLoadingAnimationWindow = (): DesktopWindow | undefined =>
  loadingWindow?.isDestroyed() ? undefined : loadingWindow;
export function setMainLoadingAnimationWindow(window: DesktopWindow | undefined): void {
  loadingWindow = window;
}

export const shell = {
  /** Whether the bar takes the top of the main window, above the web application. */
  notificationBarShown: false,
  notificationBarHeight: 0,
  /** The last access token, for requests in the user's name. */
  vornToken: undefined as string | undefined,
  windowTracker: new WindowTracker(),
  /** Start-up has finished. */
  appIsReady: false,
};
