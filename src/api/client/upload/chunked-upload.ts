import { Checksum, type FileUpload } from '../../models/index.ts';
import type { Fetch } from '../configuration.ts';
import { platformFetch, withSystemCodes } from '../platform-fetch.ts';
import { FileUploadApiFactory } from '../resources/files.ts';
import { ApiError, type Authorization, authorizationToHeaderValue } from './api-error.ts';
import { ChunkUploadController } from './chunk-upload-controller.ts';
import { DEFAULT_MAX_CHUNK_SIZE_BYTES, DEFAULT_MAX_CONCURRENT_CHUNK_UPLOADS } from './limits.ts';
import { DamagedError, withRetries } from './with-retries.ts';

export interface FileToUpload {
  workspaceId: string;
  name: string;
  /** A file of the disk is `await openAsBlob(path)`: it is read piece by piece as it is sent. */
  content: Blob;
  contentType?: string;
}

export interface UploadTarget {
  apiBaseUrl: string;
  authorization: Authorization;
  fetch?: Fetch;
  maxChunkSizeBytes?: number;
  maxConcurrentUploads?: number;
}

/**
 * Sends a file in chunks and records it with the service. A chunk whose connection is lost or whose sum differs
 * on the other side is sent again; the record counts only when it has the sum of what was read here.
 */
export async function uploadFileInChunks(file: FileToUpload, target: UploadTarget): Promise<FileUpload> {
  const { workspaceId, name, content } = file;
  const { apiBaseUrl, maxChunkSizeBytes = DEFAULT_MAX_CHUNK_SIZE_BYTES } = target;
  const fetch = target.fetch ? withSystemCodes(target.fetch) : platformFetch;
  const authorization = authorizationToHeaderValue(target.authorization);
  const uploadId = crypto.randomUUID();
  const chunkCount = Math.max(1, Math.ceil(content.size / maxChunkSizeBytes));
  const uploads = new ChunkUploadController(
    target.maxConcurrentUploads ?? DEFAULT_MAX_CONCURRENT_CHUNK_UPLOADS,
  );
  const whole = new Checksum();
  const stop = new AbortController();

  const sendChunk = async (chunk: Blob, index: number, sum: string) => {
    const address = `${apiBaseUrl}/fileUploads/${uploadId}/chunks/${index}`;
    await withRetries(`Upload of part ${index + 1} of "${name}"`, stop.signal, async signal => {
      const response = await fetch(`${address}?workspace_id=${encodeURIComponent(workspaceId)}`, {
        method: 'PUT',
        headers: { Authorization: authorization, 'Content-Type': 'application/octet-stream' },
        body: chunk,
        signal,
      });
      if (!response.ok) throw response;
      const received = (await response.json()) as { crc32c_hex?: string };
      if (received.crc32c_hex !== sum) throw new DamagedError('It was damaged on its way.');
    });
    return chunk.size;
  };

  for (let index = 0; index < chunkCount && !stop.signal.aborted; index++) {
    const chunk = content.slice(index * maxChunkSizeBytes, (index + 1) * maxChunkSizeBytes);
    const sum = await sumOf(chunk, whole).catch(unreadable => {
      stop.abort(unreadable);
      throw unreadable;
    });
    const start = () => {
      const upload = sendChunk(chunk, index, sum);
      upload.catch(reason => stop.abort(reason));
      return upload;
    };
    // It fails when all before it have failed, and then the completion says why.
    await uploads.startNextUpload(start).catch(() => {});
  }
  const size = await uploads.awaitCompletion();

  const { createFileUpload } = FileUploadApiFactory({ apiKey: authorization }, fetch, apiBaseUrl);
  const sum = whole.digestHex();
  const type = file.contentType || content.type || undefined;
  const extension = /\.([^.]+)$/.exec(name)?.[1];
  // The service knows the upload by its id, so asking twice makes one record.
  const record = await withRetries(`Upload of "${name}"`, stop.signal, signal =>
    createFileUpload(workspaceId, name, uploadId, chunkCount, size, sum, type, extension, { signal }),
  );
  if (record.crc32c_hex !== sum) throw new ApiError(`Upload of "${name}" failed: it was damaged on its way.`);
  return record;
}

/** Reads in pieces, so that the process can do other things in between. */
async function sumOf(chunk: Blob, whole: Checksum): Promise<string> {
  const own = new Checksum();
  for await (const piece of chunk.stream()) {
    own.update(piece);
    whole.update(piece);
  }
  return own.digestHex();
}
