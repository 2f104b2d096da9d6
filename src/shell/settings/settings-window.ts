import type { DesktopWindow } from '../../platform/index.ts';
import { makeMainPath, SETTINGS_PATH } from '../channels/routes.ts';

const size = { width: 900, height: 560 };

const description = {
  ...size,
  pageName: 'Preferences',
  title: 'Preferences',
  showFrame: true,
  alwaysOnTop: false,
  hideMenuBarOnWindows: true,
  path: makeMainPath(SETTINGS_PATH),
};

/** What the settings window needs of the main window and of the maker of windows. */
export interface SettingsWindowSurroundings {
  createNewAppWindow(options: typeof description & { xOffset?: number; yOffset?: number }): DesktopWindow;
  getMainWindow(): DesktopWindow | undefined;
  getWindowCoordinatesToCenterOverAppView(
    width: number,
    height: number,
  ): { x: number; y: number } | undefined;
}

let open: DesktopWindow | undefined;

/** There is one settings window; asked for again, it opens anew with the present settings. */
export function showSettingsWindow(surroundings: SettingsWindowSurroundings): void {
  const position = surroundings.getWindowCoordinatesToCenterOverAppView(size.width, size.height);
  if (open && !open.isDestroyed()) open.close();
  open = surroundings.createNewAppWindow({
    ...description,
    ...(position && { xOffset: position.x, yOffset: position.y }),
  });
  const mainWindow = surroundings.getMainWindow();
  if (mainWindow) open.setParent(mainWindow);
}
