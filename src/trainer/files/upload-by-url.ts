import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';
import { fetchAddress } from '../../shell/http/fetch-address.ts';

/** Fetches an address without the log-in. What comes is a stream, but for the text of a refusal. */
export async function getUploadFileByUrl(url: string): Promise<{ status: number; data: Readable | string }> {
  const response = await fetchAddress(url);
  const { status, ok, body } = response;
  return { status, data: ok && body ? Readable.fromWeb(body as ReadableStream) : await response.text() };
}
