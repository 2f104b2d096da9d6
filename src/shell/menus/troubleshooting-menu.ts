import type { MenuEntry } from '../../platform/index.ts';
import { LoggingType } from '../channels/settings.ts';
import { getLoggingSettings } from '../settings/settings.ts';
import { surroundings } from '../surroundings.ts';
import { type Menu, menuText, separator } from './entries.ts';
import { clearCacheAndStorage } from './troubleshooting/clear-storage.ts';
import { saveMobileScreenAndSource } from './troubleshooting/mobile-bundle.ts';
import { applyNetworkLogging } from './troubleshooting/network-logging.ts';
import { resetAllAppData } from './troubleshooting/reset-data.ts';
import { refreshTrainer, savePageSnapshot } from './troubleshooting/test-browser-page.ts';

/** What the people of the support ask a user to do. */
export class TroubleshootingMenu implements Menu {
  menuConstructorOptions: MenuEntry;

  /** `changed` is told when the menu's marks are no longer right. */
  constructor(private readonly changed: () => void) {
    this.menuConstructorOptions = this.generateMenu();
  }

  private ofDevices(entry: (key: string, click: () => void) => MenuEntry): MenuEntry[] {
    const { mobile } = surroundings();
    if (!mobile) return [];
    return [
      entry('mobile', saveMobileScreenAndSource),
      entry('emulators', () => void mobile.checkForEmulatorReadiness()),
      ...(process.platform === 'darwin'
        ? [entry('simulators', () => void mobile.checkForSimulatorReadiness())]
        : []),
    ];
  }

  generateMenu(): MenuEntry {
    const entry = (key: string, click: () => void): MenuEntry => ({
      label: menuText(`trouble.${key}`),
      click,
    });
    const { networkRequests = LoggingType.off } = getLoggingSettings();
    const chooseLevel = (level: LoggingType) => {
      applyNetworkLogging(level);
      this.changed();
    };
    const levels = Object.values(LoggingType).map(
      (level): MenuEntry => ({
        ...entry(`logging.${level}`, () => chooseLevel(level)),
        type: 'radio',
        checked: level === networkRequests,
      }),
    );
    return {
      label: menuText('trouble'),
      submenu: [
        { label: menuText('trouble.logging'), submenu: levels },
        separator,
        entry('snapshot', savePageSnapshot),
        entry('refresh', refreshTrainer),
        ...this.ofDevices(entry),
        separator,
        entry('clear', clearCacheAndStorage),
        entry('reset', resetAllAppData),
      ],
    };
  }
}
