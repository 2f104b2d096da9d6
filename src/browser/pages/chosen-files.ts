import { readFile } from 'node:fs/promises';
import type { Frame } from '../../execution/contract.ts';
import { worldOf } from '../frames/content-script.ts';

/**
 * Where the files lie that were chosen in pages, by the addresses that the pages gave them. Such an address is good only
 * in its document, which has often gone before the file is read.
 */
const places = new Map<string, string>();

export async function rememberChosenFiles(
  files: { url: string }[],
  frame: Frame,
  isInApplicationContext: boolean,
): Promise<void> {
  const urls = files.map(({ url }) => url);
  // Any other address would be fetched by this process, from places that the page itself cannot read.
  if (!urls.every(url => url.startsWith('blob:')))
    throw new Error('The page names a file that is not its own.');
  const world = await worldOf(frame, isInApplicationContext);
  const paths = await world.pathsOfFiles(
    `${JSON.stringify(urls)}.map(url => window.__vorn.chosenFiles.get(url))`,
  );
  urls.forEach((url, at) => {
    if (paths[at]) places.set(url, paths[at]);
  });
}

export async function readChosenFile(address: string): Promise<Uint8Array> {
  const path = places.get(address);
  if (!path) throw new Error('The chosen file is not on this machine any more.');
  return await readFile(path);
}
