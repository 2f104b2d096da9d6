import { randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export interface LogInKey {
  text: string;
  file: string;
}

/** A port asks nobody for their account; a file does. The service's key is in one that only its own account can read. */
export function readLogInKey(folder: string): LogInKey {
  const file = join(folder, 'log-in-key');
  const key = randomBytes(32).toString('base64url');
  try {
    writeFileSync(file, key, { mode: 0o600, flag: 'wx' });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
  }
  const text = readFileSync(file, 'utf8');
  if (text.length === key.length) return { text, file };
  // The disk was full, or the service was killed, when it was written: everybody could guess what is left.
  writeFileSync(file, key);
  return { text: key, file };
}
