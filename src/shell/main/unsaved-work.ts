import { randomBytes } from 'node:crypto';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { mkdir, open, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause, setImmediate } from 'node:timers/promises';
import { desktop } from '../desktop.ts';
import { decrypted, encrypted } from '../settings/encrypted-store.ts';
import { encryptedConfigStore } from '../settings/stores.ts';
import { translate } from '../texts/translate.ts';
import { reasonOf } from '../windows/dialogs.ts';
import { getMainLoadingAnimationWindow } from './state.ts';

/** Work that is not saved yet, as it outlives the process. */
export interface UnsavedWork {
  kind: 'training' | 'api-test' | 'save';
  /** Nobody else is offered it. */
  person: string;
  /** Of the test; a new one may have none. */
  name: string;
  /** What it is taken up again with. */
  content: unknown;
}

type Describe = () => UnsavedWork;

/** Changes that follow soon are gathered. Describing a long test takes no more than a twentieth of the time. */
const gatherMs = 30;
const shareOfTime = 20;
/** Somebody may make room on a full disk. */
const retryMs = 5_000;
const suffix = '.work';
const keyBytes = 32;

/** What is still to be done for the files, by their ids. Without a description the file goes. */
const due = new Map<string, Describe | undefined>();
const writing = new Map<string, Promise<void>>();
const turns = new Map<string, Promise<unknown>>();
const ended = new Set<string>();
const hurry = new AbortController();
/** The person has been told that their work is not kept. Takes the message back. */
let trouble: AbortController | undefined;

export const unsavedWorkFolder = (): string => join(desktop().getPath('userData'), 'unsaved');
const pathOf = (id: string) => join(unsavedWorkFolder(), id + suffix);

/** In the place of what the id had before. The description is asked for a moment later; without one all is saved. */
export function keepUnsavedWork(id: string, describe?: Describe): void {
  if (ended.has(id)) return;
  due.set(id, describe);
  if (!describe) removeAtOnce(id);
  if (writing.has(id)) return;
  const writer = write(id)
    .catch(error => console.error('Unsaved work could not be kept', error))
    .finally(() => writing.delete(id));
  writing.set(id, writer);
}

/** The application may end with this. The writer removes what it is writing now, and tells of a failure. */
function removeAtOnce(id: string): void {
  try {
    rmSync(pathOf(id), { force: true });
  } catch {}
}

/** Somebody has saved the work, or does not want it: nothing that is still on its way brings it back. */
export function forgetUnsavedWork(id: string): void {
  keepUnsavedWork(id);
  ended.add(id);
}

/** For what must not begin before it is certain what would be taken up after a crash. */
export async function unsavedWorkIsKept(id = ''): Promise<void> {
  await writeDue(id).catch(error => console.error('Unsaved work could not be kept', error));
}

/** The last changes, when the application is ended. */
export async function finishUnsavedWork(): Promise<void> {
  hurry.abort();
  await Promise.all(writing.values());
}

/** The latest first: all of the person's, or those whose ids begin so. */
export async function readUnsavedWork(
  person: string,
  prefix = '',
): Promise<(UnsavedWork & { id: string })[]> {
  const names = await readdir(unsavedWorkFolder()).catch(() => []);
  const found = await Promise.all(
    names
      .filter(name => name.startsWith(prefix) && name.endsWith(suffix))
      .map(name => readWork(name.slice(0, -suffix.length))),
  );
  return found
    .flatMap(work => (work?.person === person ? work : []))
    .toSorted((one, other) => other.time - one.time);
}

async function readWork(id: string): Promise<(UnsavedWork & { id: string; time: number }) | undefined> {
  try {
    const text = await readFile(pathOf(id), 'utf8');
    const { mtimeMs: time } = await stat(pathOf(id));
    for (const key of keys()) {
      try {
        return { ...JSON.parse(decrypted(text, id, key)), id, time };
      } catch {
        // Written with the other key.
      }
    }
    throw new Error('no key fits');
  } catch (error) {
    // The others are offered all the same.
    console.error(`The unsaved work [${id}] can't be read`, error);
    return undefined;
  }
}

async function write(id: string): Promise<void> {
  // Whatever has made the change goes on first.
  await setImmediate();
  while (due.has(id)) {
    const pauseMs = await writeDue(id).then(
      tookMs => Math.max(gatherMs, shareOfTime * tookMs),
      error => {
        if (hurry.signal.aborted) throw error;
        return retryMs;
      },
    );
    await pause(pauseMs, undefined, { signal: hurry.signal }).catch(() => {});
  }
}

/** One write after the other, or an older state would take the place of a newer one. Gives how long the description took. */
function writeDue(id: string): Promise<number> {
  const turn = (turns.get(id) ?? Promise.resolve()).then(async () => {
    if (!due.has(id)) return 0;
    const describe = due.get(id);
    due.delete(id);
    try {
      const tookMs = await replaceWork(id, describe);
      if (describe) tellOfTrouble();
      return tookMs;
    } catch (error) {
      if (!due.has(id)) due.set(id, describe);
      if (describe) tellOfTrouble(error);
      throw error;
    }
  });
  const settled = turn.catch(() => {});
  turns.set(id, settled);
  void settled.then(() => turns.get(id) === settled && turns.delete(id));
  return turn;
}

async function replaceWork(id: string, describe: Describe | undefined): Promise<number> {
  if (!describe) {
    await rm(pathOf(id), { force: true });
    return 0;
  }
  await mkdir(unsavedWorkFolder(), { recursive: true, mode: 0o700 });
  const begin = performance.now();
  const text = encrypted(JSON.stringify(describe()), id, keys()[0]!);
  const tookMs = performance.now() - begin;
  await replaceFile(pathOf(id), text);
  return tookMs;
}

/** Once when work can't be kept any more, and once when it is kept again. */
function tellOfTrouble(error?: unknown): void {
  if (Boolean(trouble) === Boolean(error)) return;
  // Over the window that says what is being opened, the message would go with it; the next attempt tells it.
  if (error && getMainLoadingAnimationWindow()) return;
  trouble?.abort();
  trouble = error ? new AbortController() : undefined;
  if (error) console.error('Unsaved work could not be kept', error);
  const said = error ? 'lost' : 'kept';
  desktop()
    .messageBox({
      type: error ? 'warning' : 'info',
      message: translate(`common:unsaved.${said}.title`),
      detail: translate(`common:unsaved.${said}.text`, { reason: error ? reasonOf(error) : '' }),
      buttons: [translate('common:button.ok')],
      ...(trouble && { signal: trouble.signal }),
    })
    .catch(failure => console.error('Nobody could be told about unsaved work', failure));
}

async function replaceFile(path: string, text: string): Promise<void> {
  const partial = `${path}.part`;
  const file = await open(partial, 'w', 0o600);
  try {
    await file.writeFile(text);
    // After a power cut the name would else stand for an empty file.
    await file.sync();
  } finally {
    await file.close();
  }
  await rename(partial, path);
}

/** The one that the system keeps; where it keeps none, one beside the files, which only the same person can read. */
function keys(): Buffer[] {
  const path = join(unsavedWorkFolder(), 'key');
  const { systemKey } = encryptedConfigStore;
  // On a full disk a file is there, and nothing in it.
  const read = () =>
    [path]
      .filter(existsSync)
      .map(file => readFileSync(file))
      .filter(({ length }) => length === keyBytes);
  if (!systemKey && !read().length) writeFileSync(path, randomBytes(keyBytes), { mode: 0o600 });
  return [...(systemKey ? [systemKey] : []), ...read()];
}
