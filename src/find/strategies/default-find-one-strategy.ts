/*
 * Chains two weighted-locator searches over the same core attributes and passes the find interface
 * on to them. The constructor builds both members and picks a delegate: the sequence of the two,
 * or the second alone when stability is turned off. Searches, applicability checks and two of the
 * setters go to that delegate, while the wait timeout is set on the members directly. The subclass
 * at the end changes only the number of selector attempts and the id, once the members exist.
 */
import { RESTRICTED_CONSTRAINTS_DECORATOR } from '../locate/decorators.ts';
import {
  CORE_LOCATORS_MATCH_MINIMUM_SCORE,
  DEFAULT_POLL_PERIOD,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  DEFAULT_STABLE_CANDIDATES_WAIT_TIME,
  DEFAULT_WAIT_TIME,
  MAX_SELECTORS_DEFAULT,
} from '../match/constants.ts';
import { CORE_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import type { FindStrategy, LocatorDecorator } from '../types.ts';
import { BaseFindStrategy } from './base-find-strategy.ts';
import { SequentialFindStrategy } from './sequential-find-strategy.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/**
 * Finds by the core attributes: first among elements that have settled, then without waiting for that.
 * For hosts that put a search of their own together.
 */
export class DefaultFindOneStrategy extends BaseFindStrategy {
  readonly stabilityStrategy: WeightedLocatorFindStrategy;
  readonly coreAttributesStrategy: WeightedLocatorFindStrategy;
  private readonly delegate: FindStrategy;

  constructor(
    useStabilityStrategy = true,
    decorators: LocatorDecorator[] = [RESTRICTED_CONSTRAINTS_DECORATOR],
  ) {
    super(undefined, undefined, undefined, 'DefaultFindOneStrategy');
    // Both members share table, minimum score, poll period and decorators; only the deadline, the
    // settling time and the name differ. The name is put together from the id passed to super, so
    // this can run only after that call, and gives for example DefaultFindOneStrategy-Stability.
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
    // A stable time of 0 drops the demand that candidates have settled, so this member can still
    // succeed on a page that keeps changing.
    this.coreAttributesStrategy = member(DEFAULT_WAIT_TIME, 0, 'CoreAttributes');
    this.coreAttributesStrategy.setMaxSelectorAttempts(MAX_SELECTORS_DEFAULT);
    this.delegate = useStabilityStrategy
      ? new SequentialFindStrategy([this.stabilityStrategy, this.coreAttributesStrategy])
      : this.coreAttributesStrategy;
  }

  override find(...given: Parameters<FindStrategy['find']>) {
    return this.delegate.find(...given);
  }

  override findWithOverrides(...given: Parameters<FindStrategy['findWithOverrides']>) {
    return this.delegate.findWithOverrides(...given);
  }

  override findByDescriptor(...given: Parameters<FindStrategy['findByDescriptor']>) {
    return this.delegate.findByDescriptor(...given);
  }

  override findValidCandidates(...given: Parameters<FindStrategy['findValidCandidates']>) {
    return this.delegate.findValidCandidates(...given);
  }

  override isApplicable(...given: Parameters<FindStrategy['isApplicable']>) {
    return this.delegate.isApplicable(...given);
  }

  override isActive(...given: Parameters<FindStrategy['isActive']>) {
    return this.delegate.isActive(...given);
  }

  /** The stability member never waits longer than its own deadline. */
  override setWaitTimeout(waitTimeoutMs: number): this {
    // A value at or above the default leaves the stability member as it is; a smaller one goes to
    // both members.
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
    // Runs after super because the setter passes the number on to the delegate, which that
    // constructor creates.
    this.setMaxSelectorAttempts(MAX_SELECTORS_DEFAULT);
    // The members keep names that begin with DefaultFindOneStrategy, since these were put together
    // inside super.
    this.setStrategyId('OverriddenFindOneStrategy');
  }
}
