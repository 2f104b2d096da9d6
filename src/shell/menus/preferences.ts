import type { MenuEntry } from '../../platform/index.ts';
import type { SupportedPlatforms } from '../config/platform.ts';
import { showSettingsWindow } from '../settings/settings-window.ts';
import { menuText, shortcut } from './entries.ts';

export const preferencesEntry = (platform: SupportedPlatforms): MenuEntry => ({
  id: 'Preferences',
  label: menuText('preferences'),
  accelerator: shortcut(platform, ','),
  click: showSettingsWindow,
});
