import { dirname } from 'node:path';
import { statusOf } from '../../api/client/failure-status.ts';
import { messageOf, ToldError } from '../../model/page/index.ts';
import type { DesktopWindow, MessageBoxOptions, OpenDialogOptions } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';
import { withoutSecrets } from '../logging/secrets.ts';
import { getMainWindow } from '../main/state.ts';
import { translate } from '../texts/translate.ts';

/** As the system says that a file can't be written. */
const unwritten: Readonly<Record<string, string>> = {
  ENOSPC: 'room',
  EDQUOT: 'room',
  EACCES: 'forbidden',
  EPERM: 'forbidden',
  EROFS: 'forbidden',
};

/** Why something failed, as it may be shown. */
export function reasonOf(error: unknown): string {
  if (error instanceof ToldError) return withoutSecrets(translate(error.textKey, error.values));
  const message = withoutSecrets(messageOf(error));
  const status = statusOf(error);
  const trouble = unwritten[String(Object(error).code)];
  if (trouble) return translate(`error:reason.${trouble}`, { message });
  if (status === 401) return translate('error:reason.login');
  if (status === 404) return translate('error:reason.gone', { message });
  if (status === 0) return translate('error:reason.unanswered', { message });
  return status && status >= 500 ? translate('error:reason.trouble', { message }) : message;
}

export function showErrorMessageBoxToUser(title: string, detail: string): void {
  desktop().errorBox(title, detail);
}

/** Over the web application, for what the user has to know but not to decide. */
export function showDialogOnAppViewToUser(
  title: string,
  text: string,
  level: 'info' | 'warning' | 'error' = 'warning',
): void {
  const parent = getMainWindow();
  desktop()
    .messageBox({
      ...(parent && { parent }),
      type: level,
      title,
      message: text,
      buttons: [translate('common:button.ok')],
    })
    .catch(error => console.error(`Could not show the dialog [${title}]`, error));
}

/** Leads the person to a file that was saved for them, by its path where nothing shows folders. */
export async function showSavedFile(path: string): Promise<void> {
  if (!(await desktop().openFolder(dirname(path))))
    showDialogOnAppViewToUser(translate('common:saved.title'), path, 'info');
}

/** What the dialog for folders says of its own. */
const folderTexts: Readonly<Record<string, string>> = {
  'Choose a folder': 'title',
  Choose: 'choose',
  'New folder': 'new',
  Cancel: 'cancel',
  'You may not open this folder.': 'forbidden',
  'There is a file of this name.': 'taken',
  'There is no such folder.': 'missing',
  'This is a file.': 'file',
};

/** Gives the paths that the user has chosen. */
export function showOpenDialog(options: OpenDialogOptions): Promise<string[] | undefined> {
  const texts = Object.entries(folderTexts);
  const translations = Object.fromEntries(
    texts.map(([english, key]) => [english, translate(`common:folder.${key}`)]),
  );
  return desktop().openDialog({ translations, ...options });
}

/** Gives the index of the button that the user has chosen. */
export function showQuestion(
  parent: DesktopWindow | undefined,
  question: Omit<MessageBoxOptions, 'parent' | 'type'>,
): Promise<number> {
  return desktop().messageBox({ ...(parent && { parent }), ...question, type: 'question' });
}

export function showChromeNeededWarning(): void {
  showDialogOnAppViewToUser(translate('error:chrome.needed.title'), translate('error:chrome.needed.text'));
}
