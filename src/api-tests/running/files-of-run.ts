import { createReadStream, stat } from 'node:fs';

/** As the runtime wants to read files. Requests and scripts name others in vain. */
export function readFiles(
  files: readonly string[],
): Pick<typeof import('node:fs'), 'stat' | 'createReadStream'> {
  const check = (path: unknown): string => {
    if (!files.includes(String(path))) throw new Error(`This test may not send the file "${path}"`);
    return String(path);
  };
  return {
    stat: ((path: string, done: (error: unknown) => void) => {
      try {
        stat(check(path), done);
      } catch (error) {
        done(error);
      }
    }) as typeof stat,
    createReadStream: ((path: string) => createReadStream(check(path))) as typeof createReadStream,
  };
}
