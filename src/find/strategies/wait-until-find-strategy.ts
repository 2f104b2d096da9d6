/*
 * Polls the page until at least one element has the property values that the user asked for. Each
 * attempt turns the wait condition into property preferences and hands that descriptor to the
 * parent's search, which calls back into the overrides here for locators, candidates and required
 * matchers. Properties that the weight table cannot locate get a locator or matcher of their own,
 * kept by key for later attempts. The time limit comes from the descriptor where it states one,
 * otherwise from the constructor.
 */
import { renderedText } from '../../model/page/dom/index.ts';
import {
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  descriptorHasWaitTimeout,
  type FindDescriptor,
  getWaitUntilTimeoutMs,
  isSimpleElementSelectorCommonKeys,
  MAX_SELECTOR_INNER_TEXT_LENGTH,
  mapWaitUntilToPropertyPreferences,
  PropertyComparator,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { withElementConstraints } from '../locate/decorators.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_QUICK_FIND,
  REPEATED_ELEMENTS_MAX_LOCATOR_RESULTS,
} from '../match/constants.ts';
import { ALL_LOCATOR_CREATORS, createOtherAttributeLocatorDetails } from '../match/locator-details.ts';
import { attributeLocatorFactory } from '../match/locator-factories.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import { FULL_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { humanizeConfiguredProperties, humanizeSelector } from '../selectors/index.ts';
import type {
  ElementLocator,
  EvaluatedCandidates,
  LocatorDecorator,
  Matcher,
  ScoredCandidate,
} from '../types.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

export const WAIT_UNTIL_DECORATOR = withElementConstraints(true, REPEATED_ELEMENTS_MAX_LOCATOR_RESULTS);

/**
 * A key that the table can only match is missing here on purpose: it still needs a wish, which may
 * be able to ask the page for it.
 */
const keysLocatedByTable = FULL_WEIGHTED_LOCATORS.filter(({ canOnlyMatch }) => !canOnlyMatch).map(
  ({ selectorKey }) => selectorKey,
);

/** A value that the user asks for. Where the page cannot be asked for it, it only tells which candidates have it. */
interface Wish {
  matcher: Matcher;
  locator?: ElementLocator;
}

/**
 * Three cases: a key with a locating creator uses that creator; one that can only match but names
 * an attribute gets a locator built for this attribute; one without an attribute name yields a
 * matcher alone. Keys unknown to the list of creators are treated as other attributes.
 */
function createWish(key: string, decorators: LocatorDecorator[]): Wish {
  const details =
    ALL_LOCATOR_CREATORS.find(({ selectorKey }) => selectorKey === key) ??
    createOtherAttributeLocatorDetails(key);
  const { canOnlyMatch, attributeName } = details;
  const create = canOnlyMatch && attributeName ? attributeLocatorFactory(details) : details.locatorCreator;
  const locator = create(decorators);
  return { matcher: locator.matcher, ...((!canOnlyMatch || attributeName) && { locator }) };
}

/** Waits until the element shows the values that the user asked for. */
export class WaitUntilFindStrategy extends WeightedLocatorFindStrategy {
  /** By selector key: any attribute may be asked for, also one that the table does without. */
  private readonly wishes = new Map<string, Wish>();

  constructor(
    waitTimeout = DEFAULT_WAIT_TIME,
    stableCandidatesMinimumTimeMs = 0,
    pollPeriod = DEFAULT_POLL_PERIOD,
    protected readonly ownDecorators: LocatorDecorator[] = [WAIT_UNTIL_DECORATOR],
  ) {
    const id = 'WaitUntilFindStrategy';
    super(
      FULL_WEIGHTED_LOCATORS,
      0,
      waitTimeout,
      stableCandidatesMinimumTimeMs,
      pollPeriod,
      ownDecorators,
      id,
    );
    this.setMaxSelectorAttempts(MAX_SELECTORS_QUICK_FIND);
  }

