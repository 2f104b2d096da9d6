/*
 * Walks down the recorded chain of shadow hosts, starting from the hosts of the document. At each
 * level the current hosts are scored against one recorded selector, and the valid ones supply the
 * hosts for the next level. A map from host to score carries the sum of the outer levels inwards,
 * so a host in a well matching parent ends up ahead of an equal one elsewhere.
 */
import { membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import type { FindDescriptor } from '../../model/page/index.ts';
import { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { toFailedResult } from '../action/find-results.ts';
import { MODEL_HEAL_DECORATOR } from '../locate/decorators.ts';
import { getChildrenShadowRoots } from '../locate/shadow-dom.ts';
import {
  DEFAULT_POLL_PERIOD,
  DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
  DEFAULT_WAIT_TIME,
  FindResultLogSeverity,
  FindResultLogType,
} from '../match/constants.ts';
import { FindLevel } from '../match/selector-variants.ts';
import { SHADOW_MODEL_FULL_WEIGHTED_LOCATORS } from '../match/weight-tables.ts';
import { humanizeSelector } from '../selectors/index.ts';
import type { EvaluatedCandidates, FindResult, ScoredCandidate, WeightedMatcher } from '../types.ts';
import { getBestScoreCandidate } from './candidate-scoring.ts';
import { WeightedLocatorFindStrategy } from './weighted-locator-find-strategy.ts';

/**
 * A host stays in the running with 40% of the best score: if the best has 10, one with 4 is at the
 * minimum. Keeping several lets a deeper level settle which outer host was meant.
 */
const MINIMUM_PERCENTAGE_OF_BEST_SCORE = 0.4;

/** Shadow hosts, each with the score of the host it lies in. */
type ShadowHosts = Map<Element, number>;

/**
 * Finds the shadow hosts around a recorded element, from the outermost inwards: each one only inside those found
 * before it. It looks once and never waits.
 */
export class ShadowParentFindStrategy extends WeightedLocatorFindStrategy {
  constructor(waitTimeout = DEFAULT_WAIT_TIME) {
    super(
      SHADOW_MODEL_FULL_WEIGHTED_LOCATORS,
      0,
      waitTimeout,
      DEFAULT_STABLE_CANDIDATES_MINIMUM_TIME,
      DEFAULT_POLL_PERIOD,
      [MODEL_HEAL_DECORATOR],
      'shadowParentFindStrategyWeighted',
    );
  }

  /** The result for the innermost host; its candidates carry the scores of all their hosts. */
  override async find(
    descriptor: FindDescriptor,
    callerConfiguration?: FindExecutionConfiguration,
    _useTimeout?: boolean,
    level?: FindLevel,
  ): Promise<FindResult> {
    const { shadowParents } = descriptor;
    // Only a missing list is an error. An empty one skips the loop and ends in a failed result.
    if (!shadowParents) throw new Error('No shadow parent information found');
    const configuration = callerConfiguration ?? new FindExecutionConfiguration();
    let hosts: ShadowHosts = new Map(getChildrenShadowRoots().map(host => [host, 0]));
    let result: FindResult | undefined;
    for (const selector of shadowParents) {
      // The caller's configuration is passed separately because a log entry is written only when
      // the caller supplied one, not for the one created here.
      result = this.findInRoot(
        { selector, isAncestor: true },
        hosts,
        configuration,
        level,
        callerConfiguration,
      );
      // Must follow the scoring, since the next level starts from these sums. With no valid
      // candidates the map becomes empty and the deeper levels find nothing.
      hosts = hostsInside(result.findCandidates.validCandidates);
    }
    return result ?? toFailedResult(this.getStrategyId(), descriptor);
  }

  findInRoot(
    descriptor: FindDescriptor,
    hosts: ShadowHosts,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.ShadowParent,
    callerConfiguration?: FindExecutionConfiguration,
  ): FindResult {
    const { FindAttemptDescription } = FindResultLogType;
    callerConfiguration?.logger.logWebUi(
      FindAttemptDescription,
      FindResultLogSeverity.Info,
      this.getFindLog(descriptor, level),
    );
    const weightedMatchers = this.getWeightedMatchers(descriptor, configuration);
    const evaluated = this.findValidShadowCandidates(descriptor, weightedMatchers, configuration, hosts);
    const result = this.selectBestCandidate(descriptor, configuration, evaluated);
    for (const candidate of result.findCandidates.validCandidates) {
      const { xpath } = descriptor.selector;
      // Added after the best candidate was selected, so it does not affect that choice, only the
      // scores handed on. A host with 5 of its own, 7 from outside and 3 equal parents gets 15.
      candidate.score += (hosts.get(candidate.candidate) ?? 0) + countSameParents(xpath, candidate.candidate);
    }
    return result;
  }

  findValidShadowCandidates(
    descriptor: FindDescriptor,
    weightedMatchers: WeightedMatcher[],
    configuration: FindExecutionConfiguration,
    hosts: ShadowHosts,
  ): EvaluatedCandidates {
    if (!hosts.size) return this.createEmptyEvaluatedCandidates();
    return this.evaluateCandidates(descriptor, hosts.keys(), weightedMatchers, configuration);
  }

  override getMinimumScore(
    _descriptor: FindDescriptor,
    _configuration: FindExecutionConfiguration,
    _weightedMatchers: WeightedMatcher[],
    scored: ScoredCandidate[],
  ): number {
    // With nothing scored the minimum is 0.
    return (getBestScoreCandidate(scored)?.score ?? 0) * MINIMUM_PERCENTAGE_OF_BEST_SCORE;
  }

  override getFindLog(descriptor: FindDescriptor, level: FindLevel): string {
    return `Looking for ${humanizeSelector(descriptor, level)} with the closest match to model vorn has learned`;
  }
}

/** Of two calendars the page has two of each part: what tells them is what they lie in, from there outwards. */
function countSameParents(path = '', host: Element): number {
  // Moves one element up with each step compared, so the steps have to be visited in order, from
  // the host outwards.
  let parent: Element | null = host;
  const steps = path.split('/').reverse();
  const isOther = (step: string) => {
    // The index is cut off, so x-cal[2] equals any x-cal. For //html[1]/body[1]/div[2]/x-cal[2]
    // and a host x-cal in a section, the first step agrees and div does not, which gives 1.
    const isSame = parent !== null && step.replace(/\[\d+\]$/, '') === membersOf(parent).localName;
    parent = parent && parentElementOf(parent);
    return !isSame;
  };
  const first = steps.findIndex(isOther);
  // A path with a leading slash ends, when reversed, in an empty step that matches no element;
  // without one all steps may agree.
  return first < 0 ? steps.length : first;
}

function hostsInside(candidates: ScoredCandidate[]): ShadowHosts {
  // Each inner host inherits the full sum of its candidate. If two candidates lead to the same
  // host, the later score stays.
  return new Map(
    candidates.flatMap(({ candidate, score }) =>
      getChildrenShadowRoots(candidate).map((host): [Element, number] => [host, score]),
    ),
  );
}
