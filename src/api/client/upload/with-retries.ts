import { pause } from '../pause.ts';
import { isResponse, reasonOf } from '../refusal.ts';
import {
  ApiError,
  MAX_RETRY_INTERVAL_MILLISECONDS,
  MAX_TOTAL_RETRY_TIME_MILLISECONDS,
  MIN_RETRY_INTERVAL_MILLISECONDS,
  NONRETRYABLE_REQUEST_TIMEOUT_MILLISECONDS,
  RETRIES,
  RETRYABLE_NETWORK_ERRORS,
} from './api-error.ts';
import { promiseWithTimeout, TimeoutError } from './timeout.ts';

/** What arrived is not what was sent. */
export class DamagedError extends Error {}

/**
 * Repeats a request that may be sent twice, until it succeeds, fails for good or `stop` says why to give up. One that
 * ran out of time has twice as much the next time: the line may be slow.
 */
export async function withRetries<T>(
  description: string,
  stop: AbortSignal,
  request: (signal: AbortSignal) => Promise<T>,
): Promise<T> {
  const started = performance.now();
  let patienceMs = NONRETRYABLE_REQUEST_TIMEOUT_MILLISECONDS;
  let pauseMs = MIN_RETRY_INTERVAL_MILLISECONDS;
  for (let retries = RETRIES; ; retries--) {
    const end = new AbortController();
    try {
      const answer = request(AbortSignal.any([stop, end.signal]));
      return await promiseWithTimeout(answer, patienceMs, description);
    } catch (failure) {
      if (failure instanceof TimeoutError) {
        end.abort();
        patienceMs *= 2;
      }
      if (stop.aborted) throw stop.reason;
      const isLate = performance.now() - started + pauseMs > MAX_TOTAL_RETRY_TIME_MILLISECONDS;
      if (!retries || isLate || !isPassing(failure)) throw await asApiError(description, failure);
      if (isResponse(failure)) await failure.body?.cancel().catch(() => {});
    }
    await pause(pauseMs, stop);
    pauseMs = Math.min(pauseMs * 2, MAX_RETRY_INTERVAL_MILLISECONDS);
  }
}

function isPassing(failure: unknown): boolean {
  if (isResponse(failure)) return failure.status === 429 || failure.status >= 500;
  if (failure instanceof TimeoutError || failure instanceof DamagedError) return true;
  return RETRYABLE_NETWORK_ERRORS.includes((failure as { code?: string }).code ?? '');
}

async function asApiError(description: string, failure: unknown): Promise<ApiError> {
  const status = isResponse(failure) ? failure.status : undefined;
  return new ApiError(`${description} failed: ${await reasonOf(failure)}`, status, failure);
}
