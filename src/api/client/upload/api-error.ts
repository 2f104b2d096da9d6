/*
 * Holds the limits and network codes by which `withRetries` decides whether to try again, the
 * error an upload fails with, and the credentials' way into a header.
 */
import { base64 } from '../request.ts';

export const RETRIES = 10;
export const NONRETRYABLE_REQUEST_TIMEOUT_MILLISECONDS = 5 * 60 * 1000;
/**
 * 50 minutes. `withRetries` adds the next pause to the time passed and gives up beyond this, but
 * does not cut short a request under way.
 */
export const MAX_TOTAL_RETRY_TIME_MILLISECONDS = NONRETRYABLE_REQUEST_TIMEOUT_MILLISECONDS * RETRIES;
export const MIN_RETRY_INTERVAL_MILLISECONDS = 1000;
export const MAX_RETRY_INTERVAL_MILLISECONDS = 10_000;

export const RETRYABLE_NETWORK_ERRORS: readonly string[] = [
  'EAI_AGAIN',
  'ECONNRESET',
  'ENOTFOUND',
  'ENETUNREACH',
  'ETIMEOUT',
  'ETIMEDOUT',
  'ECONNABORTED',
];

export class ApiError extends Error {
  override readonly name = 'ApiError';

  constructor(
    message: string,
    readonly statusCode?: number,
    override readonly cause?: unknown,
    readonly id: string = crypto.randomUUID(),
  ) {
    super(message);
  }
}

export type Authorization =
  { type: 'basic'; basic: string } | { type: 'bearer'; bearer: string } | { type: 'key'; key: string };

export function authorizationToHeaderValue(authorization: Authorization): string {
  switch (authorization.type) {
    case 'basic':
      return `Basic ${authorization.basic}`;
    case 'bearer':
      return `Bearer ${authorization.bearer}`;
    case 'key':
      // The key is the password of a user named `key`.
      return `Basic ${base64(`key:${authorization.key}`)}`;
    default:
      throw new Error(`Unknown authorization type[${(authorization as { type: unknown }).type}]`);
  }
}
