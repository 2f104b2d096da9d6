/*
 * Repeats a find with what an earlier find of the same selector recorded. The first stored summary
 * is tested for use; from it come the locators that gave exactly one candidate and the matchers
 * that were almost fully similar, both looked up by id in a table shared across the module.
 * Without a usable summary the search falls back to the recorded xpath or the tag, and a candidate
 * must then equal the recorded element in its identifying properties. The outcome is reported to
 * the execution configuration.
 */
import type { FindDescriptor } from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { FastLocator } from '../locate/composite-locators.ts';
import { BASE_DECORATOR } from '../locate/decorators.ts';
import {
  DEFAULT_POLL_PERIOD,
  MAX_SELECTORS_QUICK_FIND,
  WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND,
} from '../match/constants.ts';
import { XPATH_OR_TAG_LOCATOR } from '../match/locator-details.ts';
import * as create from '../match/locator-factories.ts';
import { areMatchedByHash } from '../match/matching.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import { IDENTIFYING_PROPERTIES } from '../match/selector-variants.ts';
import { sum } from '../selectors/numbers.ts';
import type {
  ElementLocator,
  EvaluatedCandidates,
  FindResult,
  Matcher,
  ScoredCandidate,
  WeightedMatcher,
} from '../types.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/** What an earlier find of the same selector learned, as the service keeps it. */
interface StoredFindSummary {
  find_strategy_id?: string;
  /** By locator id. */
  locators_candidate_count?: Record<string, number>;
  located_with_properties?: string[];
  /** By matcher id. */
  matcher_similarity?: Record<string, number>;
}

const strategyId = 'FindSummaryStrategy';
/** Strategies whose finds say nothing about which locators single the element out. */
const excludedStrategyIds = [strategyId, 'TagInChildrenFindOneStrategy', 'XpathFindStrategy'];
/**
 * Serves twice: as the least stored similarity for a matcher to be used, and as the share of the
 * full weight that a candidate has to reach.
 */
const leastSimilarity = 0.99;
const matcherWeight = 100;

const locatorCreators = [
  create.createIdLocator,
  create.createXpathLocator,
  create.createHrefLocator,
  create.createInputByLabelLocator,
  create.createShortTextAndTagTypeLocator,
  create.createLongTextAndTagTypeLocator,
  create.createNameAndTagTypeLocator,
  create.createAltAndTagTypeLocator,
  create.createClassNameAndTagTypeLocator,
  create.createForAttrAndTagTypeLocator,
  create.createFormAndTagTypeLocator,
  create.createInputElementTypeAndTagTypeLocator,
  create.createPlaceholderAndTagTypeLocator,
  create.createSrcAndTagTypeLocator,
  create.createValueAndTagTypeLocator,
  create.createNgShowAndTagTypeLocator,
  create.createAriaOwnsAndTagTypeLocator,
  create.createAriaLabelledbyAndTagTypeLocator,
  create.createNgClassAndTagTypeLocator,
  create.createAriaControlsAndTagTypeLocator,
  create.createTabindexAndTagTypeLocator,
  create.createRoleAndTagTypeLocator,
  create.createMaxlengthAndTagTypeLocator,
  create.createAutocompleteAndTagTypeLocator,
];

interface KnownLocators {
  locators: Map<string, ElementLocator>;
  matchers: Map<string, Matcher>;
}

/**
 * Built on first use and then shared by every instance of the strategy, so a change made to one of
 * these locators for one descriptor would show in all later finds.
 */
let known: KnownLocators | undefined;

/** By the ids under which summaries name them. */
function getKnownLocators(): KnownLocators {
  if (!known) {
    const locators = locatorCreators.map(creator => creator([BASE_DECORATOR]));
    known = {
      locators: new Map(locators.map(locator => [locator.getLocatorId(), locator])),
      matchers: new Map(locators.map(({ matcher }) => [matcher.getMatcherId(), matcher])),
    };
  }
  return known;
}

/** Looks only with the locators that singled the element out before, and accepts only what matched then. */
export class FindSummaryStrategy extends WeightedLocatorFindStrategy {
  private xpathOrTagLocator: ElementLocator | undefined;

  constructor(
    waitTimeout = WAIT_TIMEOUT_MS_MODERATELY_QUICK_FIND,
    stableCandidatesMinimumTimeMs = 0,
    pollPeriod = DEFAULT_POLL_PERIOD,
  ) {
    // The table is empty and the minimum score 0 because getCompleteLocator, getWeightedMatchers
    // and getMinimumScore work these out from the summary of each descriptor.
    super([], 0, waitTimeout, stableCandidatesMinimumTimeMs, pollPeriod, [], strategyId);
    this.setMaxSelectorAttempts(MAX_SELECTORS_QUICK_FIND);
  }

  override isApplicable(): boolean {
    // Holds even without a summary, since findValidCandidates then falls back to the xpath or the
    // tag.
    return true;
  }

