import { fetchAddress } from './fetch-address.ts';
import { HttpClient } from './http-client.ts';

interface Upload {
  url: string;
  bytes: Uint8Array;
  contentType?: string;
  onProgress?: (progress: { loaded: number; total: number }) => void;
}

/** To a signed address, which is its own permission: no token goes along. */
export async function uploadBytes({ url, bytes, contentType, onProgress }: Upload): Promise<void> {
  const headers = { 'content-type': contentType ?? 'application/octet-stream' };
  const total = bytes.length;
  onProgress?.({ loaded: 0, total });
  await new HttpClient({ fetch: fetchAddress, headers }).put(url, bytes);
  onProgress?.({ loaded: total, total });
}
