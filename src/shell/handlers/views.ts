import { TestTypeEnum } from '../../api/models/index.ts';
import {
  RazarevoOpenSecondaryWindowAction,
  RazarevoViewActions,
  RendererType,
  VornUIAppAction,
  WISH_SECONDARY_WINDOW_CLOSED,
} from '../channels/local-pages.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../channels/windows.ts';
import { hideNotificationBarInMainWindow } from '../main/notification-bar.ts';
import { autoUpdater } from '../main/updater.ts';
import { surroundings } from '../surroundings.ts';
import { translate } from '../texts/translate.ts';
import { createNewAppWindow } from '../windows/app-window.ts';
import { getCoordinatesToCenterWindowOnCurrentScreen } from '../windows/screens.ts';
import { wishSecondaryWindowClosed } from '../windows/secondary-window.ts';
import { openSecondaryWindowFor } from '../windows/secondary-windows.ts';
import { handleLocalPage, onLocalPage } from './local-page-channels.ts';

/** Windows that are opened for a path, by the kind of page that it leads to. */
const windowsForPaths: Record<RendererType, { title: string; width: number; height: number }> = {
  [RendererType.Default]: { title: 'common:window.output', width: 900, height: 640 },
  [RendererType.AccessibilityReport]: { title: 'common:window.accessibility', width: 1000, height: 760 },
};

function openPath({ path, rendererType }: { path: string; rendererType: RendererType }): void {
  const { title, width, height } = windowsForPaths[rendererType] ?? windowsForPaths[RendererType.Default];
  const { x, y } = getCoordinatesToCenterWindowOnCurrentScreen(width, height);
  createNewAppWindow({
    path,
    width,
    height,
    title: `${VORN_WINDOW_TITLE_PREFIX}${translate(title)}`,
    hideMenuBarOnWindows: true,
    xOffset: x,
    yOffset: y,
  });
}

async function focusTrainer(): Promise<void> {
  const { testBrowser } = surroundings();
  const trainer = testBrowser?.getTrainingWindow();
  if (!testBrowser || !trainer) return;
  trainer.focus();
  await testBrowser
    .bringFocusToBrowser()
    .catch(error => console.error(`Error bringing focus to browser: ${error}`));
}

function showMobileElements(isWanted: boolean): void {
  const { store, actions, mobile } = surroundings();
  try {
    if (isWanted) {
      const selection = { testType: TestTypeEnum.Mobile, type: 'assert' };
      store.dispatch(mobile?.activateSelectionOverlayUI(selection));
      return;
    }
    store.dispatch(mobile?.setMobileElementSelectionState(false, '', ''));
    store.dispatch(actions.cancelSelection());
  } catch (error) {
    console.error(
      `Error trying to toggle mobile page source highlighted elements through debug action: ${error}`,
    );
  }
}

export function answerViewRequests(): void {
  onLocalPage(RazarevoViewActions.FOCUS_VORN_TRAINER, focusTrainer);
  onLocalPage(RazarevoViewActions.HIDE_NOTIFICATION_BAR, hideNotificationBarInMainWindow);
  onLocalPage(RazarevoViewActions.OPEN_PATH_IN_NEW_WINDOW, openPath);
  onLocalPage(RazarevoOpenSecondaryWindowAction.OPEN_SECONDARY_WINDOW, ({ message, path }) =>
    openSecondaryWindowFor(message, path),
  );
  onLocalPage(WISH_SECONDARY_WINDOW_CLOSED, wishSecondaryWindowClosed);
  onLocalPage(VornUIAppAction.RESTART_AND_UPDATE_VORN_APP, () => autoUpdater.install());
  handleLocalPage(RazarevoViewActions.SHOW_MOBILE_PAGE_SOURCE_ELEMENTS, showMobileElements);
}
