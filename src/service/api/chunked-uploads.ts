/*
 * Receives a file in chunks and joins them into one stored file. Each PUT writes a part of its own
 * and answers with its checksum; the closing POST needs all parts in place, joins them by index,
 * compares the sum and records the file under the upload's id.
 */
import { Readable } from 'node:stream';
import type { Hono } from 'hono';
import { refuse } from '../answers.ts';
import type { Files } from '../files.ts';
import type { Records } from '../records.ts';
import { type ApiContext, answer } from './collection.ts';

/**
 * Must give the names under which the PUT stores: a count of 2 for upload "u" gives "part-u-0" and
 * "part-u-1".
 */
const partsOf = (uploadId: string, count: number) =>
  Array.from({ length: count }, (_, index) => `part-${uploadId}-${index}`);

/** A file that comes in chunks: each is answered with its sum, and the last request makes one file of them. */
export function addChunkedUploads(app: Hono<ApiContext>, records: Records, files: Files) {
  app.put('/fileUploads/:id/chunks/:index', async context => {
    const workspace = context.req.query('workspace_id') ?? refuse(400, 'The query needs "workspace_id".');
    context.get('access').mayChange(workspace);
    const { id, index } = context.req.param();
    const body = context.req.raw.body;
    const content = body ? Readable.fromWeb(body as never) : Readable.from([]);
    return context.json({ crc32c_hex: await files.write(`part-${id}-${Number(index)}`, content) });
  });

  app.post('/fileUploads', async (context, next) => {
    const { upload_id, workspace_id, name, chunk_count, crc32c_hex, ...given } = context.req.query();
    // Other uploads go on to the next handler of this path, so this one has to be registered
    // before it.
    if (!upload_id) return next();
    if (!workspace_id || !name) refuse(400, 'The query needs "workspace_id" and "name".');
    context.get('access').mayChange(workspace_id);
    // A repeated closing request gets the record that exists: its parts are gone, and joining
    // again would be refused.
    const recorded = records.find('fileUpload', upload_id);
    if (recorded) {
      // The record may belong to another workspace than the query names.
      context.get('access').mayRead(recorded.organization_id);
      return answer(context, recorded);
    }

    const parts = partsOf(upload_id, Number(chunk_count));
    const sizes = await Promise.all(parts.map(part => files.sizeOf(part)));
    if (sizes.includes(undefined)) refuse(409, 'A part of the file is missing.');
    const content_id = files.newId();
    const sum = await files.write(content_id, files.read(parts));
    // Checked before the parts are removed, so they are still there for another try.
    if (crc32c_hex && crc32c_hex !== sum) {
      await files.remove([content_id]);
      refuse(409, 'The file was damaged on its way.');
    }
    await files.remove(parts);
    const file_size = sizes.reduce<number>((total, size) => total + size!, 0);
    const { content_type, extension } = given;
    const file = { name, content_type, extension, file_size, crc32c_hex: sum, content_id };
    return answer(
      context,
      records.create('fileUpload', { id: upload_id, organization_id: workspace_id, ...file }),
    );
  });
}
