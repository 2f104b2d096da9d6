import { makeMainPath, NOTIFICATION_BAR_PATH } from '../channels/routes.ts';
import { surroundings } from '../surroundings.ts';
import { setVornAppViewSizeToWindow } from './layout.ts';
import { getMainWindow, shell } from './state.ts';

const barHeight = 44;

/** The bar above the web application tells of an update; the main window's own page draws it. */
export async function reinitializeNotificationBarIfNeeded(): Promise<void> {
  const window = getMainWindow();
  const isNeeded = surroundings().store.getState().main.appUpdateAvailable;
  if (!window || !isNeeded) return;
  await window.page.load(makeMainPath(NOTIFICATION_BAR_PATH));
  shell.notificationBarHeight = barHeight;
  shell.notificationBarShown = true;
  setVornAppViewSizeToWindow();
}

/** The user has seen it; the next update brings it back. */
export function hideNotificationBarInMainWindow(): void {
  const { store, actions } = surroundings();
  store.dispatch(actions.resetUpdateAvailableAction());
  shell.notificationBarShown = false;
  setVornAppViewSizeToWindow();
}
