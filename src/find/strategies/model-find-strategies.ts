import {
  descriptorHasIntendedProperties,
  descriptorHasOrdinalPreference,
  type FindDescriptor,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { withElementConstraints } from '../locate/decorators.ts';
import { VISIBLE_ATTRIBUTE_DETAILS } from '../match/attribute-details.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_QUICK_FIND,
  MODEL_CONSISTENT_MAX_LOCATOR_RESULTS,
  MODEL_EXACT_MAX_LOCATOR_RESULTS,
} from '../match/constants.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import { MODEL_FULL_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { humanizeSelector } from '../selectors/index.ts';
import type {
  EvaluatedCandidates,
  FindModelAttribute,
  LocatorDecorator,
  Matcher,
  WeightedLocator,
} from '../types.ts';
import { repeatAttempt } from './repeat-attempt.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

export const MODEL_EXACT_DECORATOR = withElementConstraints(false, MODEL_EXACT_MAX_LOCATOR_RESULTS);
export const MODEL_CONSISTENT_DECORATOR = withElementConstraints(false, MODEL_CONSISTENT_MAX_LOCATOR_RESULTS);

/** Accepts only an element on which every attribute matches that the model expects in this phase of the find. */
export abstract class BaseModelFindStrategy extends WeightedLocatorFindStrategy {
  constructor(
    weightedLocators: readonly WeightedLocator[],
    stableCandidatesMinimumTimeMs = 0,
    pollPeriod = DEFAULT_POLL_PERIOD,
    decorators: LocatorDecorator[] = [],
  ) {
    const id = 'BaseModelFindStrategy';
    super(weightedLocators, 0, DEFAULT_WAIT_TIME, stableCandidatesMinimumTimeMs, pollPeriod, decorators, id);
    this.setMaxSelectorAttempts(MAX_SELECTORS_QUICK_FIND);
  }

  protected abstract isAttributeExpected(attribute: FindModelAttribute): boolean;
  protected abstract getModelWaitTimeout(descriptor: FindDescriptor): number | undefined;

  getExpectedAttributeIds({ findModel }: FindDescriptor): Set<string> {
    const attributes: FindModelAttribute[] = findModel?.attributes ?? [];
    const expected = attributes.filter(attribute => this.isAttributeExpected(attribute));
    return new Set(expected.map(attribute => attribute.attribute_id));
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return (
      this.getExpectedAttributeIds(descriptor).size > 0 &&
      !descriptorHasIntendedProperties(descriptor) &&
      !descriptorHasOrdinalPreference(descriptor)
    );
  }

  override getWaitTimeout(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): number {
    return this.getModelWaitTimeout(descriptor) ?? this.waitTimeout;
  }

  override getRequiredMatchers(descriptor: FindDescriptor): Matcher[] {
    const { selector, configuration } = descriptor;
    const expected = this.getExpectedAttributeIds(descriptor);
    if (selector.visible === 'true') expected.add(VISIBLE_ATTRIBUTE_DETAILS.attributeCanonicalId);
    return this.weightedConfiguration.matchers.filter(
      matcher =>
        expected.has(matcher.getAttributeDetails().attributeCanonicalId) &&
        matcher.canMatchBy(selector, configuration?.propertyPreferences),
    );
  }

  /** Goes on while elements are there but none of them carries every expected attribute yet. */
  override findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    return repeatAttempt(
      () => super.findValidCandidates(descriptor, useTimeout, configuration),
      ({ validCandidates }) =>
        !useTimeout ||
        validCandidates.length > 0 ||
        this.getRemainingWaitTime(descriptor, configuration) <= 0,
      this.pollPeriod,
    );
  }

  override getFindLog(_descriptor: FindDescriptor, _level: FindLevel): string | undefined {
    return undefined;
  }
}

export class ModelExactFindStrategy extends BaseModelFindStrategy {
  constructor(pollPeriod = DEFAULT_POLL_PERIOD, decorators: LocatorDecorator[] = [MODEL_EXACT_DECORATOR]) {
    super(MODEL_FULL_WEIGHTED_LOCATORS, 0, pollPeriod, decorators);
    this.setStrategyId('ModelExactFindStrategy');
  }

  protected override isAttributeExpected(attribute: FindModelAttribute): boolean {
    return attribute.is_expected_exact_phase === true;
  }

  protected override getModelWaitTimeout({ findModel }: FindDescriptor): number | undefined {
    return findModel?.exact_phase_timeout_ms;
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string {
    return `Looking for ${humanizeSelector(descriptor, level)} with an exact match to the model vorn has learned`;
  }
}

export class ModelConsistentFindStrategy extends BaseModelFindStrategy {
  constructor(
    pollPeriod = DEFAULT_POLL_PERIOD,
    decorators: LocatorDecorator[] = [MODEL_CONSISTENT_DECORATOR],
  ) {
    super(MODEL_FULL_WEIGHTED_LOCATORS, 0, pollPeriod, decorators);
    this.setStrategyId('ModelConsistentFindStrategy');
  }

  protected override isAttributeExpected(attribute: FindModelAttribute): boolean {
    return attribute.is_expected_consistent_phase === true;
  }

  protected override getModelWaitTimeout({ findModel }: FindDescriptor): number | undefined {
    return findModel?.consistent_phase_timeout_ms;
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string {
    return `Looking for ${humanizeSelector(descriptor, level)} with a strong match to the model vorn has learned`;
  }
}
