import {
  type FindDescriptor,
  findIsRepeatedElements,
  findIsWaitUntil,
  getAncestorDescriptor,
  getWaitUntilTimeoutMs,
  isAutoHealAuthorized,
  isChosenByUser,
  type OrdinalPreference,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { composeMultiResult, toFailedResult, toFoundResult } from '../action/find-results.ts';
import { isAtomicResultAnAutoHeal } from '../action/heal-rules.ts';
import { getTotalWaitTimeMs } from '../action/total-wait-time.ts';
import {
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  DEFAULT_STABLE_CANDIDATES_WAIT_TIME,
  DEFAULT_WAIT_TIME,
  FindResultLogSeverity,
  FindResultLogType,
} from '../match/constants.ts';
import { FindLevel } from '../match/selector-variants.ts';
import { getNowInMillis } from '../selectors/clock.ts';
import type { EvaluatedCandidates, FindResult, FindStrategy, ScoredCandidate } from '../types.ts';
import { findAlike, isToldByValues, narrowDown } from './alike-elements.ts';
import { AncestorAndTargetRoles } from './ancestor-and-target-roles.ts';
import { getBestScoreCandidate, sortAsCounted } from './candidate-scoring.ts';
import { withContextNode } from './context-node.ts';
import { combineCandidateScores, getAncestorCandidate, toTargetInAncestor } from './target-in-ancestor.ts';

const withoutAncestor =
  'Unable to find the element using the ancestor or only found approximate matches. ' +
  'Looking for the element without taking the ancestor into consideration.';

/** While a list is still filling, its last row is not yet the last. Some lists never come to rest. */
function createTestForSettled(configuration: FindExecutionConfiguration): (result: FindResult) => boolean {
  let counted: readonly Element[] = [];
  let since = 0;
  return ({ success, findCandidates }) => {
    const elements = findCandidates.validCandidates.map(({ candidate }) => candidate);
    if (elements.length !== counted.length || elements.some((each, at) => each !== counted[at])) {
      counted = elements;
      since = getNowInMillis();
    }
    const isSettled = getNowInMillis() - since >= DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME;
    return success && (isSettled || configuration.waitTimeUsedMs() >= DEFAULT_STABLE_CANDIDATES_WAIT_TIME);
  };
}

/** The row that the user asked for may still come, and the target of another one will not do unless it may heal. */
function isAncestorNeeded(
  ancestor: FindDescriptor,
  descriptor: FindDescriptor,
  configuration: FindExecutionConfiguration,
): boolean {
  if (!isChosenByUser(ancestor)) return false;
  const waitMs = getWaitUntilTimeoutMs(descriptor) ?? DEFAULT_WAIT_TIME;
  return !isAutoHealAuthorized(descriptor) || configuration.waitTimeUsedMs() < waitMs;
}

/** Only rows that hold a target count, and nobody has to look into those behind the wanted one. */
async function lookUntilCounted(
  rows: readonly ScoredCandidate[],
  ordinal: OrdinalPreference,
  look: (row: ScoredCandidate) => Promise<EvaluatedCandidates>,
): Promise<EvaluatedCandidates[]> {
  const sets: EvaluatedCandidates[] = [];
  let count = 0;
  for (const row of sortAsCounted(rows, ordinal)) {
    const set = await look(row);
    sets.push(set);
    count += set.validCandidates.length;
    if (count >= (ordinal.position || 1)) break;
  }
  return sets;
}

/**
 * Owns the polls of a whole find: looks for the target inside every element that may be its recorded ancestor, and
 * without regard to ancestors where that gives nothing or only approximate matches.
 */
export class AncestorAndTargetFindStrategy extends AncestorAndTargetRoles {
  /** `onlyConfiguredFinds`: for finds of repeated elements and those that wait for a value, and no others. */
  constructor(
    ancestorStrategy: FindStrategy,
    descendantStrategy: FindStrategy,
    loneTargetStrategy: FindStrategy,
    waitTimeout?: number,
    pollPeriod?: number,
    readonly onlyConfiguredFinds = true,
  ) {
    const id = 'AncestorAndTargetFindStrategy';
    super(ancestorStrategy, descendantStrategy, loneTargetStrategy, waitTimeout, pollPeriod, id);
  }

  /** Only the first poll may wait inside the strategies that it asks. */
  override async findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<FindResult> {
    if (!this.isApplicable(descriptor, configuration)) {
      return toFailedResult(this.getStrategyId(), descriptor);
    }
    const ancestor = getAncestorDescriptor(descriptor);
    const isCounted = findIsRepeatedElements(descriptor);
    let mayWait = useTimeout;
    return this.repeatAttempt(
      () => {
        const result = this.getResultFromPolling(descriptor, mayWait, configuration, ancestor);
        mayWait = false;
        return result;
      },
      // Without an ancestor, the first poll has waited for that already.
      isCounted && (ancestor || descriptor.shadowParents)
        ? createTestForSettled(configuration)
        : ({ success }) => success,
      descriptor,
      useTimeout,
      configuration,
    );
  }

  async getResultFromPolling(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    ancestor: FindDescriptor | undefined,
  ): Promise<FindResult> {
    const result = await this.pollResult(descriptor, useTimeout, configuration);
    if (!ancestor) return result;
    const { findCandidates, foundCandidate } = result;
    const ancestorResult = this.toAncestorResult(ancestor, configuration, findCandidates, foundCandidate);
    return composeMultiResult(descriptor, result, ancestor, ancestorResult);
  }

  /** The result names the inner strategy that found the element. */
  async pollResult(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<FindResult> {
    const evaluated = await this.findValidCandidates(descriptor, useTimeout, configuration);
    const ancestor = getAncestorDescriptor(descriptor);
    const ordinal = ancestor
      ? this.getAncestorOrdinalPreference(configuration, evaluated, ancestor)
      : this.getTargetOrdinalPreference(configuration, evaluated, descriptor);
    const isOpen = isToldByValues(descriptor);
    const scored = combineCandidateScores(evaluated);
    const combined = isOpen ? narrowDown(descriptor, scored) : scored;
    const result = this.selectBestCandidate(descriptor, configuration, combined, ordinal);
    const { foundCandidate: chosen } = result;
    const alike = isOpen && chosen ? findAlike(descriptor, combined, chosen) : undefined;
    if (alike) result.alike = alike;
    const finder = result.foundCandidate?.findStrategy ?? evaluated.targetFindStrategy;
    if (finder) result.strategyId = finder.getStrategyId();
    return result;
  }

  override async findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    if (!this.isApplicable(descriptor, configuration)) return this.createEmptyEvaluatedCandidates();
    const ancestor = getAncestorDescriptor(descriptor);
    if (!ancestor) return this.findLoneTarget(descriptor, useTimeout, configuration);
    const found = await this.repeatAttempt(
      () => this.pollBothWays(ancestor, descriptor, configuration),
      ({ validCandidates }) => validCandidates.length > 0,
      descriptor,
      useTimeout,
      configuration,
    );
    // In a short time only the strict phases have had their turn.
    const isOver =
      useTimeout && !found.validCandidates.length && !isAncestorNeeded(ancestor, descriptor, configuration);
    return isOver ? this.findLoneTarget(descriptor, true, configuration) : found;
  }

  /** Neither way waits for the other: the ancestor may have changed, and the target not. */
  private async pollBothWays(
    ancestor: FindDescriptor,
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    const ancestorSet = await this.pollAncestorAndTargetCandidates(
      ancestor,
      configuration,
      false,
      descriptor,
    );
    const { validCandidates } = ancestorSet;
    const isFound = validCandidates.length && !this.areApproximate(validCandidates, descriptor, ancestor);
    if (isFound || isAncestorNeeded(ancestor, descriptor, configuration)) return ancestorSet;
    const uuid = descriptor.selector.uuid ?? '';
    if (!configuration.hasVisitedStrategy(uuid, withoutAncestor)) {
      configuration.addVisitedStrategy(uuid, withoutAncestor);
      const { FindAttemptDescription } = FindResultLogType;
      configuration.logger.logWebUi(FindAttemptDescription, FindResultLogSeverity.Info, withoutAncestor);
    }
    const loneSet = await this.findLoneTarget(descriptor, false, configuration);
    return this.getHighestScoringCandidate(ancestorSet, loneSet);
  }

  private async findLoneTarget(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    const { Element } = FindLevel;
    const result = await this.loneTargetStrategy.find(descriptor, configuration, useTimeout, Element);
    return result.findCandidates;
  }

  /** Some target is a heal, and none of them lies in the ancestor that was recorded. */
  private areApproximate(
    candidates: ScoredCandidate[],
    descriptor: FindDescriptor,
    ancestor: FindDescriptor,
  ): boolean {
    const id = this.getStrategyId();
    return (
      candidates.some(candidate => isAtomicResultAnAutoHeal(id, descriptor, candidate)) &&
      candidates.every(candidate => {
        const inside = getAncestorCandidate(candidate);
        return inside !== undefined && isAtomicResultAnAutoHeal(id, ancestor, inside);
      })
    );
  }

  /** Compares the targets' own scores; the ancestor path wins a tie. */
  getHighestScoringCandidate(
    ancestorSet: EvaluatedCandidates | undefined,
    loneSet: EvaluatedCandidates,
  ): EvaluatedCandidates {
    const viaAncestor = ancestorSet && getBestScoreCandidate(ancestorSet.validCandidates);
    const alone = getBestScoreCandidate(loneSet.validCandidates);
    if (!ancestorSet) return loneSet;
    if (!alone) return ancestorSet;
    return viaAncestor && viaAncestor.score >= alone.score ? ancestorSet : loneSet;
  }

  async pollAncestorAndTargetCandidates(
    ancestor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    useTimeout: boolean,
    descriptor: FindDescriptor,
  ): Promise<EvaluatedCandidates> {
    const { findCandidates } = await this.ancestorStrategy.find(
      { ...ancestor, isAncestor: true },
      configuration,
      useTimeout,
      FindLevel.Ancestor,
    );
    const found = this.createEmptyEvaluatedCandidates();
    if (findCandidates.targetFindStrategy) found.ancestorFindStrategy = findCandidates.targetFindStrategy;
    const target = toTargetInAncestor(descriptor, ancestor);
    const ordinal = this.getAncestorOrdinalPreference(configuration, found, ancestor);
    const look = (candidate: ScoredCandidate) => this.pollTargetForAncestor(target, candidate, configuration);
    const sets = ordinal
      ? await lookUntilCounted(findCandidates.validCandidates, ordinal, look)
      : await Promise.all(findCandidates.validCandidates.map(look));
    return this.reduceCandidates(found, sets);
  }

  /** At most one target for each ancestor. */
  async pollTargetForAncestor(
    descriptor: FindDescriptor,
    ancestorCandidate: ScoredCandidate,
    configuration: FindExecutionConfiguration,
    useTimeout = false,
  ): Promise<EvaluatedCandidates> {
    const inner = withContextNode(descriptor, ancestorCandidate.candidate);
    const { success, foundCandidate, findCandidates } = await this.descendantStrategy.find(
      inner,
      configuration,
      useTimeout,
      FindLevel.Element,
    );
    const target = success && foundCandidate;
    return {
      validCandidates: target ? [{ ...target, auxiliaryCandidates: [ancestorCandidate] }] : [],
      invalidCandidates: target ? [] : [ancestorCandidate],
      minimumScore: 0,
      ...(findCandidates.targetFindStrategy && { targetFindStrategy: findCandidates.targetFindStrategy }),
    };
  }

  reduceCandidates(accumulated: EvaluatedCandidates, sets: EvaluatedCandidates[]): EvaluatedCandidates {
    for (const { validCandidates, invalidCandidates, targetFindStrategy } of sets) {
      accumulated.validCandidates.push(...validCandidates);
      accumulated.invalidCandidates.push(...invalidCandidates);
      if (targetFindStrategy) accumulated.targetFindStrategy = targetFindStrategy;
    }
    return accumulated;
  }

  /** Failed when the target was not found inside an ancestor. */
  toAncestorResult(
    ancestor: FindDescriptor,
    configuration: FindExecutionConfiguration,
    evaluated: EvaluatedCandidates,
    chosen: ScoredCandidate | undefined,
  ): FindResult {
    const ancestorCandidate = chosen && getAncestorCandidate(chosen);
    if (!ancestorCandidate) return toFailedResult(this.getStrategyId(), ancestor);
    const finder = evaluated.ancestorFindStrategy ?? ancestorCandidate.findStrategy;
    const ancestorSet: EvaluatedCandidates = {
      validCandidates: evaluated.validCandidates.flatMap(entry => getAncestorCandidate(entry) ?? []),
      invalidCandidates: evaluated.invalidCandidates.map(entry => getAncestorCandidate(entry) ?? entry),
      minimumScore: 0,
      ...(finder && { targetFindStrategy: finder }),
    };
    const { findStrategy = evaluated.ancestorFindStrategy ?? this.ancestorStrategy } = ancestorCandidate;
    const id = findStrategy.getStrategyId();
    return toFoundResult(id, ancestor, ancestorSet, ancestorCandidate, configuration);
  }

  getAncestorOrdinalPreference(
    configuration: FindExecutionConfiguration,
    evaluated: EvaluatedCandidates,
    ancestor: FindDescriptor,
  ): OrdinalPreference | undefined {
    const finder = evaluated.ancestorFindStrategy ?? this.ancestorStrategy;
    return finder.getMatchOrdinalPreference(ancestor, configuration);
  }

  getTargetOrdinalPreference(
    configuration: FindExecutionConfiguration,
    evaluated: EvaluatedCandidates,
    descriptor: FindDescriptor,
  ): OrdinalPreference | undefined {
    const finder = evaluated.targetFindStrategy ?? this.loneTargetStrategy;
    return finder.getMatchOrdinalPreference(descriptor, configuration);
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return !this.onlyConfiguredFinds || findIsRepeatedElements(descriptor) || findIsWaitUntil(descriptor);
  }

  override getWaitTimeout(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): number {
    return getTotalWaitTimeMs(descriptor, this.waitTimeout);
  }

  /** What the user wants to wait for is not cut short by the bound of the find. */
  override getRemainingWaitTime(
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): number {
    const waitTimeout = this.getWaitTimeout(descriptor, configuration);
    if (getWaitUntilTimeoutMs(descriptor) === undefined)
      return configuration.waitTimeRemainingMs(waitTimeout);
    return Math.max(waitTimeout - configuration.waitTimeUsedMs(), 0);
  }
}
