import { Checksum, type FileUpload } from '../../models/index.ts';
import type { Fetch } from '../configuration.ts';
import { platformFetch, withSystemCodes } from '../platform-fetch.ts';
import { FileUploadApiFactory } from '../resources/files.ts';
import { ApiError, type Authorization, authorizationToHeaderValue } from './api-error.ts';
import { ChunkUploadController } from './chunk-upload-controller.ts';
import {
  CHUNK_DURATION_MILLISECONDS,
  DEFAULT_MAX_CHUNK_SIZE_BYTES,
  DEFAULT_MAX_CONCURRENT_CHUNK_UPLOADS,
  FIRST_CHUNK_SIZE_BYTES,
} from './limits.ts';
import { DamagedError, withRetries } from './with-retries.ts';

interface FileToUpload {
  workspaceId: string;
  name: string;
  /** A file of the disk is `await openAsBlob(path)`: it is read piece by piece as it is sent. */
  content: Blob;
  contentType?: string;
}

interface UploadTarget {
  apiBaseUrl: string;
  /** A function is asked before each request: an upload can outlast a token. */
  authorization: Authorization | (() => Promise<Authorization>);
  fetch?: Fetch;
  maxChunkSizeBytes?: number;
  maxConcurrentUploads?: number;
  /** Ends the upload, which then fails with the signal's reason. */
  signal?: AbortSignal;
}

/**
 * Sends a file in chunks and records it with the service. A chunk whose connection is lost or whose sum differs
 * on the other side is sent again; the record counts only when it has the sum of what was read here.
 */
export async function uploadFileInChunks(file: FileToUpload, target: UploadTarget): Promise<FileUpload> {
  const { workspaceId, name, content } = file;
  const { apiBaseUrl, authorization, maxChunkSizeBytes = DEFAULT_MAX_CHUNK_SIZE_BYTES } = target;
  const fetch = target.fetch ? withSystemCodes(target.fetch) : platformFetch;
  const authorized = async () =>
    authorizationToHeaderValue(typeof authorization === 'function' ? await authorization() : authorization);
  const uploadId = crypto.randomUUID();
  const uploads = new ChunkUploadController(
    target.maxConcurrentUploads ?? DEFAULT_MAX_CONCURRENT_CHUNK_UPLOADS,
  );
  const whole = new Checksum();
  const failed = new AbortController();
  const stop = target.signal ? AbortSignal.any([target.signal, failed.signal]) : failed.signal;
  let chunkSize = Math.min(FIRST_CHUNK_SIZE_BYTES, maxChunkSizeBytes);

  const sendChunk = async (chunk: Blob, index: number, sum: string) => {
    const address = `${apiBaseUrl}/fileUploads/${uploadId}/chunks/${index}`;
    await withRetries(`Upload of part ${index + 1} of "${name}"`, stop, async signal => {
      const started = performance.now();
      const response = await fetch(`${address}?workspace_id=${encodeURIComponent(workspaceId)}`, {
        method: 'PUT',
        headers: { Authorization: await authorized(), 'Content-Type': 'application/octet-stream' },
        body: chunk,
        signal,
      });
      if (!response.ok) throw response;
      const received = (await response.json()) as { crc32c_hex?: string };
      if (received.crc32c_hex !== sum) throw new DamagedError('It was damaged on its way.');
      const bytesPerMs = chunk.size / Math.max(1, performance.now() - started);
      chunkSize = fittingSize(bytesPerMs, maxChunkSizeBytes);
    });
    return chunk.size;
  };

  let chunkCount = 0;
  for (let offset = 0; (offset < content.size || !chunkCount) && !stop.aborted; chunkCount++) {
    const index = chunkCount;
    const chunk = content.slice(offset, offset + chunkSize);
    offset += chunk.size;
    const sum = await sumOf(chunk, whole, stop).catch(unreadable => {
      failed.abort(unreadable);
      throw unreadable;
    });
    const start = () => {
      const upload = sendChunk(chunk, index, sum);
      upload.catch(reason => failed.abort(reason));
      return upload;
    };
    // A part is not sent when all before it have failed, and then the completion says why.
    await uploads.startNextUpload(start).catch(() => {});
  }
  stop.throwIfAborted();
  const size = await uploads.awaitCompletion();

  const sum = whole.digestHex();
  const type = file.contentType || content.type || undefined;
  const extension = /\.([^.]+)$/.exec(name)?.[1];
  // The service knows the upload by its id, so asking twice makes one record.
  const record = await withRetries(`Upload of "${name}"`, stop, async signal => {
    const { createFileUpload } = FileUploadApiFactory({ apiKey: await authorized() }, fetch, apiBaseUrl);
    return createFileUpload(workspaceId, name, uploadId, chunkCount, size, sum, type, extension, { signal });
  });
  if (record.crc32c_hex !== sum) throw new ApiError(`Upload of "${name}" failed: it was damaged on its way.`);
  return record;
}

/** Never so small that the way there and back costs more than the content. */
const fittingSize = (bytesPerMs: number, largest: number): number =>
  Math.min(
    largest,
    Math.max(FIRST_CHUNK_SIZE_BYTES / 4, Math.ceil(bytesPerMs * CHUNK_DURATION_MILLISECONDS)),
  );

/** Reads in pieces, so that the process can do other things in between. */
async function sumOf(chunk: Blob, whole: Checksum, stop: AbortSignal): Promise<string> {
  const own = new Checksum();
  for await (const piece of chunk.stream()) {
    stop.throwIfAborted();
    own.update(piece);
    whole.update(piece);
  }
  return own.digestHex();
}
