import type { Fetch } from './configuration.ts';

/** Failures that Node's HTTP client names in its own way, by the system's names. */
const systemCodes: Readonly<Record<string, string>> = {
  UND_ERR_CONNECT_TIMEOUT: 'ETIMEDOUT',
  UND_ERR_SOCKET: 'ECONNRESET',
  EPIPE: 'ECONNRESET',
};

interface NetworkError {
  code?: unknown;
  cause?: { code?: unknown };
}

/** Node hides the system's error code in an error's cause; here the error itself has it. */
export function withSystemCodes(fetch: Fetch): Fetch {
  return async (url, init) => {
    try {
      return await fetch(url, init);
    } catch (error) {
      if (error instanceof Error) {
        const failure = error as NetworkError;
        const code = failure.code ?? failure.cause?.code;
        if (typeof code === 'string') failure.code = systemCodes[code] ?? code;
      }
      throw error;
    }
  };
}

export const platformFetch: Fetch = withSystemCodes((url, init) => globalThis.fetch(url, init));
