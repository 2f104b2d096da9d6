export class TimeoutError extends Error {
  override readonly name = 'TimeoutError';

  constructor(
    readonly timeoutMillis: number,
    readonly description: string,
    readonly timeoutType: string,
  ) {
    super(`[${timeoutType}] "${description}" timed out after ${timeoutMillis}ms`);
  }
}

/** Bounds the wait, not the work: `promise` goes on after a time-out, and what becomes of it is ignored. */
export async function promiseWithTimeout<T>(
  promise: Promise<T>,
  timeoutMillis: number,
  description: string,
  timeoutType = 'vorn timeout',
  logOnTimeout = true,
  errorLog: (message: string) => void = message => console.error(message),
): Promise<T> {
  const timeout = new TimeoutError(timeoutMillis, description, timeoutType);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(timeout), timeoutMillis);
    // Node would otherwise stay alive for it; a page's timer is a plain number.
    (timer as { unref?: () => void }).unref?.();
  });
  try {
    return await Promise.race([promise, end]);
  } catch (error) {
    const isOurs = error instanceof TimeoutError && error.message === timeout.message;
    if (isOurs && logOnTimeout) errorLog(timeout.message);
    throw error;
  } finally {
    clearTimeout(timer);
  }
}
