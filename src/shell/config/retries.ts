import type { DesktopPage, Speaker } from '../../platform/index.ts';

export const sleep = (ms: number): Promise<void> => new Promise(resolve => setTimeout(resolve, ms));

interface RetryRule {
  /** Tries after the first one. */
  retries: number;
  /** The pause before a retry, the first of which is 1. */
  pauseMs: (retry: number) => number;
  /** No retry begins later than this after the first try. */
  withinMs?: number;
}

export async function retry<T>(task: () => T | Promise<T>, rule: RetryRule): Promise<T> {
  const started = performance.now();
  for (let count = 1; ; count++) {
    try {
      return await task();
    } catch (error) {
      if (count > rule.retries) throw error;
      await sleep(rule.pauseMs(count));
      if (performance.now() - started >= (rule.withinMs ?? Number.POSITIVE_INFINITY)) throw error;
    }
  }
}

/** A page that loads or reloads refuses scripts for a while, and one of another site those that are for a reader. */
export function executeJavaScriptWithRetry(
  page: DesktopPage,
  script: string,
  reader?: Speaker,
): Promise<unknown> {
  return retry(() => page.run(script, reader), { retries: 30, pauseMs: () => 1000, withinMs: 30_000 });
}

/** Fails with `message` when the promise has not settled in time. */
export function within<T>(timeoutMs: number, promise: Promise<T>, message: string): Promise<T> {
  let timer: NodeJS.Timeout;
  const timeIsUp = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(message)), timeoutMs);
  });
  return Promise.race([promise, timeIsUp]).finally(() => clearTimeout(timer));
}

/** Tries again and again until the time is over; the failures of the single tries are not told. */
export function awaitResult<T>(task: () => T | Promise<T>, timeoutMs: number): Promise<T> {
  const tries = retry(task, {
    retries: 3 + Math.ceil(timeoutMs / 1000),
    pauseMs: count => Math.min(200 * 2 ** (count - 1), 1000),
  });
  const success = tries.catch(() => new Promise<never>(() => {}));
  return within(timeoutMs, success, 'Timeout waiting for result');
}
