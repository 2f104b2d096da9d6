import { readdirSync, rmSync } from 'node:fs';
import { join, sep } from 'node:path';
import { desktop } from '../../desktop.ts';
import { testsFolder } from '../../main/data-folder.ts';
import { getMainWindow } from '../../main/state.ts';
import { finishUnsavedWork, unsavedWorkFolder } from '../../main/unsaved-work.ts';
import { TrackableEvent, trackEvent } from '../../reporting/analytics.ts';
import { translate } from '../../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../../windows/dialogs.ts';

const resetButton = 1;

/** Asks first, then forgets everything but people's work that the application keeps on this machine, and starts it anew. */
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
    await finishUnsavedWork();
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
  for (const entry of readdirSync(folder)) {
    const path = join(folder, entry);
    if (!holdsWork(path)) rmSync(path, { recursive: true, force: true });
  }
}

/** What was not saved is offered at the next log-in. On some systems the local service keeps its tests here, too. */
function holdsWork(path: string): boolean {
  const tests = process.env.VORN_SERVICE_DATA || testsFolder();
  // Beside them lie what a move has left, and who serves them now.
  return path === unsavedWorkFolder() || path.startsWith(tests) || tests.startsWith(path + sep);
}
