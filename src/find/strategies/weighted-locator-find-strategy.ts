/*
 * Turns a weight table into a way of finding one element on a page. A descriptor is first reduced
 * to the rows that have a value for it, and that choice is kept for as long as the descriptor
 * lives. From it come the locators that propose elements and the matchers that score them. A
 * locator for the whole page joins them, unless the descriptor is for an ancestor or has an
 * auxiliary with an ordinal preference. The overrides plug these parts into the base class, whose
 * evaluation then passes through a filter for strangers unless the required matchers already are
 * proof.
 */
import { descriptorHasOrdinalPreference, type FindDescriptor } from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { CompleteLocator } from '../locate/composite-locators.ts';
import { BASE_DECORATOR, withImplicitWait, withStabilityWait } from '../locate/decorators.ts';
import { RecognitionLocator } from '../locate/recognition-locator.ts';
import {
  DEFAULT_HEAL_WAIT_TIME,
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_HEAL,
} from '../match/constants.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import { FULL_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { recogniseInSlices } from '../recognition/latest.ts';
import { humanizeSelector } from '../selectors/index.ts';
import type {
  ElementLocator,
  EvaluatedCandidates,
  LocatorDecorator,
  ScoredCandidate,
  WeightedConfiguration,
  WeightedLocator,
  WeightedMatcher,
} from '../types.ts';
import { BaseFindStrategy } from './base-find-strategy.ts';
import { initializeWeightedMatchers } from './candidate-scoring.ts';
import { withoutStrangers } from './recorded-element.ts';
import { WeightedLocators } from './weighted-configuration.ts';

/**
 * This id is both the default of the constructor and the switch in getFindLog, so a strategy built
 * without an id of its own also gets the healing message.
 */
const PROPERTY_WEIGHTED_FIND_ONE_STRATEGY_ID = 'PropertyWeightedFindOneStrategy';

/** Finds with a weight table: its locators propose elements, its matchers score them. */
export class WeightedLocatorFindStrategy extends BaseFindStrategy {
  /**
   * Holds one locator per table row and shares it between all descriptors of this strategy, so a
   * locator must not depend on the descriptor that first asked for it.
   */
  private readonly weightedLocators: WeightedLocators;
  /** Every attempt has a descriptor of its own, and asks several times. */
  private readonly weightedConfigurations = new WeakMap<FindDescriptor, WeightedConfiguration>();
  /**
   * Stays undefined until a descriptor first looks at the whole page, then serves all later ones.
   */
  private recognitionLocator: ElementLocator | undefined;

  /** With a stable time, located elements count only after they have stayed the same for so long. */
  constructor(
    table: readonly WeightedLocator[],
    protected readonly matchMinimumScore = 0,
    waitTimeout = DEFAULT_WAIT_TIME,
    protected readonly stableCandidatesMinimumTimeMs = 0,
    pollPeriod = DEFAULT_POLL_PERIOD,
    decorators: LocatorDecorator[] = [],
    strategyId = PROPERTY_WEIGHTED_FIND_ONE_STRATEGY_ID,
    limitByTag = true,
  ) {
    super(waitTimeout, pollPeriod, 1, strategyId);
    // Only stores the table. A row's locatorCreator runs when a descriptor first has a value for
    // that row.
    this.weightedLocators = new WeightedLocators(table, decorators, limitByTag);
  }

