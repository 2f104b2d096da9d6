import { readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { desktop } from '../../desktop.ts';
import { getMainWindow } from '../../main/state.ts';
import { TrackableEvent, trackEvent } from '../../reporting/analytics.ts';
import { translate } from '../../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../../windows/dialogs.ts';

const resetButton = 1;

/** Asks first, then forgets everything that the application keeps on this machine, and starts it anew. */
export async function resetAllAppData(): Promise<void> {
  const parent = getMainWindow();
  if (!parent) return;
  try {
    const button = await desktop().messageBox({
      parent,
      type: 'warning',
      title: translate('common:trouble.reset.title'),
      message: translate('common:trouble.reset.message'),
      detail: translate('common:trouble.reset.detail'),
      buttons: [translate('common:button.cancel'), translate('common:trouble.reset.confirm')],
      defaultId: 0,
      cancelId: 0,
    });
    if (button !== resetButton) return;
    emptyDataFolder();
  } catch (error) {
    console.error('The app data was not reset', error);
    showErrorMessageBoxToUser(translate('common:trouble.reset.failed'), reasonOf(error));
    return;
  }
  desktop().relaunch();
  desktop().exit(0);
}

function emptyDataFolder(): void {
  const { name } = desktop();
  const folder = join(desktop().getPath('appData'), name);
  if (!name.includes('vorn') || folder !== desktop().getPath('userData')) {
    throw new Error('Invalid app name found');
  }
  console.log(`Clearing all app data at path: ${folder}`);
  trackEvent(TrackableEvent.TroubleShootingMenu, { menuItem: 'Clear all app data' });
  for (const entry of readdirSync(folder)) rmSync(join(folder, entry), { recursive: true, force: true });
}
