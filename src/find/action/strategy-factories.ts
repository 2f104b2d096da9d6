import {
  BASE_DECORATOR,
  INVISIBLE_DECORATOR,
  MODEL_HEAL_DECORATOR,
  RESTRICTED_CONSTRAINTS_DECORATOR,
} from '../locate/decorators.ts';
import {
  CORE_LOCATORS_MATCH_MINIMUM_SCORE,
  DEFAULT_HEAL_WAIT_TIME,
  DEFAULT_POLL_PERIOD,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  DEFAULT_STABLE_CANDIDATES_WAIT_TIME,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_DEFAULT,
  MAX_SELECTORS_HEAL,
  MAX_SELECTORS_QUICK_FIND,
  WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND,
} from '../match/constants.ts';
import {
  CORE_WEIGHTED_LOCATORS,
  FULL_WEIGHTED_LOCATORS,
  MODEL_FULL_WEIGHTED_LOCATORS,
} from '../match/weight-tables.ts';
import { FindSummaryStrategy } from '../strategies/find-summary-strategy.ts';
import {
  REPEATED_ELEMENTS_DECORATOR,
  RepeatedElementFindStrategy,
} from '../strategies/repeated-element-find-strategy.ts';
import { SequentialFindStrategy } from '../strategies/sequential-find-strategy.ts';
import { WAIT_UNTIL_DECORATOR, WaitUntilFindStrategy } from '../strategies/wait-until-find-strategy.ts';
import { WeightedLocatorFindStrategy } from '../strategies/weighted-locator-find-strategy.ts';
import type { LocatorDecorator, WeightedLocator } from '../types.ts';

// Times are milliseconds. A wait is a deadline counted from the start of the find. Every call builds new strategies.

function createWeightedLocatorStrategy(
  wait = DEFAULT_WAIT_TIME,
  stable = 0,
  poll = DEFAULT_POLL_PERIOD,
  attempts = 1,
  minimumScore = 0,
  decorators: LocatorDecorator[] = [],
  table: readonly WeightedLocator[] = FULL_WEIGHTED_LOCATORS,
): WeightedLocatorFindStrategy {
  const strategy = new WeightedLocatorFindStrategy(table, minimumScore, wait, stable, poll, decorators);
  return strategy.setMaxSelectorAttempts(attempts);
}

interface Preset {
  table: readonly WeightedLocator[];
  wait?: number;
  stable?: number;
  attempts?: number;
  minimumScore?: number;
  decorators?: LocatorDecorator[];
}

/** The same strategy under other defaults. */
function preset(defaults: Preset) {
  return (
    wait = defaults.wait,
    stable = defaults.stable,
    poll = DEFAULT_POLL_PERIOD,
    attempts = defaults.attempts,
    minimumScore = defaults.minimumScore,
    decorators = defaults.decorators,
  ): WeightedLocatorFindStrategy =>
    createWeightedLocatorStrategy(wait, stable, poll, attempts, minimumScore, decorators, defaults.table);
}

export const createCoreLocatorsStrategy = preset({
  table: CORE_WEIGHTED_LOCATORS,
  minimumScore: CORE_LOCATORS_MATCH_MINIMUM_SCORE,
});

/** For hosts that put a search of their own together. */
export const createFullLocatorsStrategy = preset({ table: FULL_WEIGHTED_LOCATORS });

export const createHealStrategy = preset({
  table: FULL_WEIGHTED_LOCATORS,
  wait: DEFAULT_HEAL_WAIT_TIME,
  attempts: MAX_SELECTORS_HEAL,
  decorators: [BASE_DECORATOR],
});

export const createHealFallbackStrategy = preset({
  table: FULL_WEIGHTED_LOCATORS,
  wait: DEFAULT_HEAL_WAIT_TIME,
  attempts: MAX_SELECTORS_HEAL,
  decorators: [INVISIBLE_DECORATOR],
});

export const createModelHealStrategy: (wait?: number, stable?: number) => WeightedLocatorFindStrategy =
  preset({
    table: MODEL_FULL_WEIGHTED_LOCATORS,
    wait: DEFAULT_HEAL_WAIT_TIME,
    stable: DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
    attempts: MAX_SELECTORS_HEAL,
    decorators: [MODEL_HEAL_DECORATOR],
  });

/** For hosts that put a search of their own together. */
export const createEePropertyWeightedStrategy = createHealStrategy;

export const createEeOverriddenStabilityStrategy = preset({
  table: CORE_WEIGHTED_LOCATORS,
  wait: DEFAULT_STABLE_CANDIDATES_WAIT_TIME,
  stable: DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  minimumScore: CORE_LOCATORS_MATCH_MINIMUM_SCORE,
  decorators: [RESTRICTED_CONSTRAINTS_DECORATOR],
});

export const createEeOverriddenRemainderStrategy = preset({
  table: CORE_WEIGHTED_LOCATORS,
  attempts: MAX_SELECTORS_DEFAULT,
  minimumScore: CORE_LOCATORS_MATCH_MINIMUM_SCORE,
  decorators: [RESTRICTED_CONSTRAINTS_DECORATOR],
});

/**
 * First among elements that have settled, then without waiting for that.
 * For hosts that put a search of their own together.
 */
export function createEeOverriddenStrategy(
  wait = DEFAULT_WAIT_TIME,
  stable?: number,
  poll?: number,
  attempts?: number,
  minimumScore?: number,
  decorators?: LocatorDecorator[],
): SequentialFindStrategy {
  const stabilityWait = Math.ceil(wait / 3);
  return new SequentialFindStrategy([
    createEeOverriddenStabilityStrategy(stabilityWait, stable, poll, 1, minimumScore, decorators),
    createEeOverriddenRemainderStrategy(wait, 0, poll, attempts, minimumScore, decorators),
  ]);
}

export function createFindSummaryStrategy(
  wait = WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND,
  stable = 0,
  poll = DEFAULT_POLL_PERIOD,
  attempts = MAX_SELECTORS_QUICK_FIND,
): FindSummaryStrategy {
  return new FindSummaryStrategy(wait, stable, poll).setMaxSelectorAttempts(attempts);
}

/** The minimum score has no effect; it keeps the place that it has in the other factories. */
export function createWaitUntilStrategy(
  wait = DEFAULT_WAIT_TIME,
  stable = 0,
  poll = DEFAULT_POLL_PERIOD,
  attempts = MAX_SELECTORS_QUICK_FIND,
  _minimumScore = 0,
  decorators: LocatorDecorator[] = [WAIT_UNTIL_DECORATOR],
): WaitUntilFindStrategy {
  return new WaitUntilFindStrategy(wait, stable, poll, decorators).setMaxSelectorAttempts(attempts);
}

/** The minimum score has no effect; it keeps the place that it has in the other factories. */
export function createRepeatedElementStrategy(
  wait = DEFAULT_WAIT_TIME,
  stable = DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  poll = DEFAULT_POLL_PERIOD,
  attempts = MAX_SELECTORS_QUICK_FIND,
  _minimumScore = 0,
  decorators: LocatorDecorator[] = [REPEATED_ELEMENTS_DECORATOR],
): RepeatedElementFindStrategy {
  return new RepeatedElementFindStrategy(wait, stable, poll, decorators).setMaxSelectorAttempts(attempts);
}
