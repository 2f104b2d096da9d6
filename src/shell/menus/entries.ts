import type { MenuEntry, MenuRole } from '../../platform/index.ts';
import { SupportedPlatforms } from '../config/platform.ts';
import { translate } from '../texts/translate.ts';

/** A menu of the menu bar, as it is described to the desktop. */
export interface Menu {
  menuConstructorOptions: MenuEntry;
  generateMenu(): MenuEntry;
}

export const separator: MenuEntry = { type: 'separator' };

export const menuText = (key: string): string => translate(`common:menu.${key}`);

/** One of the system's own commands, in the application's language. */
export const standard = (role: MenuRole, more: Partial<MenuEntry> = {}): MenuEntry => ({
  role,
  label: menuText(`role.${role}`),
  ...more,
});

/** `key` with the system's main modifier. */
export const shortcut = (platform: SupportedPlatforms, key: string): string =>
  `${platform === SupportedPlatforms.macos ? 'Cmd' : 'Ctrl'}+${key}`;
