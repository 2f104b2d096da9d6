import type { MenuEntry } from '../../platform/index.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import { type Menu, separator, standard } from './entries.ts';
import { preferencesEntry } from './preferences.ts';

export class MacAppMenu implements Menu {
  menuConstructorOptions: MenuEntry = this.generateMenu();

  generateMenu(): MenuEntry {
    return {
      label: desktop().name,
      submenu: [
        standard('about'),
        separator,
        preferencesEntry(SupportedPlatforms.macos),
        separator,
        standard('services'),
        separator,
        standard('hide'),
        standard('hideOthers'),
        standard('unhide'),
        separator,
        standard('quit'),
      ],
    };
  }
}
