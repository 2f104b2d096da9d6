import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { getMimeType } from 'hono/utils/mime';
import type { Files } from './files.ts';
import type { Records } from './records.ts';
import { sampleWorkspace } from './sample-workspace.ts';

const names = ['price-list.csv', 'invoice-1001.pdf'];

/** Some documents of the shop are among the uploads of the workspace, for steps that give files to a page. */
export async function writeSampleUploads(records: Records, files: Files, shopFolder: string): Promise<void> {
  for (const name of names) {
    const id = `sample-${name}`;
    if (records.isTaken('fileUpload', id)) continue;
    const content = await readFile(join(shopFolder, name));
    const content_id = files.newId();
    const crc32c_hex = await files.write(content_id, [content]);
    records.create('fileUpload', {
      id,
      name,
      organization_id: sampleWorkspace,
      content_type: getMimeType(name),
      extension: extname(name).slice(1),
      file_size: content.length,
      crc32c_hex,
      content_id,
    });
  }
}
