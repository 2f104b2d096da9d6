import type { DesktopApp } from '../platform/index.ts';
import { registerErrorLogging } from './channels/error-reporting.ts';
import { desktop, setDesktop } from './desktop.ts';
import { reachLocalhostNames } from './http/localhost-names.ts';
import { startLogging } from './logging/logging.ts';
import { configureRollbarForRazarevo } from './reporting/error-reports.ts';
import type { CredentialStore } from './settings/credential-store.ts';
import { getLastPlace, isLostLogInTold, setLostLogInTold } from './settings/settings.ts';
import { registerSettingsChannel } from './settings/settings-channel.ts';
import { configStore, encryptedConfigStore, openSettings } from './settings/stores.ts';
import { startTexts } from './texts/texts.ts';
import { translate } from './texts/translate.ts';
import { showDialogOnAppViewToUser } from './windows/dialogs.ts';

/** What everything else in the main process stands on: done before the first window opens. */
export async function prepareMainProcess(app: DesktopApp, credentials?: CredentialStore): Promise<void> {
  setDesktop(app);
  reachLocalhostNames();
  startLogging();
  registerErrorLogging();
  configureRollbarForRazarevo();
  await openSettings(app.getPath('userData'), credentials);
  await startTexts();
  registerSettingsChannel();
}

/** Once there is a window to tell it in. */
export function tellOfDamagedSettings(): void {
  const path = configStore.damagedCopy ?? encryptedConfigStore.damagedCopy;
  if (!path) return;
  desktop().errorBox(
    translate('settings:file.damaged.title'),
    translate('settings:file.damaged.detail', { path }),
  );
}

/** Who has to log in at each start reads why, once. */
export function tellOfLostLogIn(): void {
  if (encryptedConfigStore.isLasting || !getLastPlace() || isLostLogInTold()) return;
  setLostLogInTold();
  showDialogOnAppViewToUser(translate('login:lost.title'), translate('login:lost.text'), 'info');
}
