import type { MenuEntry, WindowEvent } from '../../platform/index.ts';
import { I18nMessage } from '../channels/texts.ts';
import { isRunningInDevServer, SupportedPlatforms } from '../config/platform.ts';
import { desktop } from '../desktop.ts';
import type { AutoUpdater } from '../main/updater.ts';
import { getLanguage } from '../settings/settings.ts';
import { onWindowOpened } from '../windows/open-window.ts';
import type { WindowTracker } from '../windows/window-tracker.ts';
import { createWindowContextMenus } from './context-menus.ts';
import { EditMenu } from './edit-menu.ts';
import { FileMenu } from './file-menu.ts';
import { InternalMenu } from './internal-menu.ts';
import { MacAppMenu } from './mac-app-menu.ts';
import { TroubleshootingMenu } from './troubleshooting-menu.ts';
import { ViewMenu } from './view-menu.ts';
import { WindowMenu } from './window-menu.ts';

const watchedEvents: WindowEvent[] = ['closed', 'focus', 'blur', 'show', 'hide', 'title'];

/** Keeps the menu bar as it has to be: it lists the open windows and speaks the application's language. */
export class MenuManager {
  private shown = '';
  private isUpdateDue = false;
  private readonly stopListening: (() => void)[] = [];

  constructor(
    private readonly environment: string,
    private readonly platform: SupportedPlatforms,
    private readonly autoUpdater: AutoUpdater,
    private readonly windowTracker: WindowTracker,
  ) {}

  setAppMenus(): void {
    const menus = this.describe();
    this.shown = JSON.stringify(menus);
    desktop().setApplicationMenu(menus, getLanguage());
    createWindowContextMenus();
  }

  /** Does nothing while the menus stay the same: an open one would close. */
  updateMenus = (): void => {
    this.isUpdateDue = false;
    createWindowContextMenus();
    if (JSON.stringify(this.describe()) !== this.shown) this.setAppMenus();
  };

  startWindowListener(): void {
    const update = () => {
      if (!this.isUpdateDue) setImmediate(this.updateMenus);
      this.isUpdateDue = true;
    };
    const follow = (window: { on(event: WindowEvent, listener: () => void): () => void }) => {
      for (const event of watchedEvents) this.stopListening.push(window.on(event, update));
    };
    for (const window of desktop().allWindows()) follow(window);
    this.stopListening.push(
      onWindowOpened(window => {
        follow(window);
        update();
      }),
      desktop().channels.on(I18nMessage.LANGUAGE_CHANGED, [], update),
    );
  }

  stopWindowListener(): void {
    for (const stop of this.stopListening.splice(0)) stop();
  }

  private describe(): MenuEntry[] {
    const { platform } = this;
    const isInternal = this.environment === 'dev' || isRunningInDevServer();
    const menus = [
      ...(platform === SupportedPlatforms.macos ? [new MacAppMenu()] : []),
      new FileMenu(platform),
      new EditMenu(platform),
      new ViewMenu(platform),
      new WindowMenu(platform, this.windowTracker),
      new TroubleshootingMenu(this.updateMenus),
      ...(isInternal ? [new InternalMenu(this.autoUpdater)] : []),
    ];
    return menus.map(({ menuConstructorOptions }) => menuConstructorOptions);
  }
}
