import { dirname, join } from 'node:path';

/** A file of the build. The main process's bundle lies in a folder of its own beside the others. */
export const determinePathFromBuildDir = (relativePath: string): string =>
  join(dirname(process.argv[1] ?? ''), '..', relativePath);
