import type { Fetch } from '../../api/client/index.ts';
import { desktop } from '../desktop.ts';

const statusesWithoutBody = new Set([204, 205, 304]);

/** The browser's names of failures, by which retries know those that may pass. */
const systemCodes: Readonly<Record<string, string>> = {
  ERR_ADDRESS_UNREACHABLE: 'ENETUNREACH',
  ERR_CONNECTION_ABORTED: 'ECONNABORTED',
  ERR_CONNECTION_CLOSED: 'ECONNRESET',
  ERR_CONNECTION_FAILED: 'ECONNRESET',
  ERR_CONNECTION_REFUSED: 'ECONNREFUSED',
  ERR_CONNECTION_RESET: 'ECONNRESET',
  // What is told of a connection that broke off before the answer.
  ERR_FAILED: 'ECONNRESET',
  ERR_INTERNET_DISCONNECTED: 'ENETUNREACH',
  ERR_NAME_NOT_RESOLVED: 'ENOTFOUND',
  ERR_TIMED_OUT: 'ETIMEDOUT',
};

/** Requests that go out through the default browsing session, and so through the system's own proxy rules. */
export function browserFetch(sslVerify: boolean): Fetch {
  return async (url, init) => {
    const { method = 'GET', headers, body: given, signal } = init ?? { headers: {} };
    const body = given instanceof Blob ? await given.bytes() : given;
    const answer = await desktop()
      .session()
      .fetch(url, {
        method,
        headers,
        ...(body != null && { body: body as string | Uint8Array }),
        ...(signal && { signal }),
        ...(!sslVerify && { ignoreCertificateErrors: true }),
      })
      .catch(error => {
        const [, name = ''] = /^net::(\w+)/.exec((error as Error)?.message ?? '') ?? [];
        throw systemCodes[name] ? Object.assign(error, { code: systemCodes[name] }) : error;
      });
    const hasBody = !statusesWithoutBody.has(answer.status);
    return new Response(hasBody ? (answer.body as BodyInit) : null, answer);
  };
}
