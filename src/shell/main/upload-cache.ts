import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { safeName } from '../../model/page/index.ts';
import { desktop } from '../desktop.ts';
import { fetchAddress } from '../http/fetch-address.ts';
import { HttpClient } from '../http/http-client.ts';

/**
 * Puts the file at a signed address, or one that a window hands over as a "data:" address, where steps look for the
 * workspace's uploads. Gives the copy's path.
 */
export async function fetchIntoUploadCache(
  url: string,
  { id, name }: { id: string; name: string },
): Promise<string> {
  // The browser that carries the application's requests refuses data addresses.
  const fetch = url.startsWith('data:') ? globalThis.fetch : fetchAddress;
  const { data } = await new HttpClient({ fetch, headers: {} }).get<Uint8Array>(url, {
    responseType: 'bytes',
  });
  const path = join(desktop().getPath('downloads'), 'vorn_uploads', safeName(id), safeName(name));
  await mkdir(dirname(path), { recursive: true });
  await writeFile(path, data);
  return path;
}
