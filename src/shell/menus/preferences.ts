import type { MenuEntry } from '../../platform/index.ts';
import type { SupportedPlatforms } from '../config/platform.ts';
import { getWindowCoordinatesToCenterOverAppView } from '../main/layout.ts';
import { getMainWindow } from '../main/state.ts';
import { showSettingsWindow } from '../settings/settings-window.ts';
import { createNewAppWindow } from '../windows/app-window.ts';
import { menuText, shortcut } from './entries.ts';

export const preferencesEntry = (platform: SupportedPlatforms): MenuEntry => ({
  id: 'Preferences',
  label: menuText('preferences'),
  accelerator: shortcut(platform, ','),
  click: () =>
    showSettingsWindow({ createNewAppWindow, getMainWindow, getWindowCoordinatesToCenterOverAppView }),
});
