import { ENV } from '../config/constants.ts';

/** Keeps secrets where the operating system keeps its own. Both calls fail where there is no such place. */
export interface CredentialStore {
  get(service: string, account: string): Promise<string | undefined>;
  set(service: string, account: string, secret: string): Promise<void>;
}

export const SETTINGS_KEY_ACCOUNT = `settings-key-${ENV}`;

export const systemCredentialStore: CredentialStore = {
  async get(service, account) {
    return (await (await entry(service, account)).getPassword()) ?? undefined;
  },
  async set(service, account, secret) {
    await (await entry(service, account)).setPassword(secret);
  },
};

async function entry(service: string, account: string) {
  const { AsyncEntry } = await import('@napi-rs/keyring');
  // The kernel's keyring would forget the key with the next start of the machine, and all that it encrypts.
  return new AsyncEntry(service, account, { linux: { store: 'secret-service' } });
}
