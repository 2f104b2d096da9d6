import { isDisplayed, isExpectedToBeInvisible } from '../../model/page/dom/index.ts';
import {
  DEFAULT_LOCATOR_TIMEOUT_MILLIS,
  DEFAULT_MAX_LOCATOR_RESULTS,
  DEFAULT_POLL_PERIOD,
  MODEL_HEAL_MAX_LOCATOR_RESULTS,
} from '../match/constants.ts';
import { lookAgain } from '../recognition/latest.ts';
import { getNowInMillis, sleep } from '../selectors/clock.ts';
import type { CandidateSet, ElementLocator, LocatorDecorator, ResultSetConstraint } from '../types.ts';

const VISIBILITY_FILTER_KEY = 'visibility';
const RESULT_SET_SIZE_LIMIT_CONSTRAINT_KEY = 'sizeLimit';

/** The pause while less than a whole poll period remains: the page has to get on between two attempts. */
const lastAttemptsPeriodMs = 10;

/** Which located elements count, and how many there may be. More than the maximum is as good as none. */
export function withElementConstraints(
  visibleOnly: boolean,
  maxResults?: number,
  inPlace = true,
): LocatorDecorator {
  return given => {
    const locator = target(given, inPlace);
    if (visibleOnly) locator.addElementFilter(VISIBILITY_FILTER_KEY, isUsable);
    else locator.removeElementFilter(VISIBILITY_FILTER_KEY);
    if (maxResults)
      locator.addResultSetConstraint(RESULT_SET_SIZE_LIMIT_CONSTRAINT_KEY, sizeLimit(maxResults));
    else locator.removeResultSetConstraint(RESULT_SET_SIZE_LIMIT_CONSTRAINT_KEY);
    return locator;
  };
}

/** Tries until something is located, at least once. */
export function withImplicitWait(
  timeoutMs: number,
  pollPeriodMs = DEFAULT_POLL_PERIOD,
  inPlace = true,
): LocatorDecorator {
  return given => target(given, inPlace).setWait(attempt => poll(attempt, timeoutMs, pollPeriodMs));
}

/** Tries until the same elements have been located for long enough. */
export function withStabilityWait(
  minimumStableMs: number,
  timeoutMs: number,
  pollPeriodMs = DEFAULT_POLL_PERIOD,
  inPlace = true,
): LocatorDecorator {
  return given =>
    target(given, inPlace).setWait(attempt => {
      let stable: { candidates: CandidateSet; since: number } | undefined;
      const stableAttempt = () => {
        const candidates = attempt();
        if (!candidates?.size) {
          stable = undefined;
        } else if (!stable || !hasSameElements(stable.candidates, candidates)) {
          stable = { candidates, since: getNowInMillis() };
        } else if (getNowInMillis() - stable.since >= minimumStableMs) {
          return candidates;
        }
        return undefined;
      };
      return poll(stableAttempt, timeoutMs, pollPeriodMs);
    });
}

async function poll(
  attempt: () => CandidateSet | undefined,
  timeoutMs: number,
  pollPeriodMs: number,
): Promise<CandidateSet | undefined> {
  const deadline = getNowInMillis() + timeoutMs;
  for (;;) {
    const start = getNowInMillis();
    const candidates = attempt();
    if (candidates?.size) return candidates;
    const remainingMs = deadline - getNowInMillis();
    if (remainingMs > 0) {
      const pauseMs = remainingMs > pollPeriodMs ? pollPeriodMs : lastAttemptsPeriodMs;
      await sleep(Math.min(Math.max(pauseMs, getNowInMillis() - start), remainingMs));
      await lookAgain();
    }
    if (getNowInMillis() >= deadline) return undefined;
  }
}

function target(locator: ElementLocator, inPlace: boolean): ElementLocator {
  return inPlace ? locator : locator.copy();
}

function isUsable(element: Element): boolean {
  return isDisplayed(element) || isExpectedToBeInvisible(element);
}

function sizeLimit(maxResults: number): ResultSetConstraint {
  const limit: ResultSetConstraint = candidates =>
    candidates && candidates.size <= maxResults ? candidates : new Set();
  return Object.assign(limit, { maxResults });
}

function hasSameElements(a: CandidateSet, b: CandidateSet): boolean {
  return a.size === b.size && [...a].every(element => b.has(element));
}

export const BASE_DECORATOR = withElementConstraints(true, DEFAULT_MAX_LOCATOR_RESULTS);
export const INVISIBLE_DECORATOR = withElementConstraints(false, DEFAULT_MAX_LOCATOR_RESULTS);
export const MODEL_HEAL_DECORATOR = withElementConstraints(false, MODEL_HEAL_MAX_LOCATOR_RESULTS);
export const FINDABILITY_CONSTRAINTS_DECORATOR = withElementConstraints(true, 30);
export const RESTRICTED_CONSTRAINTS_DECORATOR = withElementConstraints(true, 5);
export const DEFAULT_DECORATORS: readonly LocatorDecorator[] = [
  BASE_DECORATOR,
  withImplicitWait(DEFAULT_LOCATOR_TIMEOUT_MILLIS),
];
