import { BASE_API_URL } from '../config/constants.ts';
import { currentAccessToken } from './access-token.ts';
import { isHeaderForbidden } from './forbidden-headers.ts';
import type { HttpError } from './http-client.ts';
import { getVornApiClient } from './service-client.ts';

const UPLOAD_HEADER_KEY = 'x-vorn-pdf-upload';

export interface PdfDownloadRequest {
  sourcePdfUrl: string;
  /** The browser's request that brought the PDF. */
  sourceRequestDetails?: { method?: string; postData?: string; [more: string]: unknown };
  sourceRequestHeaders?: { name: string; value?: string }[];
}

/** Fetches a PDF again that the test browser has shown, with the same headers. */
export async function downloadPdfFile(request: PdfDownloadRequest): Promise<Uint8Array> {
  const { sourcePdfUrl: url, sourceRequestDetails: source, sourceRequestHeaders = [] } = request;
  const sent = sourceRequestHeaders.filter(({ name }) => !isHeaderForbidden(name));
  const headers = {
    ...Object.fromEntries(sent.map(({ name, value = '' }) => [name, value])),
    [UPLOAD_HEADER_KEY]: 'vorn',
  };
  const config = { headers, responseType: 'bytes' } as const;
  // The tested site may not learn who is logged in to the service.
  const isOurs = url.startsWith(`${BASE_API_URL}/`);
  const { httpClient } = getVornApiClient(isOurs ? currentAccessToken : undefined);
  const answer =
    source?.method === 'POST'
      ? httpClient.post<Uint8Array>(url, source.postData, config)
      : httpClient.get<Uint8Array>(url, config);
  const { data } = await answer.catch((error: HttpError) => {
    const status = error.response?.status;
    throw status ? new Error(`Failed download in downloadPdfFile with status code ${status}`) : error;
  });
  return data;
}