  /**
   * Having intended values is not enough: a descriptor that also prefers an ordinal is turned
   * down.
   */
  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return descriptorHasIntendedProperties(descriptor) && !descriptorHasOrdinalPreference(descriptor);
  }

  override findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // Validity is judged on the descriptor as it came in, while each attempt works on a mapped
    // copy.
    return this.repeatAttempt(
      () => this.pollCandidates(descriptor, useTimeout, configuration),
      evaluated => this.candidateSetIsValid(evaluated, descriptor),
      descriptor,
      useTimeout,
      configuration,
    );
  }

  protected pollCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    const mapped = mapWaitUntilToPropertyPreferences(descriptor);
    // This has to be the parent's method. Calling the override above would start another round of
    // repeated attempts inside each attempt.
    return super.findValidCandidates(mapped, useTimeout, configuration);
  }

  /** Recorded texts are cut, but what the user asks for may stand at the end of one. */
  override initializeFindCandidates(
    located: Iterable<Element>,
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): ScoredCandidate[] {
    const candidates = super.initializeFindCandidates(located, descriptor, configuration);
    const text = descriptor.configuration?.propertyPreferences?.text;
    // Only a search for a part of the text needs the whole of it; for other comparators the cut
    // text stays.
    if (!text?.intended || text.comparator !== PropertyComparator.CONTAINS) return candidates;
    return candidates.map(each => {
      // A text that would end in half of a character is cut one unit earlier.
      const isCut = (each.attributes.text?.length ?? 0) >= MAX_SELECTOR_INNER_TEXT_LENGTH - 1;
      // With a limit of 100, say, texts of 99 and 100 units both count as cut. One that just
      // happens to be that long is merely read again, and an empty reading leaves the candidate as
      // it was.
      const whole = isCut ? renderedText(each.candidate) : undefined;
      return whole ? { ...each, attributes: { ...each.attributes, text: whole } } : each;
    });
  }

  protected candidateSetIsValid(evaluated: EvaluatedCandidates, _descriptor: FindDescriptor): boolean {
    // One match ends the wait, however many there are; invalid candidates do not count.
    return evaluated.validCandidates.length > 0;
  }

  override getWaitTimeout(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): number {
    const waitUntilMs = getWaitUntilTimeoutMs(descriptor);
    // Compared with undefined, so that a stated wait of zero is kept and does not become the
    // default.
    if (waitUntilMs === undefined) return this.waitTimeout;
    const stableTime = this.stableCandidatesMinimumTimeMs;
    // A short wait is extended so that candidates have time to prove stable. With a stable time of
    // 500 ms, a wait of 800 becomes 1300, while one of 1000 stays as it is.
    return waitUntilMs < 2 * stableTime ? waitUntilMs + stableTime : waitUntilMs;
  }

  /** What the user wants to wait for is not cut short by the bound of the find. */
  override getRemainingWaitTime(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): number {
    const waitTimeout = this.getWaitTimeout(descriptor, configuration);
    if (getWaitUntilTimeoutMs(descriptor) === undefined)
      return configuration.waitTimeRemainingMs(waitTimeout);
    // Time already used still counts: of 5000 ms with 2000 used, 3000 remain, and after 6000 the
    // result is 0, not a negative number.
    return Math.max(waitTimeout - configuration.waitTimeUsedMs(), 0);
  }

  protected override getLocatorsToAsk(descriptor: FindDescriptor): ElementLocator[] {
    const wishes = this.getWishes(descriptor);
    // Wishes without a locator drop out here; their matchers still take part through
    // getRequiredMatchers.
    return [...super.getLocatorsToAsk(descriptor), ...wishes.flatMap(({ locator }) => locator ?? [])];
  }

  private getWishes({ configuration }: FindDescriptor): Wish[] {
    return Object.entries(configuration?.propertyPreferences ?? {})
      .filter(([key, { intended }]) => intended && !keysLocatedByTable.includes(key))
      .map(([key]) => {
        // A wish can be reused for other descriptors because it depends on the key and the
        // decorators alone. The wanted value is not in it; matchers are given the preferences when
        // they are asked.
        const wish = this.wishes.get(key) ?? createWish(key, this.ownDecorators);
        this.wishes.set(key, wish);
        return wish;
      });
  }

  /**
   * A matcher is required only if it can work with this descriptor and the user asked for all the
   * common keys it uses. One that reads two such keys, with only one of them intended, is left
   * out, as it would also demand something that nobody asked for.
   */
  override getRequiredMatchers(descriptor: FindDescriptor, _scored: ScoredCandidate[]): Matcher[] {
    const preferences = descriptor.configuration?.propertyPreferences;
    const ofWishes = this.getWishes(descriptor).map(({ matcher }) => matcher);
    return [...this.getWeightedConfiguration(descriptor).matchers, ...ofWishes].filter(matcher => {
      if (!matcher.canMatchBy(descriptor.selector, preferences)) return false;
      const keys = matcher.getPropertiesUsed().filter(isSimpleElementSelectorCommonKeys);
      // The length check matters because every() is true for an empty list: a matcher without any
      // common key would otherwise become required.
      return keys.length > 0 && keys.every(key => preferences?.[key]?.intended);
    });
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string | undefined {
    const properties = humanizeConfiguredProperties(descriptor);
    // Without configured properties there is nothing to report, so no log line is made.
    if (!properties) return undefined;
    const seconds = descriptor.findOptions?.waitUntil?.timeoutSeconds;
    const lead = descriptorHasWaitTimeout(descriptor)
      ? `Waiting up to ${seconds} seconds for`
      : 'Looking for';
    return `${lead} ${humanizeSelector(descriptor, level)} matching the follow properties: ${properties}`;
  }
}
