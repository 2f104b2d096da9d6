import type { Fetch } from '../../api/client/index.ts';
import { desktop } from '../desktop.ts';

const statusesWithoutBody = new Set([204, 205, 304]);

/** Requests that go out through the default browsing session, and so through the system's own proxy rules. */
export function browserFetch(sslVerify: boolean): Fetch {
  return async (url, init) => {
    const { method = 'GET', headers, body: given, signal } = init ?? { headers: {} };
    const body = given instanceof Blob ? await given.bytes() : given;
    const request = desktop()
      .session()
      .fetch(url, {
        method,
        headers,
        ...(body != null && { body: body as string | Uint8Array }),
        ...(!sslVerify && { ignoreCertificateErrors: true }),
      });
    const answer = await (signal ? Promise.race([request, abortionOf(signal)]) : request);
    const hasBody = !statusesWithoutBody.has(answer.status);
    return new Response(hasBody ? (answer.body as BodyInit) : null, answer);
  };
}

function abortionOf(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => {
    if (signal.aborted) reject(signal.reason);
    signal.addEventListener('abort', () => reject(signal.reason), { once: true });
  });
}
