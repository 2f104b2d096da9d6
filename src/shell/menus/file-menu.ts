import type { MenuEntry } from '../../platform/index.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { type Menu, menuText, standard } from './entries.ts';

export class FileMenu implements Menu {
  menuConstructorOptions: MenuEntry;

  constructor(private readonly platform: SupportedPlatforms) {
    this.menuConstructorOptions = this.generateMenu();
  }

  generateMenu(): MenuEntry {
    const isMac = this.platform === SupportedPlatforms.macos;
    return { label: menuText('file'), submenu: [standard(isMac ? 'close' : 'quit')] };
  }
}
