import { Readable } from 'node:stream';
import type { Hono } from 'hono';
import { refuse } from '../answers.ts';
import type { Files } from '../files.ts';
import type { Records } from '../records.ts';
import { type ApiContext, answer, createRecord, recordOf, workspaceOf } from './collection.ts';

const kind = 'fileUpload';
const largestPartCount = 10_000;

/** A file comes in parts: each is answered with its sum, and the last request makes one file of them. */
export function addFileUploads(app: Hono<ApiContext>, records: Records, files: Files) {
  app.put('/fileUploads/:id/chunks/:index', async context => {
    context.get('access').mayChange(workspaceOf(context));
    const { id, index } = context.req.param();
    const body = context.req.raw.body;
    const content = body ? Readable.fromWeb(body as never) : Readable.from([]);
    return context.json({ crc32c_hex: await files.write(partName(id, Number(index)), content) });
  });

  app.post('/fileUploads', async context => {
    const workspace = workspaceOf(context);
    context.get('access').mayChange(workspace);
    const { upload_id, name, chunk_count, crc32c_hex, content_type, extension } = context.req.query();
    if (!upload_id || !name) refuse(400, 'The query needs "upload_id" and "name".');
    // Whoever did not get the answer asks again.
    const known = () =>
      records.find(kind, upload_id) && recordOf(context, records, kind, 'mayChange', upload_id);
    const stored = known();
    if (stored) return answer(context, stored);

    const count = Number(chunk_count);
    if (!(count > 0 && count <= largestPartCount)) refuse(400, 'The query needs "chunk_count".');
    const parts = Array.from({ length: count }, (_, index) => partName(upload_id, index));
    const sizes = await Promise.all(parts.map(part => files.sizeOf(part)));
    // The parts also go when the same request, sent before, has come to its end meanwhile.
    if (sizes.includes(undefined))
      return answer(context, known() ?? refuse(409, 'A part of the file is missing.'));
    const content_id = files.newId();
    const sum = await files.write(content_id, files.read(parts));
    if (crc32c_hex && crc32c_hex !== sum) {
      await files.remove([content_id]);
      refuse(409, 'The file was damaged on its way.');
    }
    const file_size = sizes.reduce<number>((total, size) => total + size!, 0);
    const file = { name, content_type, extension, file_size, crc32c_hex: sum, content_id };
    const upload = { id: upload_id, organization_id: workspace, ...file };
    const record = known() ?? createRecord(context, records, { kind }, upload);
    // Until the record is there, the parts are all that there is of the file.
    await files.remove(parts);
    if (record.content_id !== content_id) await files.remove([content_id]);
    return answer(context, record);
  });

  for (const path of ['/fileUploads/:id/signedUrl', '/fileUploads/:id/download']) {
    app.get(path, context => {
      const { content_id } = recordOf(context, records, kind, 'mayRead');
      return context.json({ redirectUrl: files.address(String(content_id), 'read') });
    });
  }
}

const partName = (uploadId: string, index: number) => `part-${uploadId}-${index}`;
