/*
 * Turns a descriptor into a found or a failed result. Control runs from `find` through a loop over
 * selector variants to `findByDescriptor`, where elements are located, scored, split into valid
 * and invalid candidates and put in order. What must outlast a single attempt, such as the time
 * used, the strategies visited and the candidates tracked, is kept by the configuration, while the
 * object holds only settings, an id and a locator. The timeout flag travels along the whole way
 * and decides between a single look and waiting within the time that remains.
 */
import {
  type FindDescriptor,
  type OrdinalPreference,
  uuidV4,
  validateAndSortSelectorOverrides,
} from '../../model/page/index.ts';
import { type FindExecutionConfiguration, getFindContextNode } from '../action/execution-configuration.ts';
import { toFailedResult, toFoundResult } from '../action/find-results.ts';
import { withImplicitWait } from '../locate/decorators.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
  FindResultLogSeverity,
  FindResultLogType,
} from '../match/constants.ts';
import { XPATH_LOCATOR } from '../match/locator-details.ts';
import { FindLevel } from '../match/selector-variants.ts';
import { getNowInMillis, sleep } from '../selectors/clock.ts';
import type {
  ElementLocator,
  EvaluatedCandidates,
  FindResult,
  FindStrategy,
  LocatorDecorator,
  Matcher,
  ScoredCandidate,
  WeightedMatcher,
} from '../types.ts';
import {
  adjustWeightedMatchersByDifferentiationAndRelevance,
  choosePreferredFindCandidate,
  doesCandidateMeetRequirements,
  MOST_THAT_PLACE_COUNTS,
  scoreFindCandidates,
} from './candidate-scoring.ts';
import { withContextNode } from './context-node.ts';

/** After an attempt that kept the page busy. One that only waited needs no such pause. */
const longestPauseMs = 500;

/**
 * The road of one find: selector variants, located elements, scores, the best valid candidate. Subclasses change it
 * through the hooks. An object serves interleaved finds, so what belongs to a find stays in its arguments.
 */
export class BaseFindStrategy implements FindStrategy {
  /**
   * Made on first request and then kept, because the configuration records under it which
   * strategies have finished.
   */
  private instanceId: string | undefined;
  private xpathLocator: ElementLocator | undefined;
  /**
   * Upper limit for the points earned by place alone. With 100, matches worth 250 add 100 to the
   * score and leave 150 as `placeSurplus`. A subclass may set another limit.
   */
  protected readonly mostThatPlaceCounts: number = MOST_THAT_PLACE_COUNTS;

  /**
   * The wait timeout is a deadline in milliseconds, counted from the start of the whole find; 0 attempts mean no
   * limit. Each class hands its own name on: after minifying, a class no longer knows it.
   */
  constructor(
    protected waitTimeout = DEFAULT_WAIT_TIME,
    protected pollPeriod = DEFAULT_POLL_PERIOD,
    protected maxSelectorAttempts = 1,
    private strategyId = 'BaseFindStrategy',
  ) {}

  /**
   * Mind the order of arguments: the timeout flag comes third here, but second in the methods
   * below.
   */
  find(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout = true,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.findWithOverrides(descriptor, useTimeout, configuration, level);
  }

