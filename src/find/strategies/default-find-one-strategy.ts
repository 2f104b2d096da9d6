import type { FindDescriptor, OrdinalPreference } from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { RESTRICTED_CONSTRAINTS_DECORATOR } from '../locate/decorators.ts';
import {
  CORE_LOCATORS_MATCH_MINIMUM_SCORE,
  DEFAULT_POLL_PERIOD,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  DEFAULT_STABLE_CANDIDATES_WAIT_TIME,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_DEFAULT,
} from '../match/constants.ts';
import { FindLevel } from '../match/selector-variants.ts';
import { CORE_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import type { EvaluatedCandidates, FindResult, FindStrategy, LocatorDecorator } from '../types.ts';
import { BaseFindStrategy } from './base-find-strategy.ts';
import { SequentialFindStrategy } from './sequential-find-strategy.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/** Finds by the core attributes: first among elements that have settled, then without waiting for that. */
export class DefaultFindOneStrategy extends BaseFindStrategy {
  readonly stabilityStrategy: WeightedLocatorFindStrategy;
  readonly coreAttributesStrategy: WeightedLocatorFindStrategy;
  private readonly delegate: FindStrategy;

  constructor(
    useStabilityStrategy = true,
    decorators: LocatorDecorator[] = [RESTRICTED_CONSTRAINTS_DECORATOR],
  ) {
    super(undefined, undefined, undefined, 'DefaultFindOneStrategy');
    const member = (waitTimeout: number, stableTimeMs: number, name: string) =>
      new WeightedLocatorFindStrategy(
        CORE_WEIGHTED_LOCATORS,
        CORE_LOCATORS_MATCH_MINIMUM_SCORE,
        waitTimeout,
        stableTimeMs,
        DEFAULT_POLL_PERIOD,
        decorators,
        `${this.getStrategyId()}-${name}`,
      );
    this.stabilityStrategy = member(
      DEFAULT_STABLE_CANDIDATES_WAIT_TIME,
      DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
      'Stability',
    );
    this.coreAttributesStrategy = member(DEFAULT_WAIT_TIME, 0, 'CoreAttributes');
    this.coreAttributesStrategy.setMaxSelectorAttempts(MAX_SELECTORS_DEFAULT);
    this.delegate = useStabilityStrategy
      ? new SequentialFindStrategy([this.stabilityStrategy, this.coreAttributesStrategy])
      : this.coreAttributesStrategy;
  }

  override find(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout = true,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.delegate.find(descriptor, configuration, useTimeout, level);
  }

  override findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.delegate.findWithOverrides(descriptor, useTimeout, configuration, level);
  }

  override findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.delegate.findByDescriptor(descriptor, useTimeout, configuration, level);
  }

  override findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    return this.delegate.findValidCandidates(descriptor, useTimeout, configuration);
  }

  override isApplicable(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    return this.delegate.isApplicable(descriptor, configuration);
  }

  override isActive(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    return this.delegate.isActive(descriptor, configuration);
  }

  override getMatchOrdinalPreference(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): OrdinalPreference | undefined {
    return this.delegate.getMatchOrdinalPreference(descriptor, configuration);
  }

  /** The stability member never waits longer than its own deadline. */
  override setWaitTimeout(waitTimeoutMs: number): this {
    if (waitTimeoutMs < DEFAULT_STABLE_CANDIDATES_WAIT_TIME) {
      this.stabilityStrategy.setWaitTimeout(waitTimeoutMs);
    }
    this.coreAttributesStrategy.setWaitTimeout(waitTimeoutMs);
    return this;
  }

  override setPollPeriod(pollPeriodMs: number): this {
    this.delegate.setPollPeriod(pollPeriodMs);
    return this;
  }

  override setMaxSelectorAttempts(maxSelectorAttempts: number): this {
    this.delegate.setMaxSelectorAttempts(maxSelectorAttempts);
    return this;
  }
}

/** Lets both members try accepted overrides before the recorded selector. */
export class OverriddenFindOneStrategy extends DefaultFindOneStrategy {
  constructor(useStabilityStrategy?: boolean, decorators?: LocatorDecorator[]) {
    super(useStabilityStrategy, decorators);
    this.setMaxSelectorAttempts(MAX_SELECTORS_DEFAULT);
    this.setStrategyId('OverriddenFindOneStrategy');
  }
}