  override async findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level?: FindLevel,
  ): Promise<FindResult> {
    const result = await super.findByDescriptor(descriptor, useTimeout, configuration, level);
    // Without a usable summary the candidates came from findByXpathOrTag, so the result is not
    // credited to the summaries.
    if (!this.getFindSummaries(descriptor).length) result.strategyId = 'XPathFindStrategy';
    return result;
  }

  override async findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    const findSummaries = this.getFindSummaries(descriptor);
    // The descriptor goes on with only the checked summary, because the locator and matcher
    // methods read the first entry without testing its strategy id.
    const evaluated = findSummaries.length
      ? await super.findValidCandidates({ ...descriptor, findSummaries }, useTimeout, configuration)
      : await this.findByXpathOrTag(descriptor, useTimeout, configuration);
    // Elements that were found but all refused count as a failure; finding no element at all does
    // not. So 0 valid and 3 invalid gives true, 0 and 0 gives false. A run with a summary reports
    // its finish either way, the fallback only when it failed.
    const hasFailed = !evaluated.validCandidates.length && evaluated.invalidCandidates.length > 0;
    if (hasFailed || findSummaries.length) {
      configuration.setStrategyHasFinished(this.getInstanceId(), descriptor, hasFailed);
    }
    return evaluated;
  }

  private findByXpathOrTag(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // Copied once per instance, while the wait decorator is made anew for each call because it
    // depends on the descriptor, the configuration and useTimeout.
    this.xpathOrTagLocator ??= XPATH_OR_TAG_LOCATOR.copy();
    const wait = this.getLocatorWaitDecorator(descriptor, configuration, useTimeout);
    const locator = this.xpathOrTagLocator.decorate([wait]);
    return this.findValidCandidatesByLocator(descriptor, locator, [], configuration);
  }

  /** The first summary when it is usable; later ones never count. */
  getFindSummaries({ findSummaries }: FindDescriptor): StoredFindSummary[] {
    return (findSummaries ?? [])
      .slice(0, 1)
      .filter(summary => this.findableWithFindSummaries(summary) && this.getUniqueLocators(summary).length);
  }

  findableWithFindSummaries({ find_strategy_id }: StoredFindSummary): boolean {
    return !!find_strategy_id && !excludedStrategyIds.includes(find_strategy_id);
  }

  /**
   * A locator counts when it gave exactly 1 candidate and each property it uses is among those the
   * element was located with. With a count of 1 for one id and 4 for another, only the first can
   * stay, and it goes too if one of its properties is not in the list. Ids unknown to the table
   * are passed over.
   */
  getUniqueLocators(summary: StoredFindSummary): ElementLocator[] {
    const locatedWith = new Set(summary.located_with_properties);
    return Object.entries(summary.locators_candidate_count ?? {}).flatMap(([id, count]) => {
      const locator = count === 1 ? getKnownLocators().locators.get(id) : undefined;
      const properties = locator?.getPropertiesUsed() ?? [];
      // The length check is needed because every is true for an empty list, which would let a
      // locator without properties through.
      const isUnique = properties.length > 0 && properties.every(property => locatedWith.has(property));
      return locator && isUnique ? [locator] : [];
    });
  }

  override getCompleteLocator({ findSummaries }: FindDescriptor): ElementLocator | undefined {
    const locators = findSummaries?.[0] ? this.getUniqueLocators(findSummaries[0]) : [];
    return locators.length ? new FastLocator(locators) : undefined;
  }

  override getWeightedMatchers({ findSummaries }: FindDescriptor): WeightedMatcher[] {
    const similarities: [string, number][] = Object.entries(findSummaries?.[0]?.matcher_similarity ?? {});
    // A matcher stored at 0.995 is used and one at 0.98 is not; those used weigh the same 100,
    // whatever their similarity.
    return similarities.flatMap(([id, similarity]) => {
      const matcher = similarity >= leastSimilarity ? getKnownLocators().matchers.get(id) : undefined;
      return matcher ? [{ matcher, weight: matcherWeight }] : [];
    });
  }

  override getMinimumScore(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
    weightedMatchers: WeightedMatcher[],
  ): number {
    // With three matchers of weight 100 this asks for 297 of 300 points. With none it comes to 0,
    // and isValidCandidate has to do the refusing.
    return leastSimilarity * sum(weightedMatchers.map(({ weight }) => weight));
  }

  /** Without a matcher to score by, only the recorded element itself will do. */
  override isValidCandidate(
    descriptor: FindDescriptor,
    candidate: ScoredCandidate,
    requiredMatchers: Matcher[],
  ): boolean {
    if (!super.isValidCandidate(descriptor, candidate, requiredMatchers)) return false;
    // Both tests are needed: a summary can be usable for locating and still name no matcher that
    // was similar enough.
    const isScored =
      this.getFindSummaries(descriptor).length > 0 && this.getWeightedMatchers(descriptor).length > 0;
    return isScored || areMatchedByHash(descriptor.selector, candidate.attributes, IDENTIFYING_PROPERTIES);
  }
}
