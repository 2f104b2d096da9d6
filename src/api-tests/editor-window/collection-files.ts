import { RazarevoFileActions } from '../../shell/channels/local-pages.ts';
import type { PostmanCollection } from '../document/types.ts';
import { exportedCollection } from '../files/export-collection.ts';
import { readCollection } from '../files/read-collection.ts';
import { saveAsFile } from './local-files.ts';

/** Lets the user choose a collection's file. Nothing when none is chosen. */
export async function selectCollection(): Promise<PostmanCollection | undefined> {
  const { desktopApi } = window;
  const file = await desktopApi.invoke(RazarevoFileActions.SELECT_FILE_FOR_UPLOAD, {
    properties: ['openFile'],
  });
  if (!file?.path) return undefined;
  return readCollection(await desktopApi.invoke(RazarevoFileActions.READ_FILE, file.path));
}

export function saveCollectionAsFile(...exported: Parameters<typeof exportedCollection>): void {
  const collection = exportedCollection(...exported);
  const content = new Blob([JSON.stringify(collection, null, 2)], { type: 'application/json' });
  saveAsFile(content, `${collection.info?.name || 'flow'}.postman_collection.json`);
}
