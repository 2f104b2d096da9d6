/*
 * Builds the trees of strategies that a find runs through, one for replayed steps, one for
 * repeated elements and one for local runs. In each, sequences order the ways of finding an
 * element, and a strategy around them applies them to ancestors and target. The local tree
 * contains the one for repeated elements, and hands over to the replay tree where shadow parents
 * are recorded. Nothing is searched here: the functions only compute deadlines and wire up
 * strategies, so the order of the members and their budgets are what a change affects.
 */
import { type FindDescriptor, getWaitUntilTimeoutMs } from '../../model/page/index.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  MAX_SELECTORS_HEAL,
  MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS,
  WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND,
} from '../match/constants.ts';
import { AdvancedAutoHealFindStrategy } from '../strategies/advanced-auto-heal-find-strategy.ts';
import { AncestorAndTargetFindStrategy } from '../strategies/ancestor-and-target-find-strategy.ts';
import { AncestorAndTargetLegacyFindStrategy } from '../strategies/ancestor-and-target-legacy-find-strategy.ts';
import { ModelConsistentFindStrategy, ModelExactFindStrategy } from '../strategies/model-find-strategies.ts';
import { PlaceInRowFindStrategy } from '../strategies/place-in-row-find-strategy.ts';
import { SequentialFindStrategy } from '../strategies/sequential-find-strategy.ts';
import { ShadowedAncestorAndTargetFindStrategy } from '../strategies/shadowed-ancestor-and-target-find-strategy.ts';
import { findUnchanged } from '../strategies/unchanged-element.ts';
import type { FindStrategy } from '../types.ts';
import {
  createEeOverriddenRemainderStrategy,
  createEeOverriddenStabilityStrategy,
  createFindSummaryStrategy,
  createHealFallbackStrategy,
  createHealStrategy,
  createModelHealStrategy,
  createRepeatedElementStrategy,
  createWaitUntilStrategy,
} from './strategy-factories.ts';

// Times are milliseconds. The deadlines of a sequence's members form the phases of a find. A tree is built for one
// descriptor: its budgets follow from how long the user wants to wait.

const DEFAULT_TIMEOUT = 30_000;
/**
 * Applies where createEeRepeatedStrategy gets no timeout; the local tree passes its own on, 30,000
 * unless told otherwise.
 */
const DEFAULT_REPEATED_TIMEOUT = 60_000;

/** The tree of a replayed step. */
export function createUnifiedExecutionStrategy(
  timeout = DEFAULT_TIMEOUT,
  findDescriptor?: FindDescriptor,
  advanced = false,
): AncestorAndTargetFindStrategy {
  const waitUntil = findDescriptor && getWaitUntilTimeoutMs(findDescriptor);
  // Keeps a margin after the user's wait, so that later phases still get a turn. A wait of 60,000
  // with a timeout of 30,000 gives 70,000; a wait of 1,000 leaves the 30,000 as it is. Without a
  // descriptor the wait counts as 0.
  const total = Math.ceil(Math.max(timeout, (waitUntil ?? 0) + MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS));
  const stable = DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME;
  // The advanced tree has a single strategy in place of the whole sequence, so none of the phases
  // listed below runs in it.
  const chain: FindStrategy = advanced
    ? new AdvancedAutoHealFindStrategy(total).setMaxSelectorAttempts(MAX_SELECTORS_HEAL)
    : new SequentialFindStrategy([
        new PlaceInRowFindStrategy(total),
        createRepeatedElementStrategy(waitUntil, stable),
        createWaitUntilStrategy(waitUntil),
        new ModelExactFindStrategy(),
        new ModelConsistentFindStrategy(),
        createModelHealStrategy(total, stable),
      ]);
  // This comes before the choice of the ordinary tree, so a descriptor with shadow parents gets no
  // findUnchanged, advanced or not.
  if (findDescriptor?.shadowParents) {
    return new ShadowedAncestorAndTargetFindStrategy(chain, chain, chain, total, DEFAULT_POLL_PERIOD);
  }
  // The same chain object fills all three roles; state kept in one of its members would be shared
  // between them.
  const strategy = new AncestorAndTargetFindStrategy(chain, chain, chain, total, DEFAULT_POLL_PERIOD, false);
  // The shortcut is attached to this one tree. The advanced tree goes without it, and so do the
  // trees of createEeRepeatedStrategy.
  return advanced ? strategy : Object.assign(strategy, { findUnchanged });
}

/**
 * Each budget is the larger of a share of the timeout and the user's wait, mostly with a part of
 * the margin on top. With 60,000 for both, this gives 60,000, 63,000, 66,000 and 70,000, so each
 * later phase ends after the one before. An undefined wait counts as 0.
 */
