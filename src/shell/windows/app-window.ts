import type { DesktopWindow } from '../../platform/index.ts';
import { buildProcessArgs } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { setOpenNewWindowsInExternalBrowser } from './external-links.ts';
import { openWindow } from './open-window.ts';

export interface AppWindowOptions {
  title?: string;
  width?: number;
  height?: number;
  minWidth?: number;
  minHeight?: number;
  /** Taken only when both are given and neither is 0. */
  xOffset?: number;
  yOffset?: number;
  showFrame?: boolean;
  preventResizing?: boolean;
  alwaysOnTop?: boolean;
  /** Until the user presses the menu key. */
  hideMenuBarOnWindows?: boolean;
  isVornTrainer?: boolean;
  isGuidedWalkthrough?: boolean;
  /** The route of the local application to show, and its query. */
  path?: string;
  pathSearch?: string;
  pageName?: string;
  disableControlBar?: boolean;
}

const usualSize = { width: 800, height: 600 };
const failed = new WeakSet<DesktopWindow>();

/** Opens a window on the local application; it is shown once its page has loaded. */
export function createNewAppWindow(options: AppWindowOptions): DesktopWindow {
  const { title = desktop().name, xOffset, yOffset, path = '', pathSearch = '' } = options;
  const window = openWindow({
    title,
    width: options.width ?? usualSize.width,
    height: options.height ?? usualSize.height,
    minWidth: options.minWidth ?? 0,
    minHeight: options.minHeight ?? 0,
    ...(xOffset && yOffset && { x: xOffset, y: yOffset }),
    show: false,
    frame: options.showFrame ?? true,
    resizable: !options.preventResizing,
    alwaysOnTop: options.alwaysOnTop ?? false,
    hideMenuBar: options.hideMenuBarOnWindows ?? false,
    background: '#ffffff',
    processArgs: buildProcessArgs(options.isVornTrainer, options.isGuidedWalkthrough),
  });
  setOpenNewWindowsInExternalBrowser(window.page);
  const query = {
    ...(options.pageName && { page: options.pageName }),
    ...(options.disableControlBar && { disableControlBar: 'true' }),
  };
  const search = pathSearch && `?${pathSearch.replace(/^\?/, '')}`;
  // With the slash in front it can only be a route, whatever the path holds.
  window.page.load(`/${path.replace(/^\/+/, '')}${search}`, query).then(
    () => window.show(),
    error => {
      if (window.isDestroyed()) return;
      failed.add(window);
      console.error(`Error loading [${title}] window`, error);
    },
  );
  return window;
}

/** Such a window was never shown, and never will be. */
export const hasFailedToLoad = (window: DesktopWindow): boolean => failed.has(window);
