import type { Fetch } from './configuration.ts';

/** Failures that Node's HTTP client names in its own way, by the system's names. */
const systemCodes: Readonly<Record<string, string>> = {
  UND_ERR_CONNECT_TIMEOUT: 'ETIMEDOUT',
  UND_ERR_SOCKET: 'ECONNRESET',
  EPIPE: 'ECONNRESET',
};

interface NetworkError {
  message: string;
  code?: unknown;
  /** Of a host with several addresses the reasons are listed. */
  cause?: { message?: string; code?: unknown; errors?: readonly Error[] };
}

/** Node says "fetch failed" and hides why in the error's cause; here the error itself has its reason and code. */
export function withSystemCodes(fetch: Fetch): Fetch {
  return async (url, init) => {
    try {
      return await fetch(url, init);
    } catch (error) {
      if (error instanceof Error) {
        const failure = error as NetworkError;
        const { cause } = failure;
        const code = failure.code ?? cause?.code;
        if (typeof code === 'string') failure.code = systemCodes[code] ?? code;
        const reason = cause?.message || cause?.errors?.[0]?.message;
        if (failure.message === 'fetch failed' && reason) failure.message = reason;
      }
      throw error;
    }
  };
}

export const platformFetch: Fetch = withSystemCodes((url, init) => globalThis.fetch(url, init));