export function getTimeoutsForEeRepeatedStrategy(waitUntil = 0, timeout: number) {
  const beyond = MIN_TIMEOUT_BEYOND_WAIT_UNTIL_MS;
  // These are deadlines, not durations to be added up: the configuration subtracts the time used
  // since the find began. Without a wait, a timeout of 60,000 gives the summary 4,000, which is
  // over if the repeated phase has used up its 30,000.
  return {
    repeatOrIntendedDefaultWaitTimeMs: Math.max(Math.ceil(0.5 * timeout), Math.ceil(waitUntil)),
    findSummaryWaitTimeMs: Math.max(
      Math.min(WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND, Math.ceil(0.2 * timeout)),
      Math.ceil(waitUntil + 0.3 * beyond),
    ),
    healWaitTimeMs: Math.max(Math.ceil(0.8 * timeout), Math.ceil(waitUntil + 0.6 * beyond)),
    fullTimeoutMs: Math.max(timeout, Math.ceil(waitUntil + beyond)),
  };
}

/** For finds of repeated elements and those that wait for a value; it applies to no other. */
export function createEeRepeatedStrategy(
  timeout = DEFAULT_REPEATED_TIMEOUT,
  findDescriptor?: FindDescriptor,
  stable = DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  poll = DEFAULT_POLL_PERIOD,
): AncestorAndTargetFindStrategy {
  const waitUntil = findDescriptor && getWaitUntilTimeoutMs(findDescriptor);
  const waits = getTimeoutsForEeRepeatedStrategy(waitUntil, timeout);
  // The fallback comes last and shares its deadline with the whole tree, so it can use whatever
  // time the others leave.
  const chain = new SequentialFindStrategy([
    new PlaceInRowFindStrategy(waits.fullTimeoutMs),
    createRepeatedElementStrategy(waits.repeatOrIntendedDefaultWaitTimeMs, stable, poll),
    createWaitUntilStrategy(waits.repeatOrIntendedDefaultWaitTimeMs, 0, poll),
    createFindSummaryStrategy(waits.findSummaryWaitTimeMs, 0, poll),
    createHealStrategy(waits.healWaitTimeMs, stable, poll),
    createHealFallbackStrategy(waits.fullTimeoutMs),
  ]);
  return new AncestorAndTargetFindStrategy(chain, chain, chain, waits.fullTimeoutMs, poll, true);
}

/**
 * The tree of a local run. For hosts whose runs go by stored find summaries: this application runs a test with the tree
 * of a replay, so that both say the same of it.
 */
export function createLocalExecutionStrategy(
  timeout = DEFAULT_TIMEOUT,
  findDescriptor?: FindDescriptor,
  stable = DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  poll = DEFAULT_POLL_PERIOD,
): SequentialFindStrategy {
  // The sequence of one member only keeps the return type. The stability time and poll period of
  // the caller are not passed on here.
  if (findDescriptor?.shadowParents) {
    // The strategies below see nothing of shadow trees.
    return new SequentialFindStrategy([createUnifiedExecutionStrategy(timeout, findDescriptor)]);
  }
  // With the default timeout these are 6,000 and 24,000.
  const short = Math.ceil(0.2 * timeout);
  const long = Math.ceil(0.8 * timeout);
  const ancestor = new SequentialFindStrategy([
    createFindSummaryStrategy(short, 0, poll),
    createEeOverriddenStabilityStrategy(short, stable, poll),
    createHealStrategy(short, 0, poll),
    createHealFallbackStrategy(short, 0, poll),
  ]);
  // Differs from the ancestor's sequence in its second member, which covers the remainder and is
  // given no stability time.
  const descendant = new SequentialFindStrategy([
    createFindSummaryStrategy(short, 0, poll),
    createEeOverriddenRemainderStrategy(short, 0, poll),
    createHealStrategy(short, 0, poll),
    createHealFallbackStrategy(short, 0, poll),
  ]);
  // A lone target has no ancestor to narrow the search, and its later phases get more time: 24,000
  // to heal and the full 30,000 for the fallback, by default.
  const loneTarget = new SequentialFindStrategy([
    createFindSummaryStrategy(short, 0, poll),
    createEeOverriddenStabilityStrategy(short, stable, poll),
    createHealStrategy(long, 0, poll),
    createHealFallbackStrategy(timeout, 0, poll),
  ]);
  // The tree for repeated elements goes first, as it applies to no other finds; those are left to
  // the second member.
  return new SequentialFindStrategy([
    createEeRepeatedStrategy(timeout, findDescriptor, stable, poll),
    new AncestorAndTargetLegacyFindStrategy(ancestor, descendant, loneTarget, timeout, poll),
  ]);
}
