import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import { RollbarUtil } from '../../model/page/reporting.ts';

export interface SettingsStore {
  readonly path: string;
  get(key: string): unknown;
  /** `undefined` removes the setting. */
  set(key: string, value: unknown): void;
}

type Values = Record<string, unknown>;

/** Settings in one JSON file, read anew each time. Until `open` names the file they live in memory. */
export class FileStore implements SettingsStore {
  path = '';
  /** Where the content of a file went that could not be understood. */
  damagedCopy: string | undefined;
  private memory: Values = {};

  open(path: string): void {
    this.path = path;
  }

  get(key: string): unknown {
    try {
      return this.read()[key];
    } catch (error) {
      console.error(`Could not read the settings file [${basename(this.path)}]`, error);
      return undefined;
    }
  }

  set(key: string, value: unknown): void {
    const values = this.read();
    if (JSON.stringify(values[key]) === JSON.stringify(value)) return;
    this.write({ ...values, [key]: value });
  }

  private read(): Values {
    if (!this.path) return this.memory;
    try {
      return parsed(readFileSync(this.path, 'utf8')) ?? this.startAnew();
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return {};
      throw error;
    }
  }

  /** A reader never meets a half-written file: the new one takes the old one's place in one step. */
  private write(values: Values): void {
    if (!this.path) {
      this.memory = values;
      return;
    }
    const partial = `${this.path}.${process.pid}.part`;
    mkdirSync(dirname(this.path), { recursive: true });
    try {
      writeFileSync(partial, JSON.stringify(values, null, 2), { mode: 0o600 });
      renameSync(partial, this.path);
    } catch (error) {
      rmSync(partial, { force: true });
      throw error;
    }
  }

  private startAnew(): Values {
    this.damagedCopy = `${this.path}.damaged`;
    renameSync(this.path, this.damagedCopy);
    console.error(`The settings file [${this.path}] was damaged; it is kept as [${this.damagedCopy}]`);
    return {};
  }
}

function parsed(text: string): Values | undefined {
  try {
    const values = JSON.parse(text);
    return typeof values === 'object' && values !== null && !Array.isArray(values) ? values : undefined;
  } catch {
    return undefined;
  }
}

let lastFailure: unknown;
/** What puts back the settings that have been written, while they count only together. */
let written: (() => void)[] | undefined;

/** Why the settings that this changes were not written; then those that were are as before. */
export function failureOf(change: () => void): unknown {
  const putBack: (() => void)[] = [];
  lastFailure = undefined;
  written = putBack;
  try {
    change();
  } finally {
    written = undefined;
  }
  const failure = lastFailure;
  if (failure !== undefined) for (const undo of putBack.reverse()) undo();
  return failure;
}

/** From now on a write that fails is reported and logged, and the setting keeps its earlier value. */
export function augmentStoreForSaferUpdates<S extends SettingsStore>(store: S): S {
  const originalSet = store.set.bind(store);
  store.set = (key, value) => {
    const before = written && store.get(key);
    try {
      originalSet(key, value);
      written?.push(() => store.set(key, before));
    } catch (error) {
      const message = `Failed to update config file [${basename(store.path)}] for key: [${key}]. Value is undefined: ${value === undefined}`;
      RollbarUtil.error(message, error);
      console.warn(message, error);
      lastFailure = error;
    }
  };
  return store;
}

/** Whether the store's file can be written and read back. */
export function verifyConfigFileAccess(store: SettingsStore, fileName: string): boolean {
  const subject = `[CONFIG CHECK] Config file [${fileName}]`;
  try {
    const written = Date.now();
    store.set('verifiedConfigFileAccess', written);
    const read = store.get('verifiedConfigFileAccess');
    if (read === written) {
      console.log(`${subject} access has been verified`);
      return true;
    }
    const message = `${subject} access has been REJECTED - ${written} !== ${read}`;
    console.warn(message);
    RollbarUtil.error(message);
  } catch (error) {
    const message = `${subject} check failed to complete`;
    RollbarUtil.error(message, error);
    console.error(message, error);
  }
  return false;
}
