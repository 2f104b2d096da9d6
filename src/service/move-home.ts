import { createHash } from 'node:crypto';
import {
  closeSync,
  cpSync,
  existsSync,
  fsyncSync,
  openSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs';
import { join } from 'node:path';

const onDisk = {
  rename: (from: string, to: string) => renameSync(from, to),
  copy(from: string, to: string) {
    cpSync(from, to, { recursive: true, preserveTimestamps: true });
    for (const name of readdirSync(to, { recursive: true, encoding: 'utf8' })) store(join(to, name));
  },
  remove: (path: string) => rmSync(path, { recursive: true, force: true }),
};

/** The system may keep what was written in memory for a while, and the original will not be there. */
function store(path: string): void {
  if (!statSync(path).isFile()) return;
  const file = openSync(path, 'r+');
  fsyncSync(file);
  closeSync(file);
}

/**
 * Moves a folder, also to another disk, and gives its new place; where there is another folder already, it comes beside
 * that one. Whatever breaks it off, one place has all of it, and the next call goes on.
 */
export function moveHome(from: string, home: string, disk = onDisk): string | undefined {
  const done = `${from}.moved`;
  const copy = `${home}.${createHash('sha256').update(from).digest('hex').slice(0, 8)}`;
  if (existsSync(from)) {
    const place = freePlace(home);
    try {
      disk.rename(from, place);
      return place;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error;
    }
    disk.remove(copy);
    disk.copy(from, copy);
    // From here on the copy counts.
    disk.rename(from, done);
  }
  if (!existsSync(done)) return undefined;
  const place = existsSync(copy) ? freePlace(home) : undefined;
  if (place) disk.rename(copy, place);
  disk.remove(done);
  return place;
}

function freePlace(home: string): string {
  let place = home;
  for (let number = 2; existsSync(place); number++) place = `${home}-${number}`;
  return place;
}
