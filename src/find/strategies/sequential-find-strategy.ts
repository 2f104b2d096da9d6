/*
 * Runs an ordered list of strategies as if it were one strategy. Both find methods go through one
 * private routine that picks the members to ask and differ only in the method they call on a
 * member. With waiting allowed the order of the list decides; without it, being applicable and
 * active decides, and at most one member is asked. The setters pass their value on to the members.
 */
import type { FindDescriptor, OrdinalPreference } from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { toFailedResult } from '../action/find-results.ts';
import { FindLevel } from '../match/selector-variants.ts';
import type { EvaluatedCandidates, FindResult, FindStrategy } from '../types.ts';
import { CompositeFindStrategy } from './composite-find-strategy.ts';

/**
 * Lets the first member that succeeds win. While waiting is allowed every member has its turn; after that only the
 * one whose deadline comes next is asked. That turns the members' deadlines into the phases of a find.
 */
export class SequentialFindStrategy extends CompositeFindStrategy {
  readonly strategies: readonly FindStrategy[];

  constructor(strategies: readonly FindStrategy[]) {
    super(undefined, undefined, undefined, 'SequentialFindStrategy');
    // The copy keeps the order and membership fixed even if the caller changes its array later.
    this.strategies = [...strategies];
  }

  override findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.askMembers(descriptor, useTimeout, configuration, member =>
      member.findWithOverrides(descriptor, useTimeout, configuration, level),
    );
  }

  override findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.askMembers(descriptor, useTimeout, configuration, member =>
      member.findByDescriptor(descriptor, useTimeout, configuration, level),
    );
  }

  /** A member past its deadline still makes one attempt while waiting is allowed. */
  private async askMembers(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    ask: (member: FindStrategy) => Promise<FindResult>,
  ): Promise<FindResult> {
    // Holds the latest answer, so when all members asked have failed, the caller sees the failure
    // of the last one.
    let result: FindResult | undefined;
    // Only applicability is checked here, not activity: that is what gives a member past its
    // deadline its turn.
    if (useTimeout) {
      for (const member of this.strategies) {
        if (!member.isApplicable(descriptor, configuration)) continue;
        result = await ask(member);
        if (result.success) break;
      }
    } else {
      const active = this.getActiveStrategy(descriptor, configuration);
      if (active) result = await ask(active);
    }
    // Reached without a result only if no member was asked at all, for example with an empty list.
    return result ?? toFailedResult(this.getStrategyId(), descriptor);
  }

  override async findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    let evaluated: EvaluatedCandidates | undefined;
    for (const member of this.strategies) {
      // Readiness is checked anew at each turn, so a member that stops being active while an
      // earlier one is awaited is skipped, unlike in askMembers.
      if (!isReady(member, descriptor, configuration)) continue;
      evaluated = await member.findValidCandidates(descriptor, useTimeout, configuration);
      // Without waiting the first ready member has the last word, even with no valid candidates.
      // With waiting the loop goes on until one has some, and otherwise the last evaluation is
      // returned.
      if (!useTimeout || evaluated.validCandidates.length) break;
    }
    return evaluated ?? this.createEmptyEvaluatedCandidates();
  }

  override isApplicable(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    return this.strategies.some(member => member.isApplicable(descriptor, configuration));
  }

  override isActive(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    return this.getActiveStrategy(descriptor, configuration) !== undefined;
  }

  getActiveStrategy(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): FindStrategy | undefined {
    // The order of the list breaks ties: of several ready members the earliest is taken.
    return this.strategies.find(member => isReady(member, descriptor, configuration));
  }

  override getMatchOrdinalPreference(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): OrdinalPreference | undefined {
    // The answer follows the active member and so can change during a find; with no active member
    // there is no preference.
    return this.getActiveStrategy(descriptor, configuration)?.getMatchOrdinalPreference(
      descriptor,
      configuration,
    );
  }

  override setWaitTimeout(waitTimeoutMs: number): this {
    // The members all get the same value, and the sequence's own timeout stays as it was.
    for (const member of this.strategies) member.setWaitTimeout(waitTimeoutMs);
    return this;
  }

  override setPollPeriod(pollPeriodMs: number): this {
    for (const member of this.strategies) member.setPollPeriod(pollPeriodMs);
    return this;
  }

  override setMaxSelectorAttempts(maxSelectorAttempts: number): this {
    for (const member of this.strategies) member.setMaxSelectorAttempts(maxSelectorAttempts);
    return this;
  }
}

function isReady(
  member: FindStrategy,
  descriptor: FindDescriptor,
  configuration: FindExecutionConfiguration,
): boolean {
  return member.isApplicable(descriptor, configuration) && member.isActive(descriptor, configuration);
}
