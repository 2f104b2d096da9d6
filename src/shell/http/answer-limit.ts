import type { Fetch } from '../../api/client/index.ts';
import { BASE_API_URL } from '../config/constants.ts';

/** Somebody waits for the answer, and can try again. */
const longestSilenceMs = 60_000;
/** The start of a session asks many things, one after the other: they are not each waited for so long. */
const silenceAfterSilenceMs = 15_000;
let isSilent = false;

/**
 * A service that keeps silent is told of as one that is away, also when it falls silent in the middle of its answer.
 * Uploads may take their time.
 */
export function withAnswerLimit(fetch: Fetch, longestMs = longestSilenceMs): Fetch {
  return async (url, init) => {
    const isLimited = url.startsWith(BASE_API_URL) && (!init?.body || typeof init.body === 'string');
    if (!isLimited) return fetch(url, init);
    const limitMs = isSilent ? Math.min(longestMs, silenceAfterSilenceMs) : longestMs;
    const late = new AbortController();
    const timer = setTimeout(() => late.abort(), limitMs).unref();
    const signal = init?.signal ? AbortSignal.any([init.signal, late.signal]) : late.signal;
    const reasonOf = (error: unknown) => {
      clearTimeout(timer);
      // Without a code: nobody is to wait for all of it several times.
      isSilent = late.signal.aborted;
      return isSilent ? new Error(`No answer for ${limitMs / 1000} seconds: ERR_TIMED_OUT`) : error;
    };
    const hasEnded = () => {
      clearTimeout(timer);
      isSilent = false;
    };
    try {
      const response = await fetch(url, { headers: {}, ...init, signal });
      if (response.body) return new Response(followed(response.body, timer, hasEnded, reasonOf), response);
      hasEnded();
      return response;
    } catch (error) {
      throw reasonOf(error);
    }
  };
}

/** The same bytes; each that comes gives the next one as much time again. */
function followed(
  body: ReadableStream<Uint8Array>,
  timer: NodeJS.Timeout,
  hasEnded: () => void,
  reasonOf: (error: unknown) => unknown,
): ReadableStream<Uint8Array> {
  const reader = body.getReader();
  return new ReadableStream({
    async pull(controller) {
      try {
        const { done, value } = await reader.read();
        if (!done) {
          timer.refresh();
          controller.enqueue(value);
          return;
        }
        hasEnded();
        controller.close();
      } catch (error) {
        controller.error(reasonOf(error));
      }
    },
    cancel(reason) {
      clearTimeout(timer);
      return reader.cancel(reason);
    },
  });
}
