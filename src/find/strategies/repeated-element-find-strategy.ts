import {
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  type ElementSelector,
  type FindDescriptor,
  type OrdinalPreference,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { withElementConstraints } from '../locate/decorators.ts';
import { IconLocator } from '../locate/icon-locator.ts';
import { ListedRowLocator } from '../locate/listed-row-locator.ts';
import { SiblingLocator } from '../locate/sibling-locator.ts';
import { BoundingBoxAlignmentMatcher, ConfiguredBoundingBoxAlignmentMatcher } from '../match/box-matchers.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_QUICK_FIND,
} from '../match/constants.ts';
import { BOUNDING_BOX_PROPERTIES } from '../match/selector-variants.ts';
import { sum } from '../selectors/numbers.ts';
import type {
  ElementLocator,
  EvaluatedCandidates,
  LocatorDecorator,
  Matcher,
  ScoredCandidate,
  WeightedMatcher,
} from '../types.ts';
import { doesCandidateMeetRequirements, getBestScoreCandidate } from './candidate-scoring.ts';
import { WaitUntilFindStrategy } from './wait-until-find-strategy.ts';

const MINIMUM_PERCENTAGE_OF_BEST_SCORE = 0.25;

/** However many there are: positions can be counted only in a group that was seen whole. */
export const REPEATED_ELEMENTS_DECORATOR = withElementConstraints(true);

/** Finds the n-th of a group of like elements: rows of a list, cells of a grid, cards. */
export class RepeatedElementFindStrategy extends WaitUntilFindStrategy {
  private readonly alignment = new BoundingBoxAlignmentMatcher();
  private iconLocator: ElementLocator | undefined;
  private siblingLocator: ElementLocator | undefined;
  private rowLocator: ElementLocator | undefined;
  /** Among like elements nothing but the place tells which one the others have to be in line with. */
  protected override readonly mostThatPlaceCounts = Number.POSITIVE_INFINITY;

  constructor(
    waitTimeout = DEFAULT_WAIT_TIME,
    stableCandidatesMinimumTimeMs = DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
    pollPeriod = DEFAULT_POLL_PERIOD,
    decorators: LocatorDecorator[] = [REPEATED_ELEMENTS_DECORATOR],
  ) {
    super(waitTimeout, stableCandidatesMinimumTimeMs, pollPeriod, decorators);
    this.setMaxSelectorAttempts(MAX_SELECTORS_QUICK_FIND).setStrategyId('RepeatedElementFindStrategy');
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return descriptorHasOrdinalPreference(descriptor) && this.getUsableLocators(descriptor).length > 0;
  }

  /**
   * Positions count only in a group that is seen whole, also where its elements share nothing but an icon. Of rows only
   * those count that hold a target, so all of a list may be asked.
   */
  protected override getLocatorsToAsk(descriptor: FindDescriptor): ElementLocator[] {
    if (descriptor.selector.row_of) {
      this.rowLocator ??= new ListedRowLocator().decorate(this.ownDecorators);
      return [this.rowLocator];
    }
    this.iconLocator ??= new IconLocator().decorate(this.ownDecorators);
    this.siblingLocator ??= new SiblingLocator().decorate(this.ownDecorators);
    const further = descriptor.isAncestor ? this.siblingLocator : this.iconLocator;
    return [...super.getLocatorsToAsk(descriptor), further];
  }

  protected override candidateSetIsValid(
    { validCandidates }: EvaluatedCandidates,
    { configuration }: FindDescriptor,
  ): boolean {
    return validCandidates.length >= (configuration?.ordinalPreference?.position || 1);
  }

  override getMatchOrdinalPreference(
    { configuration }: FindDescriptor,
    _configuration: FindExecutionConfiguration,
  ): OrdinalPreference | undefined {
    return configuration?.ordinalPreference;
  }

  /** Like elements share their values, so a shared value must not count for less. */
  override adjustWeightedMatchers(
    _descriptor: FindDescriptor,
    weightedMatchers: WeightedMatcher[],
    _candidates: ScoredCandidate[],
  ): WeightedMatcher[] {
    return weightedMatchers;
  }

  /** What only the best candidate has, such as its id and its place, no other element of the group can reach. */
  override getMinimumScore(
    { selector, configuration }: FindDescriptor,
    _configuration: FindExecutionConfiguration,
    weightedMatchers: WeightedMatcher[],
    scored: ScoredCandidate[],
  ): number {
    if (selector.row_of) return 0;
    const best = getBestScoreCandidate(scored);
    const others = scored.filter(candidate => candidate !== best);
    if (!best || !others.length) return 0;
    const preferences = configuration?.propertyPreferences;
    const sharedWeights = weightedMatchers
      .filter(({ matcher }) => matcher.areMatched(selector, best.attributes, preferences))
      .map(({ matcher, weight }) => {
        const alike = matcher.getMatchedCandidates(selector, others, preferences);
        return (weight * alike.length) / others.length;
      });
    return sum(sharedWeights) * MINIMUM_PERCENTAGE_OF_BEST_SCORE;
  }

  /** Besides the intended values: in line with the best candidate, or with one that is in line with it. */
  override getRequiredMatchers(descriptor: FindDescriptor, scored: ScoredCandidate[]): Matcher[] {
    const intended = descriptorHasIntendedProperties(descriptor)
      ? super.getRequiredMatchers(descriptor, scored)
      : [];
    // The rows of a list belong together wherever they stand.
    if (descriptor.selector.row_of) return intended;
    const group = scored.filter(candidate => doesCandidateMeetRequirements(candidate, descriptor, intended));
    const best = getBestScoreCandidate(group);
    if (!best) return intended;
    const anchor = this.getBboxFindDescriptor(descriptor, best);
    const aligned = new ConfiguredBoundingBoxAlignmentMatcher([anchor]);
    for (const candidate of group) {
      if (candidate !== best && this.alignment.areMatched(anchor.selector, candidate.attributes)) {
        aligned.addTargetDescriptor(this.getBboxFindDescriptor(descriptor, candidate));
      }
    }
    return [...intended, aligned];
  }

  /** The descriptor as if it had been recorded where the candidate is. */
  getBboxFindDescriptor(descriptor: FindDescriptor, { attributes }: ScoredCandidate): FindDescriptor {
    const selector: ElementSelector = { ...descriptor.selector };
    for (const key of BOUNDING_BOX_PROPERTIES) {
      const value = attributes[key];
      if (value === undefined) delete selector[key];
      else selector[key] = value;
    }
    return { ...descriptor, selector };
  }
}
