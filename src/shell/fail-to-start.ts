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
  return `it may not write to ${path ?? 'its own folder'}, which has to belong to whoever starts it.`;
}