  /**
   * Counts only the locators of the table. A descriptor whose rows can all only match is therefore
   * not applicable, although getLocatorsToAsk would still offer the recognition locator for it.
   */
  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return this.getUsableLocators(descriptor).length > 0;
  }

  /**
   * The cache goes by the identity of the descriptor. Rows are chosen at the first call, so a
   * value added to the same descriptor's selector later brings in no new row; a fresh descriptor
   * object does.
   */
  protected getWeightedConfiguration(descriptor: FindDescriptor): WeightedConfiguration {
    let configuration = this.weightedConfigurations.get(descriptor);
    if (!configuration) {
      configuration = this.weightedLocators.configurationFor(descriptor);
      this.weightedConfigurations.set(descriptor, configuration);
    }
    return configuration;
  }

  /**
   * Rows pass two tests before they locate: they need a value and must not be marked canOnlyMatch,
   * which the cached configuration settles, and their locator must accept the selector, which is
   * asked anew at each call.
   */
  protected getUsableLocators(descriptor: FindDescriptor): ElementLocator[] {
    const { selector, configuration } = descriptor;
    return this.getWeightedConfiguration(descriptor).locators.filter(locator =>
      locator.canLocateBy(selector, configuration?.propertyPreferences),
    );
  }

  /** What the locators do not find by any single value may still be the element, unless another row is meant. */
  protected getLocatorsToAsk(descriptor: FindDescriptor): ElementLocator[] {
    const locators = this.getUsableLocators(descriptor);
    if (!this.looksAtWholePage(descriptor)) return locators;
    this.recognitionLocator ??= new RecognitionLocator();
    // The recognition locator stands behind those of the table, in a new array, so the cached
    // configuration keeps only table locators.
    return [...locators, this.recognitionLocator];
  }

  /**
   * Only the auxiliary descriptors are checked for an ordinal preference, not the descriptor
   * itself. Without auxiliaries the default empty list makes the second test pass, so a plain
   * descriptor that is no ancestor looks at the whole page.
   */
  protected looksAtWholePage({ isAncestor, auxiliaryDescriptors = [] }: FindDescriptor): boolean {
    return !isAncestor && !auxiliaryDescriptors.some(descriptorHasOrdinalPreference);
  }

  /** A large page goes on with its work meanwhile. What follows is answered by the same look. */
  override async findValidCandidatesByLocator(
    descriptor: FindDescriptor,
    locator: ElementLocator,
    weightedMatchers: WeightedMatcher[],
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // This is the same condition by which getLocatorsToAsk adds the recognition locator. Keep both
    // on looksAtWholePage, or the sliced work is done for nothing or is not done beforehand. It
    // must be awaited before the base class starts to locate.
    if (this.looksAtWholePage(descriptor)) await recogniseInSlices(descriptor.selector);
    return super.findValidCandidatesByLocator(descriptor, locator, weightedMatchers, configuration);
  }

  override getCompleteLocator(
    descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
  ): ElementLocator | undefined {
    const locators = this.getLocatorsToAsk(descriptor);
    // The result is undefined only if the whole page is not looked at and no table locator is
    // usable, since otherwise the recognition locator is always in the list.
    return locators.length ? new CompleteLocator(locators, false) : undefined;
  }

  override evaluateCandidates(
    descriptor: FindDescriptor,
    located: Iterable<Element>,
    weightedMatchers: WeightedMatcher[],
    configuration: FindExecutionConfiguration,
  ): EvaluatedCandidates {
    const evaluated = super.evaluateCandidates(descriptor, located, weightedMatchers, configuration);
    // The filter needs the evaluated result, because isProof judges by it. With the isProof of
    // this class it runs each time; a subclass that answers true gets the base evaluation
    // unchanged.
    return this.isProof(descriptor, evaluated) ? evaluated : withoutStrangers(descriptor, evaluated);
  }

  /** Whether the required matchers leave no doubt. */
  protected isProof(_descriptor: FindDescriptor, _evaluated: EvaluatedCandidates): boolean {
    // The cautious default: nothing counts as proof until a subclass says so.
    return false;
  }

  /**
   * Unlike the locators, the matchers include the rows marked canOnlyMatch. Weights are looked up
   * by matcher id, so if two rows had matchers of one id, the weight of the later row would hold
   * for both.
   */
  override getWeightedMatchers(
    descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
  ): WeightedMatcher[] {
    const { selector, configuration } = descriptor;
    const { matchers, matcherWeights } = this.getWeightedConfiguration(descriptor);
    const usable = matchers.filter(matcher =>
      matcher.canMatchBy(selector, configuration?.propertyPreferences),
    );
    return initializeWeightedMatchers(usable, matcherWeights);
  }

  /**
   * Chooses how long locating may wait, from the time this search still has left and not from the
   * full timeout.
   */
  override getLocatorWaitDecorator(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout = true,
  ): LocatorDecorator {
    if (!useTimeout) return withImplicitWait(0);
    const remaining = this.getRemainingWaitTime(descriptor, configuration);
    const stableTime = this.stableCandidatesMinimumTimeMs;
    // The stability wait is chosen only if the stable time and one more poll fit into what is
    // left. With a stable time of 500 and a poll period of 100, 601 remaining is enough and 600 is
    // not. Otherwise the rest of the time goes into the implicit wait, which asks for no
    // stability.
    if (stableTime > 0 && remaining > stableTime + this.pollPeriod) {
      return withStabilityWait(stableTime, remaining, this.pollPeriod);
    }
    return withImplicitWait(remaining, this.pollPeriod);
  }

  override getMinimumScore(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
    _weightedMatchers: WeightedMatcher[],
    _scored: ScoredCandidate[],
  ): number {
    // One fixed limit for the strategy, whatever the matchers and scores are. A subclass can
    // override this to derive it from them.
    return this.matchMinimumScore;
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string | undefined {
    // Strategies with another id have no message here. The comparison is by id and not by class,
    // so renaming the id of a subclass silences it.
    if (this.getStrategyId() !== PROPERTY_WEIGHTED_FIND_ONE_STRATEGY_ID) return undefined;
    const element = humanizeSelector(descriptor, level);
    return `Looking for ${element} as a potential auto-heal with the closest match to model vorn has learned`;
  }
}

/** Heals over the full table. */
export class PropertyWeightedFindOneStrategy extends WeightedLocatorFindStrategy {
  constructor() {
    // With a stable time of 0 the stability wait is never chosen for healing. Id and tag limit
    // keep their defaults, and the default id is what makes getFindLog answer.
    super(FULL_WEIGHTED_LOCATORS, 0, DEFAULT_HEAL_WAIT_TIME, 0, DEFAULT_POLL_PERIOD, [BASE_DECORATOR]);
    this.setMaxSelectorAttempts(MAX_SELECTORS_HEAL);
  }
}
