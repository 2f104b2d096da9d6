import { type Fetch, type Headers, mergeHeaders, type RequestSettings } from './configuration.ts';
import { pause } from './pause.ts';
import { platformFetch } from './platform-fetch.ts';
import { readServiceClock } from './service-clock.ts';

/** Requests that may be repeated without harm. */
const repeatableMethods = new Set(['DELETE', 'GET', 'HEAD', 'OPTIONS', 'PUT', 'TRACE']);

const passingNetworkErrors = new Set<unknown>([
  'EAI_AGAIN',
  'ECONNRESET',
  'ENOTFOUND',
  'ENETUNREACH',
  'ETIMEDOUT',
  'ECONNABORTED',
  'ECONNREFUSED',
]);

const isPassingStatus = (status: number) => status === 429 || (status >= 500 && status <= 599);

/** Sends requests with some more headers and repeats what failed for a passing reason. */
export class RetryHelper {
  constructor(
    readonly extraHeaders: Headers = {},
    readonly maxTryCount = 4,
    readonly debugLogging = false,
    readonly retryBackoffStepMillis = 1000,
    private readonly fetch: Fetch = platformFetch,
  ) {}

  readonly wrappedFetchWithRetry: Fetch = async (url, init) => {
    const settings = { ...init, headers: mergeHeaders(init?.headers, this.extraHeaders) };
    const isRepeatable = repeatableMethods.has(init?.method ?? '');
    return this.retryWithBackoff(url, settings, isRepeatable ? this.maxTryCount - 1 : 0);
  };

  async retryWithBackoff(url: string, settings: RequestSettings, remaining = 0): Promise<Response> {
    this.log(`API call [${url}]`);
    try {
      const response = await this.fetch(url, settings);
      readServiceClock(response);
      if (remaining <= 0 || !isPassingStatus(response.status)) return response;
      this.log(`Received error status [${response.status}], retrying`);
      // An answer that nobody reads would hold its connection.
      await response.body?.cancel().catch(() => {});
    } catch (error) {
      const code = (error as { code?: unknown } | undefined)?.code;
      if (remaining <= 0 || !passingNetworkErrors.has(code)) throw error;
      this.log(`Received error [${code}], retrying`);
    }
    await this.backoff(remaining, settings.signal);
    return this.retryWithBackoff(url, settings, remaining - 1);
  }

  /** Every pause is a step longer than the one before, and up to a tenth more, so that callers spread out. */
  async backoff(remaining: number, signal?: AbortSignal | null): Promise<void> {
    const steps = this.maxTryCount - remaining;
    const pauseMs = Math.floor(steps * this.retryBackoffStepMillis * (1 + Math.random() / 10));
    this.log(`Sleeping [${pauseMs}ms] until next retry`);
    await pause(pauseMs, signal);
  }

  private log(line: string) {
    if (this.debugLogging) console.debug(line);
  }
}