  /** Tries one selector variant after the other. Only the first may wait. */
  async findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    const { logger } = configuration;
    const variants = this.getOrderedFindDescriptorsToTry(descriptor);
    // Read once from the descriptor as it came in and then set on each variant, so that all
    // variants search in the same context.
    const contextNode = getFindContextNode(descriptor, configuration);
    logger.logTrace(this.strategyId, 'adaptive selectors to try:', variants.length);
    for (const [index, candidate] of variants.entries()) {
      const variant = withContextNode(candidate, contextNode);
      const mayWait = index === 0 && useTimeout;
      logger.logTrace(this.strategyId, 'selector:', variant.selector);
      logger.logTrace(this.strategyId, 'useTimeout:', mayWait);
      const result = await this.findByDescriptor(variant, mayWait, configuration, level);
      logger.logTrace(this.strategyId, result.success ? 'Element found' : 'Element not found');
      if (result.success) return result;
    }
    // Names the descriptor that was asked for, not the variant tried last.
    return toFailedResult(this.strategyId, descriptor);
  }

  async findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    // Comes before the description, so that a strategy that does not apply is neither announced to
    // the user nor marked as visited.
    if (!this.isApplicable(descriptor, configuration)) return toFailedResult(this.strategyId, descriptor);
    this.describeAttemptOnce(descriptor, configuration, level);
    const evaluated = await this.findValidCandidates(descriptor, useTimeout, configuration);
    const ordinal = this.getMatchOrdinalPreference(descriptor, configuration);
    return this.selectBestCandidate(descriptor, configuration, evaluated, ordinal);
  }

  /**
   * Polling brings the same selector here again and again; the visited mark in the configuration
   * keeps the user's log to one entry per selector and strategy.
   */
  private describeAttemptOnce(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    level: FindLevel,
  ): void {
    const selectorUuid = descriptor.selector.uuid ?? '';
    if (configuration.hasVisitedStrategy(selectorUuid, this.strategyId)) return;
    // Set before the text is known, so a strategy without a sentence is marked too and is not
    // asked again.
    configuration.addVisitedStrategy(selectorUuid, this.strategyId);
    const text = this.getFindLog(descriptor, level);
    if (text) {
      const { FindAttemptDescription } = FindResultLogType;
      configuration.logger.logWebUi(FindAttemptDescription, FindResultLogSeverity.Info, text);
    }
  }

  async findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // Asked again because this method is public and can be reached without `findByDescriptor`.
    if (!this.isApplicable(descriptor, configuration)) return this.createEmptyEvaluatedCandidates();
    const locator = this.getCompleteLocator(descriptor, configuration);
    if (!locator) return this.createEmptyEvaluatedCandidates();
    const matchers = this.getWeightedMatchers(descriptor, configuration);
    // Built anew for each call, since the wait depends on how much of the deadline is left at this
    // moment.
    const wait = this.getLocatorWaitDecorator(descriptor, configuration, useTimeout);
    return this.findValidCandidatesByLocator(descriptor, locator.decorate([wait]), matchers, configuration);
  }

  async findValidCandidatesByLocator(
    descriptor: FindDescriptor,
    locator: ElementLocator,
    weightedMatchers: WeightedMatcher[],
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // Has to precede `locate`, so that the tracker is already in place while elements are being
    // located.
    locator.setTracker(configuration.candidateTracker);
    const preferences = descriptor.configuration?.propertyPreferences;
    const located = await locator.locate(descriptor.selector, configuration.logger, preferences);
    if (located?.size) return this.evaluateCandidates(descriptor, located, weightedMatchers, configuration);
    // With nothing located, the minimum score is still worked out for the result. An override of
    // `getMinimumScore` must therefore cope with an empty list of scored candidates.
    return this.createEmptyEvaluatedCandidates(
      this.getMinimumScore(descriptor, configuration, weightedMatchers, []),
    );
  }

  /**
   * Works on one set of located elements without waiting. The adjusted weights serve the scoring
   * only; the minimum score is derived from the weights as they were handed in.
   */
  evaluateCandidates(
    descriptor: FindDescriptor,
    located: Iterable<Element>,
    weightedMatchers: WeightedMatcher[],
    configuration: FindExecutionConfiguration,
  ): EvaluatedCandidates {
    const candidates = this.initializeFindCandidates(located, descriptor, configuration);
    const adjusted = this.adjustWeightedMatchers(descriptor, weightedMatchers, candidates);
    const scored = scoreFindCandidates(descriptor, candidates, adjusted, this.mostThatPlaceCounts);
    const minimumScore = this.getMinimumScore(descriptor, configuration, weightedMatchers, scored);
    const requiredMatchers = this.getRequiredMatchers(descriptor, scored);
    const evaluated = this.createEmptyEvaluatedCandidates(minimumScore);
    for (const candidate of scored) {
      // The limit itself is enough: with a minimum of 60, a score of 60 is valid and 59 is not. A
      // minimum of 0 or less skips the comparison, but the required matchers still apply.
      const isValid =
        this.isValidCandidate(descriptor, candidate, requiredMatchers) &&
        (minimumScore <= 0 || candidate.score >= minimumScore);
      (isValid ? evaluated.validCandidates : evaluated.invalidCandidates).push(candidate);
    }
    return evaluated;
  }

  /** Attempts until one will do or the strategy's time is over; a single one where nobody may wait. */
  protected async repeatAttempt<Outcome>(
    attempt: () => Promise<Outcome>,
    willDo: (outcome: Outcome) => boolean,
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<Outcome> {
    for (;;) {
      const start = getNowInMillis();
      const outcome = await attempt();
      // The last outcome is returned even if it will not do, so the caller has to check it. An
      // error thrown by the attempt ends the loop.
      if (!useTimeout || willDo(outcome)) return outcome;
      // Looked up after the attempt, so at least one attempt is made even when the deadline has
      // already passed.
      const remainingMs = this.getRemainingWaitTime(descriptor, configuration);
      if (remainingMs <= 0) return outcome;
      // The page has work of its own.
      const tookMs = Math.min(getNowInMillis() - start, longestPauseMs, remainingMs);
      // Rests about as long as the attempt took, but no less than the poll period. With a period
      // of 200 and plenty of time left, an attempt of 350 ms is followed by 350 ms of rest, one of
      // 50 ms by 200, one of 900 ms by 500.
      await sleep(Math.max(this.pollPeriod, tookMs));
    }
  }

  /**
   * The arrays must be new on each call: `evaluateCandidates` pushes into them, and the final
   * choice reorders the valid ones in place.
   */
  createEmptyEvaluatedCandidates(minimumScore = 0): EvaluatedCandidates {
    return { validCandidates: [], invalidCandidates: [], minimumScore, targetFindStrategy: this };
  }

  /** Accepted overrides, newest first, then the descriptor's own selector, as far as the attempt limit goes. */
  getOrderedFindDescriptorsToTry(descriptor: FindDescriptor): FindDescriptor[] {
    const overrides = validateAndSortSelectorOverrides(descriptor.overrides ?? []);
    // The override's selector must come after the spread to replace the descriptor's own, which
    // stays available as `originalSelector`.
    const variants = overrides.map<FindDescriptor>(({ selector, selector_variant_id }) => ({
      ...descriptor,
      originalSelector: descriptor.selector,
      selector,
      ...(selector_variant_id !== undefined && { selectorVariantId: selector_variant_id }),
    }));
    const ownId = descriptor.selectorVariantId ?? descriptor.selector.uuid;
    variants.push({ ...descriptor, ...(ownId !== undefined && { selectorVariantId: ownId }) });
    // With two overrides there are three variants. A limit of 1, the default, leaves only the
    // newest override, and the descriptor's own selector is not tried; a limit of 0 or 3 keeps all
    // three.
    return this.maxSelectorAttempts === 0 ? variants : variants.slice(0, this.maxSelectorAttempts);
  }

  isApplicable(_descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return true;
  }

  /**
   * Needs both time and unfinished work. With a timeout of 5000 and 5000 ms used, nothing remains
   * and the strategy is inactive, whether it has finished or not.
   */
  isActive(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    const remaining = this.getWaitTimeout(descriptor, configuration) - configuration.waitTimeUsedMs();
    return remaining > 0 && !configuration.getStrategyHasFinished(this.getInstanceId(), descriptor);
  }

  getStrategyId(): string {
    return this.strategyId;
  }

  /**
   * Tells apart two objects that share a strategy id. Finishing is recorded per object, visits per
   * strategy id.
   */
  getInstanceId(): string {
    this.instanceId ??= uuidV4();
    return this.instanceId;
  }

  /**
   * Reaches finds already under way too, because the remaining time is worked out from this field
   * whenever it is asked for.
   */
  setWaitTimeout(waitTimeoutMs: number): this {
    this.waitTimeout = waitTimeoutMs;
    return this;
  }

  setPollPeriod(pollPeriodMs: number): this {
    this.pollPeriod = pollPeriodMs;
    return this;
  }

  setMaxSelectorAttempts(maxSelectorAttempts: number): this {
    this.maxSelectorAttempts = maxSelectorAttempts;
    return this;
  }

  /**
   * Later results, traces and visited marks carry the new id, so a selector already described
   * under the old one can be described again.
   */
  setStrategyId(strategyId: string): this {
    this.strategyId = strategyId;
    return this;
  }

  // What the strategies made of this one say

  /** Absent when the strategy has nothing to locate with. */
  getCompleteLocator(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
  ): ElementLocator | undefined {
    this.xpathLocator ??= XPATH_LOCATOR.copy();
    return this.xpathLocator;
  }

  /**
   * With no matchers, every candidate scores 0. Under the other defaults all located elements are
   * then valid, and the first in document order wins.
   */
  getWeightedMatchers(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
  ): WeightedMatcher[] {
    return [];
  }

  /** What every valid candidate has to match. Asked once for all scored candidates of a poll. */
  getRequiredMatchers(_descriptor: FindDescriptor, _scored: ScoredCandidate[]): Matcher[] {
    return [];
  }

  /** The weights are those of the table, before any adjustment. 0 admits every score. */
  getMinimumScore(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
    _weightedMatchers: WeightedMatcher[],
    _scored: ScoredCandidate[],
  ): number {
    return 0;
  }

  /**
   * Undefined leaves the choice to the score. With position 2 and `ascending` false, the last but
   * one valid candidate in the document is taken, whatever its score.
   */
  getMatchOrdinalPreference(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
  ): OrdinalPreference | undefined {
    return undefined;
  }

  /**
   * Runs before scoring, so an override must not rely on the scores of the candidates it is given.
   */
  adjustWeightedMatchers(
    descriptor: FindDescriptor,
    weightedMatchers: WeightedMatcher[],
    candidates: ScoredCandidate[],
  ): WeightedMatcher[] {
    return adjustWeightedMatchersByDifferentiationAndRelevance(descriptor, weightedMatchers, candidates);
  }

  /**
   * Both `isActive` and `getRemainingWaitTime` ask here, so an override changes the deadline for
   * both alike.
   */
  getWaitTimeout(_descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): number {
    return this.waitTimeout;
  }

  getRemainingWaitTime(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): number {
    return configuration.waitTimeRemainingMs(this.getWaitTimeout(descriptor, configuration));
  }

  getLocatorWaitDecorator(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout = true,
  ): LocatorDecorator {
    if (!useTimeout) return withImplicitWait(0);
    return withImplicitWait(this.getRemainingWaitTime(descriptor, configuration), this.pollPeriod);
  }

  /**
   * An empty list of required matchers accepts the candidate; the score is compared by the caller.
   */
  isValidCandidate(
    descriptor: FindDescriptor,
    candidate: ScoredCandidate,
    requiredMatchers: Matcher[],
  ): boolean {
    return doesCandidateMeetRequirements(candidate, descriptor, requiredMatchers);
  }

  selectBestCandidate(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    evaluated: EvaluatedCandidates,
    ordinal?: OrdinalPreference,
  ): FindResult {
    // Must come before the result is built, because it sorts `validCandidates` in place and the
    // result is given that same list. A wanted position beyond the end, say 4 among 3 valid
    // candidates, yields nothing, and the find fails.
    const chosen = choosePreferredFindCandidate(evaluated.validCandidates, ordinal);
    if (!chosen) return toFailedResult(this.strategyId, descriptor);
    return toFoundResult(this.strategyId, descriptor, evaluated, chosen, configuration);
  }

  initializeFindCandidates(
    located: Iterable<Element>,
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): ScoredCandidate[] {
    return configuration.candidateTracker.getAndTrackCandidates(located, descriptor, this);
  }

  /** The sentence that tells the user what the strategy looks for; none by default. */
  getFindLog(_descriptor: FindDescriptor, _level: FindLevel): string | undefined {
    return undefined;
  }
}
