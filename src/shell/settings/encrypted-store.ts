import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { CONF_FILE_PROJECT_NAME } from '../config/constants.ts';
import { retry, within } from '../config/retries.ts';
import { type CredentialStore, SETTINGS_KEY_ACCOUNT, systemCredentialStore } from './credential-store.ts';
import { FileStore, type SettingsStore } from './settings-store.ts';

const algorithm = 'aes-256-gcm';
const keyBytes = 32;
const nonceBytes = 12;
const tagBytes = 16;

const longestUnlockMs = 5000;

/**
 * Settings that lie on disk only as ciphertext. While the credential store does not give the key they live in
 * memory, as long as the process does.
 */
export class EncryptedStore implements SettingsStore {
  private readonly file = new FileStore();
  private readonly memory = new Map<string, unknown>();
  private credentials: CredentialStore = systemCredentialStore;
  private key: Buffer | undefined;
  private unlocking: Promise<void> | undefined;
  private retriesLeft = 0;

  get path(): string {
    return this.file.path;
  }

  get damagedCopy(): string | undefined {
    return this.file.damagedCopy;
  }

  /** False: what is set now is forgotten when the process ends. */
  get isLasting(): boolean {
    return this.key !== undefined;
  }

  /** For files of their own that must not be readable either; none while the system does not give it. */
  get systemKey(): Buffer | undefined {
    return this.key;
  }

  async open(path: string, credentials: CredentialStore = systemCredentialStore): Promise<void> {
    this.file.open(path);
    this.credentials = credentials;
    this.key = undefined;
    this.memory.clear();
    this.retriesLeft = 4;
    await within(longestUnlockMs, this.unlock(), 'it did not answer').catch(error => {
      console.warn(
        `The system's credential store is not available: the log-in and the proxy settings last as long as this run. Reason: ${error.message}`,
      );
    });
  }

  /** A credential store may open only a little after the user has logged in to the system; one wait is enough. */
  async unlockWithRetries(): Promise<void> {
    if (this.key || !existsSync(this.path)) return;
    const tries = retry(() => this.unlock(), { retries: this.retriesLeft, pauseMs: count => 250 * count });
    this.retriesLeft = 0;
    await within(longestUnlockMs, tries, 'it did not answer').catch(() => {});
  }

  get(key: string): unknown {
    if (this.memory.has(key)) return this.memory.get(key);
    const stored = this.key && this.file.get(key);
    if (!this.key || typeof stored !== 'string') return undefined;
    try {
      return JSON.parse(decrypted(stored, key, this.key));
    } catch {
      console.warn(`The stored setting [${key}] belongs to another key and is not used.`);
      return undefined;
    }
  }

  set(key: string, value: unknown): void {
    if (this.key && value !== undefined) {
      this.file.set(key, encrypted(JSON.stringify(value), key, this.key));
      return;
    }
    if (!this.key) this.memory.set(key, value);
    // Without the key, too: an old value may not come back with the next start.
    this.file.set(key, undefined);
  }

  private unlock(): Promise<void> {
    this.unlocking ??= this.readKey().finally(() => {
      this.unlocking = undefined;
    });
    return this.unlocking;
  }

  private async readKey(): Promise<void> {
    if (this.key) return;
    const stored = await this.credentials.get(CONF_FILE_PROJECT_NAME, SETTINGS_KEY_ACCOUNT);
    let key = Buffer.from(stored ?? '', 'base64');
    if (key.length !== keyBytes) {
      key = randomBytes(keyBytes);
      await this.credentials.set(CONF_FILE_PROJECT_NAME, SETTINGS_KEY_ACCOUNT, key.toString('base64'));
    }
    this.key = key;
    for (const [name, value] of this.memory) this.set(name, value);
    this.memory.clear();
  }
}

/** The name is authenticated, too, so that no value can take another's place. */
export function encrypted(text: string, name: string, key: Buffer): string {
  const nonce = randomBytes(nonceBytes);
  const cipher = createCipheriv(algorithm, key, nonce).setAAD(Buffer.from(name));
  const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([nonce, cipher.getAuthTag(), content]).toString('base64');
}

export function decrypted(stored: string, name: string, key: Buffer): string {
  const bytes = Buffer.from(stored, 'base64');
  const tagEnd = nonceBytes + tagBytes;
  const decipher = createDecipheriv(algorithm, key, bytes.subarray(0, nonceBytes))
    .setAAD(Buffer.from(name))
    .setAuthTag(bytes.subarray(nonceBytes, tagEnd));
  return Buffer.concat([decipher.update(bytes.subarray(tagEnd)), decipher.final()]).toString('utf8');
}
