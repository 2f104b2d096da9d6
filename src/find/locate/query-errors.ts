import { FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import type { FindLog } from '../types.ts';

/** A query that the page rejects gives no verdict; other errors go on to the caller. */
export function withoutDomErrors<Result>(
  source: string,
  functionName: string,
  logger: FindLog,
  query: () => Result,
): Result | undefined {
  try {
    return query();
  } catch (error) {
    if (!(error instanceof DOMException)) throw error;
    const message = `DOMException caught in ${functionName} function. Error: ${error}`;
    logger.logInternal(source, FindResultLogType.Error, FindResultLogSeverity.Error, message);
    return undefined;
  }
}
