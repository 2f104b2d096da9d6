import type { DesktopWindow } from '../../platform/index.ts';
import { makeMainPath, SETTINGS_PATH } from '../channels/routes.ts';
import { getWindowCoordinatesToCenterOverAppView } from '../main/layout.ts';
import { getMainWindow } from '../main/state.ts';
import { translate } from '../texts/translate.ts';
import { createNewAppWindow } from '../windows/app-window.ts';

const size = { width: 900, height: 560 };

let open: DesktopWindow | undefined;

/** There is one settings window; asked for again, it opens anew with the present settings. */
export function showSettingsWindow(): void {
  const position = getWindowCoordinatesToCenterOverAppView(size.width, size.height);
  if (open && !open.isDestroyed()) open.close();
  open = createNewAppWindow({
    ...size,
    pageName: 'Preferences',
    title: translate('common:menu.preferences'),
    showFrame: true,
    alwaysOnTop: false,
    hideMenuBarOnWindows: true,
    path: makeMainPath(SETTINGS_PATH),
    ...(position && { xOffset: position.x, yOffset: position.y }),
  });
  const mainWindow = getMainWindow();
  if (mainWindow) open.setParent(mainWindow);
}
