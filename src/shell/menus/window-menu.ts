import type { DesktopWindow, MenuEntry } from '../../platform/index.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../channels/windows.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { LOADING_WINDOW_TITLE } from '../main/loading-window.ts';
import type { WindowTracker } from '../windows/window-tracker.ts';
import { type Menu, menuText, separator, standard } from './entries.ts';

export class WindowMenu implements Menu {
  menuConstructorOptions: MenuEntry;

  constructor(
    private readonly platform: SupportedPlatforms,
    private readonly windowTracker: WindowTracker,
  ) {
    this.menuConstructorOptions = this.generateMenu();
  }

  generateMenu(): MenuEntry {
    const isMac = this.platform === SupportedPlatforms.macos;
    return {
      label: menuText('window'),
      submenu: [
        standard('minimize'),
        ...(isMac ? [separator, standard('front')] : []),
        separator,
        ...this.windowTracker.getAllWindows().flatMap(window => windowEntry(window) ?? []),
      ],
    };
  }
}

function windowEntry(window: DesktopWindow): MenuEntry | undefined {
  try {
    const { id, title } = window;
    if (!title || title === LOADING_WINDOW_TITLE || !window.isVisible()) return undefined;
    return {
      id: `window-${id}`,
      type: 'checkbox',
      label: title.replace(VORN_WINDOW_TITLE_PREFIX, ''),
      checked: window.isFocused(),
      click: () => window.focus(),
    };
  } catch (error) {
    console.error('A window could not be listed in the menu', error);
    return undefined;
  }
}
