import { existsSync } from 'node:fs';
import { extname, join } from 'node:path';
import { safeName } from '../../model/page/index.ts';
import type { DesktopSession, Download } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';
import { translate } from '../texts/translate.ts';
import { showErrorMessageBoxToUser, showSavedFile } from '../windows/dialogs.ts';

const followed = new WeakSet<DesktopSession>();
/** Files that are on their way; two of one name at a time must not meet. */
const promised = new Set<string>();

/** Files that a page of the session gives go to the person's downloads. */
export function saveDownloadsOf(session: DesktopSession): void {
  if (followed.has(session)) return;
  followed.add(session);
  session.onDownload(download => void save(download));
}

async function save(download: Download): Promise<void> {
  const folder = desktop().getPath('downloads');
  const path = freePath(folder, safeName(download.proposedName));
  promised.add(path);
  download.saveAs(path);
  const state = await download.done;
  promised.delete(path);
  if (state === 'completed') {
    console.log(`Download successfully completed: ${path}`);
    await showSavedFile(path).catch(error => console.error('Could not show the downloads', error));
    return;
  }
  console.error(`Download failed: ${state}`);
  showErrorMessageBoxToUser(translate('error:download.title'), translate('error:download.detail', { path }));
}

function freePath(folder: string, name: string): string {
  const extension = extname(name);
  const stem = name.slice(0, name.length - extension.length);
  const candidate = (count: number) => join(folder, count ? `${stem} (${count})${extension}` : name);
  let count = 0;
  while (existsSync(candidate(count)) || promised.has(candidate(count))) count++;
  return candidate(count);
}
