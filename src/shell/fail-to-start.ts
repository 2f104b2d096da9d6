import { existsSync } from 'node:fs';
import { dirname } from 'node:path';

/** Whoever started the application reads in one sentence why there is none. */
export function failToStart(error: unknown): never {
  // The console may write to the log by now.
  process.stderr.write(`vorn can't start: ${whatToDo(error) ?? (error as Error).message}\n`);
  process.exit(1);
}

/** Vorn may not write to its own files, for one, after an administrator has started it once: they are not the user's. */
function whatToDo(error: unknown): string | undefined {
  const { code = '', path } = Object(error) as NodeJS.ErrnoException;
  if (code === 'ENOSPC') return 'there is no room left on the disk.';
  if (!['EACCES', 'EPERM', 'EROFS'].includes(code)) return undefined;
  // A file that could not be made is none of which people could change the owner.
  const place = path && (existsSync(path) ? path : dirname(path));
  return `it may not write to ${place ?? 'its own folder'}, which has to belong to whoever starts it.`;
}
