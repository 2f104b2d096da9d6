import type { Fetch } from '../../api/client/index.ts';
import { BASE_API_URL } from '../config/constants.ts';

/** Somebody waits for the answer, and can try again. */
const longestSilenceMs = 60_000;

/** A service that keeps silent is told of as one that is away. Uploads may take their time. */
export function withAnswerLimit(fetch: Fetch, limitMs = longestSilenceMs): Fetch {
  return async (url, init) => {
    const isLimited = url.startsWith(BASE_API_URL) && (!init?.body || typeof init.body === 'string');
    if (!isLimited) return fetch(url, init);
    const late = new AbortController();
    const timer = setTimeout(() => late.abort(), limitMs);
    const signal = init?.signal ? AbortSignal.any([init.signal, late.signal]) : late.signal;
    try {
      return await fetch(url, { headers: {}, ...init, signal });
    } catch (error) {
      // Without a code: nobody is to wait for all of it several times.
      if (late.signal.aborted) throw new Error(`No answer for ${limitMs / 1000} seconds: ERR_TIMED_OUT`);
      throw error;
    } finally {
      clearTimeout(timer);
    }
  };
}
