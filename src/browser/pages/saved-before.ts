import { longestBeforeSaveMs } from '../../execution/answers-to-step.ts';
import { getCurrentBrowser } from '../control/test-browser.ts';

/** What a page gives to its server sooner is its answer to what was done. */
const answeringMs = 500;

/** When somebody has last done what is recorded, in milliseconds since 1970. */
let lastDeedAt = 0;

export function noteDeed(at: number): void {
  lastDeedAt = at;
}

/** Where a page has saved by itself before somebody leaves it: a replay would be gone by then. */
export function savedBefore(leftAt = Date.now()): string | undefined {
  const [since, until] = [lastDeedAt, leftAt].map(at => at - performance.timeOrigin);
  return getCurrentBrowser()?.savedBetween(
    since! + answeringMs,
    Math.min(until!, since! + longestBeforeSaveMs),
  );
}
