import type { MenuEntry } from '../../platform/index.ts';
import type { SupportedPlatforms } from '../config/platform.ts';
import { surroundings } from '../surroundings.ts';
import { type Menu, menuText, separator, shortcut, standard } from './entries.ts';
import { reloadAllViews } from './views.ts';

export class ViewMenu implements Menu {
  menuConstructorOptions: MenuEntry;

  constructor(private readonly platform: SupportedPlatforms) {
    this.menuConstructorOptions = this.generateMenu();
  }

  generateMenu(): MenuEntry {
    return {
      label: menuText('view'),
      submenu: [
        {
          label: menuText('reload'),
          accelerator: shortcut(this.platform, 'r'),
          click: reloadAllViews,
          visible: !surroundings().store.getState().walkthrough.isInProgress,
        },
        // Its key belongs to the entry above.
        standard('reload', { visible: false, accelerator: '' }),
        standard('forceReload', { visible: false }),
        standard('toggleDevTools', { visible: false }),
        separator,
        standard('resetZoom'),
        standard('zoomIn'),
        standard('zoomOut'),
        separator,
        standard('toggleFullScreen'),
      ],
    };
  }
}
