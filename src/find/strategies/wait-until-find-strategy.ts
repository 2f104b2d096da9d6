import {
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  descriptorHasWaitTimeout,
  type FindDescriptor,
  getWaitUntilTimeoutMs,
  isSimpleElementSelectorCommonKeys,
  mapWaitUntilToPropertyPreferences,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { withElementConstraints } from '../locate/decorators.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_QUICK_FIND,
  REPEATED_ELEMENTS_MAX_LOCATOR_RESULTS,
} from '../match/constants.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import { FULL_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { humanizeConfiguredProperties, humanizeSelector } from '../selectors/index.ts';
import type { EvaluatedCandidates, LocatorDecorator, Matcher, ScoredCandidate } from '../types.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

export const WAIT_UNTIL_DECORATOR = withElementConstraints(true, REPEATED_ELEMENTS_MAX_LOCATOR_RESULTS);

/** Waits until the element shows the values that the user asked for. */
export class WaitUntilFindStrategy extends WeightedLocatorFindStrategy {
  constructor(
    waitTimeout = DEFAULT_WAIT_TIME,
    stableCandidatesMinimumTimeMs = 0,
    pollPeriod = DEFAULT_POLL_PERIOD,
    decorators: LocatorDecorator[] = [WAIT_UNTIL_DECORATOR],
  ) {
    const id = 'WaitUntilFindStrategy';
    super(FULL_WEIGHTED_LOCATORS, 0, waitTimeout, stableCandidatesMinimumTimeMs, pollPeriod, decorators, id);
    this.setMaxSelectorAttempts(MAX_SELECTORS_QUICK_FIND);
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return descriptorHasIntendedProperties(descriptor) && !descriptorHasOrdinalPreference(descriptor);
  }

  override findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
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
    return super.findValidCandidates(mapped, useTimeout, configuration);
  }

  protected candidateSetIsValid(evaluated: EvaluatedCandidates, _descriptor: FindDescriptor): boolean {
    return evaluated.validCandidates.length > 0;
  }

  override getWaitTimeout(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): number {
    const waitUntilMs = getWaitUntilTimeoutMs(descriptor);
    if (waitUntilMs === undefined) return this.waitTimeout;
    const stableTime = this.stableCandidatesMinimumTimeMs;
    return waitUntilMs < 2 * stableTime ? waitUntilMs + stableTime : waitUntilMs;
  }

  /** What the user wants to wait for is not cut short by the bound of the find. */
  override getRemainingWaitTime(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): number {
    return Math.max(this.getWaitTimeout(descriptor, configuration) - configuration.waitTimeUsedMs(), 0);
  }

  override getRequiredMatchers(descriptor: FindDescriptor, _scored: ScoredCandidate[]): Matcher[] {
    const preferences = descriptor.configuration?.propertyPreferences;
    return this.weightedConfiguration.matchers.filter(matcher => {
      if (!matcher.canMatchBy(descriptor.selector, preferences)) return false;
      const keys = matcher.getPropertiesUsed().filter(isSimpleElementSelectorCommonKeys);
      return keys.length > 0 && keys.every(key => preferences?.[key]?.intended);
    });
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string | undefined {
    const properties = humanizeConfiguredProperties(descriptor);
    if (!properties) return undefined;
    const seconds = descriptor.findOptions?.waitUntil?.timeoutSeconds;
    const lead = descriptorHasWaitTimeout(descriptor)
      ? `Waiting up to ${seconds} seconds for`
      : 'Looking for';
    return `${lead} ${humanizeSelector(descriptor, level)} matching the follow properties: ${properties}`;
  }
}
