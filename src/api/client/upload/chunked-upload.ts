import { Checksum, type FileUpload } from '../../models/index.ts';
import type { Fetch } from '../configuration.ts';
import { platformFetch } from '../platform-fetch.ts';
import { FileUploadApiFactory } from '../resources/files.ts';
import {
  ApiError,
  type Authorization,
  authorizationToHeaderValue,
  MAX_RETRY_INTERVAL_MILLISECONDS,
  MAX_TOTAL_RETRY_TIME_MILLISECONDS,
  MIN_RETRY_INTERVAL_MILLISECONDS,
  NONRETRYABLE_REQUEST_TIMEOUT_MILLISECONDS,
  RETRIES,
  RETRYABLE_NETWORK_ERRORS,
} from './api-error.ts';
import { ChunkUploadController } from './chunk-upload-controller.ts';
import { DEFAULT_MAX_CHUNK_SIZE_BYTES, DEFAULT_MAX_CONCURRENT_CHUNK_UPLOADS } from './limits.ts';
import { promiseWithTimeout, TimeoutError } from './timeout.ts';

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
 * on the other side is sent again; the record is made only when the whole file has the sum that was read here.
 */
export async function uploadFileInChunks(file: FileToUpload, target: UploadTarget): Promise<FileUpload> {
  const { workspaceId, name, content } = file;
  const { apiBaseUrl, fetch = platformFetch, maxChunkSizeBytes = DEFAULT_MAX_CHUNK_SIZE_BYTES } = target;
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
    await withRetries(`Upload of chunk ${index + 1} of "${name}"`, stop.signal, async signal => {
      const response = await fetch(`${address}?workspace_id=${encodeURIComponent(workspaceId)}`, {
        method: 'PUT',
        headers: { Authorization: authorization, 'Content-Type': 'application/octet-stream' },
        body: chunk,
        signal,
      });
      if (!response.ok) throw response;
      const received = (await response.json()) as { crc32c_hex?: string };
      if (received.crc32c_hex !== sum) throw new DamagedError(name);
    });
    return chunk.size;
  };

  for (let index = 0; index < chunkCount && !stop.signal.aborted; index++) {
    const chunk = content.slice(index * maxChunkSizeBytes, (index + 1) * maxChunkSizeBytes);
    const sum = await sumOf(chunk, whole);
    const start = () => {
      const upload = sendChunk(chunk, index, sum);
      upload.catch(() => stop.abort());
      return upload;
    };
    // It fails when all before it have failed, and then the completion says why.
    await uploads.startNextUpload(start).catch(() => {});
  }
  const sentBytes = await uploads.awaitCompletion();

  const { createFileUpload } = FileUploadApiFactory({ apiKey: authorization }, fetch, apiBaseUrl);
  const extension = /\.([^.]+)$/.exec(name)?.[1];
  const type = file.contentType || content.type || undefined;
  // The service knows the upload by its id, so that asking twice makes one record.
  const record = await withRetries(`Recording of "${name}"`, stop.signal, signal =>
    createFileUpload(workspaceId, name, uploadId, chunkCount, sentBytes, whole.digestHex(), type, extension, {
      signal,
    }),
  );
  if (record.crc32c_hex !== whole.digestHex()) throw new ApiError(new DamagedError(name).message);
  return record;
}

class DamagedError extends Error {
  constructor(name: string) {
    super(`"${name}" was damaged on its way.`);
  }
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

async function withRetries<T>(
  description: string,
  stop: AbortSignal,
  attempt: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const started = performance.now();
  let pauseMs = MIN_RETRY_INTERVAL_MILLISECONDS;
  for (let retries = RETRIES; ; retries--) {
    const attemptEnd = new AbortController();
    try {
      const request = attempt(AbortSignal.any([stop, attemptEnd.signal]));
      return await promiseWithTimeout(request, NONRETRYABLE_REQUEST_TIMEOUT_MILLISECONDS, description);
    } catch (failure) {
      attemptEnd.abort();
      const isLate = performance.now() - started + pauseMs > MAX_TOTAL_RETRY_TIME_MILLISECONDS;
      if (stop.aborted || !retries || isLate || !isPassing(failure))
        throw await asApiError(description, failure);
    }
    await new Promise(resolve => setTimeout(resolve, pauseMs));
    pauseMs = Math.min(pauseMs * 2, MAX_RETRY_INTERVAL_MILLISECONDS);
  }
}

/** Whatever fetch function it came from. */
const isResponse = (failure: unknown): failure is Response =>
  typeof (failure as Response | undefined)?.status === 'number';

function isPassing(failure: unknown): boolean {
  if (isResponse(failure)) return failure.status === 429 || failure.status >= 500;
  if (failure instanceof TimeoutError || failure instanceof DamagedError) return true;
  return RETRYABLE_NETWORK_ERRORS.includes((failure as { code?: string }).code ?? '');
}

async function asApiError(description: string, failure: unknown): Promise<ApiError> {
  if (!isResponse(failure)) {
    return new ApiError(`${description} failed: ${(failure as Error).message}`, undefined, failure);
  }
  const answer = (await failure.json().catch(() => undefined)) as { message?: string } | undefined;
  return new ApiError(
    `${description} failed: ${answer?.message ?? failure.statusText}`,
    failure.status,
    failure,
  );
}
