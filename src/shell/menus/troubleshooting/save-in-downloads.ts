import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { desktop } from '../../desktop.ts';
import { showSavedFile } from '../../windows/dialogs.ts';

/** `write` gets the path of the file, to which the person is led afterwards. */
export async function saveInDownloads(name: string, write: (path: string) => Promise<void>): Promise<void> {
  const folder = desktop().getPath('downloads');
  await mkdir(folder, { recursive: true });
  const path = join(folder, name);
  await write(path);
  await showSavedFile(path);
}
