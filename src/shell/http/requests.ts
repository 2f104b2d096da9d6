import { mergeHeaders } from '../../api/client/index.ts';
import { RollbarUtil } from '../../model/page/reporting.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { withoutSecrets } from '../logging/secrets.ts';
import { currentAccessToken } from './access-token.ts';
import { HttpClient, HttpError, type HttpResponse } from './http-client.ts';
import { getVornApiClient } from './service-client.ts';

export class RequestFailedError extends Error {
  override readonly name = 'RequestFailedError';

  constructor(
    message: string,
    /** The HTTP status of the answer; 0 when none came. */
    readonly statusCode: number,
  ) {
    super(message);
  }
}

export type RequestMethod = 'GET' | 'POST' | 'PUT' | 'PATCH';

export interface ServiceRequest {
  /** A path of the service's REST API, or a complete address. */
  baseUrl: string;
  body?: unknown;
  /** In place of the current log-in's. */
  idToken?: string;
  /** Without one, a request with a body is a POST. */
  method?: RequestMethod;
  extraHeaders?: Record<string, string>;
  headerHandler?: (headers: Record<string, string>) => void;
}

interface OtherRequest {
  url: string;
  method?: RequestMethod;
  headers?: Record<string, string>;
  body?: unknown;
}

/** Asks the service; gives the answer's body or fails with a `RequestFailedError`. */
export async function makeRequest<Answer = unknown>(request: ServiceRequest): Promise<Answer> {
  const { baseUrl, body, extraHeaders: headers = {}, headerHandler } = request;
  const method = request.method ?? (body ? 'POST' : 'GET');
  const response = await attempt(method, baseUrl, { baseUrl, method: request.method }, async () => {
    const client = getVornApiClient(request.idToken ?? currentAccessToken).httpClient;
    return answerOfService(await send(client, method, serviceAddress(baseUrl), body, headers));
  });
  headerHandler?.(response.headers);
  return response.data as Answer;
}

/** A network's own log-in page, a gateway or a notice of maintenance says "200 OK" as well, but speaks no JSON. */
function answerOfService(response: HttpResponse): HttpResponse {
  if (typeof response.data !== 'string' || !response.data) return response;
  throw new HttpError('Something else has answered in the place of the service', true);
}

/**
 * Asks any other address, without the log-in but with the application's proxy and certificate settings.
 * For hosts with services of their own.
 */
export async function makeNonVornRequest({
  url,
  method = 'GET',
  headers,
  body,
}: OtherRequest): Promise<unknown> {
  const response = await attempt(method, withoutSecrets(url), { url: withoutSecrets(url), method }, () => {
    const { fetch, headers: own } = getVornApiClient().httpRequestConfig;
    return send(new HttpClient({ fetch, headers: {} }), method, url, body, mergeHeaders(own, headers));
  });
  return response.data;
}

const serviceAddress = (path: string): string =>
  /^https?:\/\//i.test(path) ? path : `${BASE_API_URL}${path}`;

function send(
  client: HttpClient,
  method: RequestMethod,
  url: string,
  body: unknown,
  headers: Record<string, string>,
): Promise<HttpResponse> {
  switch (method) {
    case 'GET':
      return client.get(url, { headers });
    case 'POST':
      return client.post(url, body, { headers });
    case 'PUT':
      return client.put(url, body, { headers });
    case 'PATCH':
      return client.patch(url, body, { headers });
    default:
      throw new Error(`The method ${method} is not supported`);
  }
}

async function attempt(
  method: string,
  address: string,
  extra: object,
  work: () => Promise<HttpResponse>,
): Promise<HttpResponse> {
  try {
    const response = await work();
    console.debug(`${method} request to ${address}: ${response.status}`);
    return response;
  } catch (error) {
    const { message, wasSent, response } = error as HttpError;
    const failure = `Failed to make ${method} request to ${address}`;
    if (response) {
      RollbarUtil.warning(message, extra);
      throw new RequestFailedError(
        `${failure}: ${response.status} - ${response.statusText}`,
        response.status,
      );
    }
    if (wasSent) {
      RollbarUtil.warning(message, extra);
      throw new RequestFailedError(`${failure}: No response`, 0);
    }
    RollbarUtil.error(message, undefined, extra);
    throw new RequestFailedError(`${failure}: ${message}`, 0);
  }
}
