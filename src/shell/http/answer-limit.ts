import type { Fetch } from '../../api/client/index.ts';
import { BASE_API_URL } from '../config/constants.ts';

/** Somebody waits for the answer, and can try again. */
const longestSilenceMs = 60_000;
/** The start of a session asks many things, one after the other: they are not each waited for so long. */
const silenceAfterSilenceMs = 15_000;
let isSilent = false;

/** A service that keeps silent is told of as one that is away. Uploads may take their time. */
export function withAnswerLimit(fetch: Fetch, longestMs = longestSilenceMs): Fetch {
  return async (url, init) => {
    const isLimited = url.startsWith(BASE_API_URL) && (!init?.body || typeof init.body === 'string');
    if (!isLimited) return fetch(url, init);
    const limitMs = isSilent ? Math.min(longestMs, silenceAfterSilenceMs) : longestMs;
    const late = new AbortController();
    const timer = setTimeout(() => late.abort(), limitMs);
    const signal = init?.signal ? AbortSignal.any([init.signal, late.signal]) : late.signal;
    try {
      const response = await fetch(url, { headers: {}, ...init, signal });
      isSilent = false;
      return response;
    } catch (error) {
      // Without a code: nobody is to wait for all of it several times.
      isSilent = late.signal.aborted;
      if (isSilent) throw new Error(`No answer for ${limitMs / 1000} seconds: ERR_TIMED_OUT`);
      throw error;
    } finally {
      clearTimeout(timer);
    }
  };
}
