import { createReadStream, stat } from 'node:fs';
import { fileBodiesOf } from '../document/items.ts';
import { processPostmanItems } from '../document/saved-form.ts';
import type { PostmanCollection } from '../document/types.ts';

/** The files of this machine that the requests send. Scripts name others in vain. */
export function filesOf({ item = [] }: PostmanCollection): string[] {
  const paths: string[] = [];
  processPostmanItems(item, step => paths.push(...fileBodiesOf(step).flatMap(({ src }) => src ?? [])));
  return [...new Set(paths)];
}

/** As the runtime wants to read files. */
export function readFiles(
  collection: PostmanCollection,
): Pick<typeof import('node:fs'), 'stat' | 'createReadStream'> {
  const known = new Set(filesOf(collection));
  const check = (path: unknown): string => {
    if (!known.has(String(path))) throw new Error(`No request of this test sends the file "${path}"`);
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
