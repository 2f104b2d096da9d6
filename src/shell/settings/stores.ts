import { join } from 'node:path';
import { CONF_FILE_PROJECT_NAME, CONF_FILE_VERSION } from '../config/constants.ts';
import type { CredentialStore } from './credential-store.ts';
import { EncryptedStore } from './encrypted-store.ts';
import { augmentStoreForSaferUpdates, FileStore, verifyConfigFileAccess } from './settings-store.ts';

export const configStore = augmentStoreForSaferUpdates(new FileStore());

/** For what must not lie on disk as plain text. */
export const encryptedConfigStore = augmentStoreForSaferUpdates(new EncryptedStore());

/** Both files lie in the user-data folder, so that emptying it forgets them. */
export async function openSettings(dataFolder: string, credentials?: CredentialStore): Promise<void> {
  const name = `${CONF_FILE_PROJECT_NAME}-${CONF_FILE_VERSION}`;
  configStore.open(join(dataFolder, `${name}.json`));
  await encryptedConfigStore.open(join(dataFolder, `${name}-encrypted.json`), credentials);
  for (const store of [configStore, encryptedConfigStore]) {
    verifyConfigFileAccess(store, store.path.slice(dataFolder.length + 1));
  }
}
