import { type Fetch, mergeHeaders } from '../../api/client/index.ts';
import { withoutSecrets } from '../logging/secrets.ts';

type HeaderRecord = Readonly<Record<string, string>>;

interface HttpRequestConfig {
  headers?: HeaderRecord;
  timeoutMs?: number;
  /** "bytes" gives the body as it came; otherwise JSON is parsed and anything else is text. */
  responseType?: 'bytes';
}

export interface HttpResponse<T = unknown> {
  status: number;
  statusText: string;
  headers: Record<string, string>;
  data: T;
}

/** What a client sends each request with. */
interface ClientConfig {
  headers: HeaderRecord;
  fetch: Fetch;
}

/** A request that brought no success. It carries nothing of what was sent. */
export class HttpError extends Error {
  override readonly name = 'HttpError';

  constructor(
    message: string,
    /** False when the request could not even be made. */
    readonly wasSent: boolean,
    readonly response?: HttpResponse,
  ) {
    super(withoutSecrets(message));
  }
}

export class HttpClient {
  constructor(readonly config: ClientConfig) {}

  get<T = unknown>(url: string, config?: HttpRequestConfig): Promise<HttpResponse<T>> {
    return this.request('GET', url, undefined, config);
  }
  post<T = unknown>(url: string, body?: unknown, config?: HttpRequestConfig): Promise<HttpResponse<T>> {
    return this.request('POST', url, body, config);
  }
  put<T = unknown>(url: string, body?: unknown, config?: HttpRequestConfig): Promise<HttpResponse<T>> {
    return this.request('PUT', url, body, config);
  }
  patch<T = unknown>(url: string, body?: unknown, config?: HttpRequestConfig): Promise<HttpResponse<T>> {
    return this.request('PATCH', url, body, config);
  }

  private async request<T>(
    method: string,
    url: string,
    body: unknown,
    config: HttpRequestConfig = {},
  ): Promise<HttpResponse<T>> {
    const request = await step(false, () => this.prepare(method, url, body, config));
    const response = await step(true, async () => {
      const answer = await this.config.fetch(url, request);
      const { status, statusText, headers } = answer;
      const isBinary = config.responseType === 'bytes' && answer.ok;
      const data = isBinary ? new Uint8Array(await answer.arrayBuffer()) : await content(answer);
      return { status, statusText, headers: Object.fromEntries(headers), data };
    });
    if (response.status >= 200 && response.status < 300) return response as HttpResponse<T>;
    throw new HttpError(`Request failed with status code ${response.status}`, true, response);
  }

  private prepare(method: string, url: string, body: unknown, { headers, timeoutMs }: HttpRequestConfig) {
    if (!URL.canParse(url)) throw new Error('The address is not valid.');
    const isText = typeof body === 'string' || ArrayBuffer.isView(body);
    const hasBody = body !== undefined && body !== null;
    const type = hasBody && !isText ? { 'content-type': 'application/json' } : undefined;
    const allHeaders = mergeHeaders(type, this.config.headers, headers);
    // Fails here on a header that can't be sent.
    new Headers(allHeaders);
    return {
      method,
      headers: allHeaders,
      ...(hasBody && { body: (isText ? body : JSON.stringify(body)) as BodyInit }),
      ...(timeoutMs && { signal: AbortSignal.timeout(timeoutMs) }),
    };
  }
}

async function step<T>(wasSent: boolean, work: () => T | Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    const { message, cause } = error as Error;
    throw new HttpError(cause instanceof Error && cause.message ? cause.message : message, wasSent);
  }
}

async function content(answer: Response): Promise<unknown> {
  const text = await answer.text();
  if (!/json|^$/.test(answer.headers.get('content-type') ?? '')) return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
