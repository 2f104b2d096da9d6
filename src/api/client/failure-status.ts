/** As browsers and systems say that nothing answers. */
const isUnanswered = /\bERR_[A-Z_]+|\bE(CONN|HOST|NET|PIPE|TIMED|NOTFOUND|AI_)\w*|^fetch failed$/;

/**
 * The status with which a request failed, whichever client has sent it: 0 when no answer came, 401 also without a
 * log-in. Nothing for a failure that is not one of a request.
 */
export function statusOf(failure: unknown): number | undefined {
  const { statusCode, status, response, message, code } = Object(failure) as Record<string, unknown>;
  const told = statusCode ?? status ?? (response as Response | undefined)?.status;
  if (typeof told === 'number') return told;
  return [message, code].some(text => typeof text === 'string' && isUnanswered.test(text)) ? 0 : undefined;
}

/** The service has no such record, or not any more. */
export const isMissing = (failure: unknown): boolean => statusOf(failure) === 404;

/** Somebody else has written the record since it was read. */
export const isConflict = (failure: unknown): boolean => statusOf(failure) === 412;

/** The service has understood the request and refuses it. */
export function isRefusal(failure: unknown): boolean {
  const status = statusOf(failure) ?? 0;
  return status >= 400 && status < 500;
}
