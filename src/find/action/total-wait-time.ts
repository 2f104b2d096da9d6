import {
  type FindDescriptor,
  findIsRepeatedElements,
  findIsWaitUntil,
  getWaitUntilTimeoutMs,
  isAutoHealAuthorized,
} from '../../model/page/index.ts';
import {
  DEFAULT_CONSISTENT_PHASE_TIMEOUT_MS,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS,
} from '../match/constants.ts';

/**
 * How long a find may take, in milliseconds. It goes on after the time that the user wants it to wait, to heal; where no
 * other element will do, only the strict phases have their turn.
 */
export function getTotalWaitTimeMs(descriptor: FindDescriptor, leastMs: number): number {
  const waitUntilMs = getWaitUntilTimeoutMs(descriptor);
  if (waitUntilMs === undefined) return leastMs;
  const isConfigured = findIsWaitUntil(descriptor) || findIsRepeatedElements(descriptor);
  if (isAutoHealAuthorized(descriptor) || !isConfigured) {
    return Math.max(waitUntilMs + MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS, leastMs);
  }
  const strictMs = Math.max(waitUntilMs, DEFAULT_CONSISTENT_PHASE_TIMEOUT_MS);
  return strictMs + DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME;
}
