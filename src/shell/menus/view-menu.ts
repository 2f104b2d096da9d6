import type { MenuEntry } from '../../platform/index.ts';
import type { SupportedPlatforms } from '../config/platform.ts';
import { surroundings } from '../surroundings.ts';
import { openOutputWindow } from '../windows/output-window.ts';
import { type Menu, menuText, separator, shortcut, standard } from './entries.ts';
import { reloadAllViews, reloadFocusedWindow } from './views.ts';

const lastSession = () => surroundings().store.getState().output?.currentTrainingSessionParentRunId;

function showSessionOutput(): void {
  const session = lastSession();
  if (session) openOutputWindow('training', session);
}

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
        ...(lastSession() ? [{ label: menuText('session.output'), click: showSessionOutput }] : []),
        // The key of this entry belongs to the one above.
        standard('reload', { visible: false, accelerator: '' }),
        standard('forceReload', { visible: false, click: reloadFocusedWindow }),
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
