/*
 * Finds a target that was recorded inside shadow trees by first rating hosts and then running the
 * inherited ancestor and target search within the chosen ones. The score of a host is added to
 * what is found in it, so results from different trees can be compared. If the chosen hosts yield
 * nothing and the user has asked for particular values, hosts with the recorded tag name are
 * searched as well. An empty list of shadow parents leads straight to the inherited search.
 */
import {
  descriptorHasIntendedProperties,
  type FindDescriptor,
  findIsRepeatedElements,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { getChildrenShadowRoots } from '../locate/shadow-dom.ts';
import { FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import { FindLevel } from '../match/selector-variants.ts';
import { createDistanceToName, notInRow } from '../recognition/rows/compare-rows.ts';
import type { EvaluatedCandidates, FindResult, FindStrategy, ScoredCandidate } from '../types.ts';
import { AncestorAndTargetFindStrategy } from './ancestor-and-target-find-strategy.ts';
import { withContextNode } from './context-node.ts';
import { ShadowParentFindStrategy } from './shadow-parent-find-strategy.ts';

/**
 * Limits the hosts taken by name; the host with the best score may come on top, which makes four
 * at most.
 */
const mostShadowHosts = 3;

type RatedHost = Pick<ScoredCandidate, 'candidate' | 'score'>;

/** Does the same inside the shadow trees of the hosts that come closest to the recorded ones. */
export class ShadowedAncestorAndTargetFindStrategy extends AncestorAndTargetFindStrategy {
  readonly shadowRootStrategy: ShadowParentFindStrategy;

  constructor(
    ancestorStrategy: FindStrategy,
    descendantStrategy: FindStrategy,
    loneTargetStrategy: FindStrategy,
    waitTimeout?: number,
    pollPeriod?: number,
  ) {
    super(ancestorStrategy, descendantStrategy, loneTargetStrategy, waitTimeout, pollPeriod, false);
    this.setStrategyId('ShadowedAncestorAndTargetFindStrategy');
    // Built after the super call because it reads the wait timeout that the base class has settled
    // on.
    this.shadowRootStrategy = new ShadowParentFindStrategy(this.waitTimeout);
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    // An empty list counts as applicable too; only null and undefined do not.
    return descriptor.shadowParents != null;
  }

  override async findValidCandidates(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    if (!this.isApplicable(descriptor, configuration)) return this.createEmptyEvaluatedCandidates();
    if (!descriptor.shadowParents?.length) {
      return super.findValidCandidates(descriptor, useTimeout, configuration);
    }
    const shadowResult = await this.shadowRootStrategy.find(
      descriptor,
      configuration,
      useTimeout,
      FindLevel.ShadowParent,
    );
    const best = getQualifiedCandidates(shadowResult);
    // Positions are counted in one component, not across all that are like it.
    const qualified = findIsRepeatedElements(descriptor)
      ? best.slice(0, 1)
      : [...new Set([...withHostsInRow(descriptor, best).slice(0, mostShadowHosts), ...best.slice(0, 1)])];
    const found = await this.findInHosts(qualified, descriptor, configuration);
    if (found.validCandidates.length) return found;
    // A wish on the target or on one of its auxiliary descriptors is enough. Without one, a match
    // in some other component is not accepted.
    if ([descriptor, ...(descriptor.auxiliaryDescriptors ?? [])].some(descriptorHasIntendedProperties)) {
      const elsewhere = await this.findInHosts(hostsLike(descriptor), descriptor, configuration);
      if (elsewhere.validCandidates.length) return elsewhere;
    }
    const { FindAttemptDescription } = FindResultLogType;
    configuration.logger.logWebUi(
      FindAttemptDescription,
      FindResultLogSeverity.Info,
      'Unable to find element using the shadow parent.',
    );
    return this.createEmptyEvaluatedCandidates();
  }

  private async findInHosts(
    hosts: readonly RatedHost[],
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    // The trees are searched concurrently, but Promise.all keeps the order of the hosts, so the
    // merge does not depend on which search ends first.
    const sets = hosts.map(async ({ candidate, score }) =>
      addShadowParentScoreToCandidates(
        await this.getCandidatesForShadowRoot(candidate, descriptor, configuration),
        score,
      ),
    );
    return this.reduceCandidates(this.createEmptyEvaluatedCandidates(), await Promise.all(sets));
  }

  async getCandidatesForShadowRoot(
    host: Element,
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    const inner = createShadowRootContextDescriptor(descriptor, host);
    if (descriptor.auxiliaryDescriptors) {
      // Target and auxiliaries get the same host, so an ancestor in one tree is not paired with a
      // target in another.
      inner.auxiliaryDescriptors = descriptor.auxiliaryDescriptors.map(auxiliary =>
        createShadowRootContextDescriptor(auxiliary, host),
      );
    }
    // Passes false, so one host without the target does not hold up the others.
    const found = await super.findValidCandidates(inner, false, configuration);
    // Rejected candidates are dropped with the rest of the evaluation when a tree holds no valid
    // one.
    return found.validCandidates.length ? found : this.createEmptyEvaluatedCandidates();
  }
}

function createShadowRootContextDescriptor(descriptor: FindDescriptor, host: Element): FindDescriptor {
  return withContextNode(descriptor, host.shadowRoot ?? undefined);
}

/** What the user asks for may be in any component of the same kind. */
function hostsLike({ shadowParents }: FindDescriptor): RatedHost[] {
  // The last shadow parent is the innermost. If it has no tag name, no host matches and the list
  // is empty.
  const tagName = shadowParents?.at(-1)?.tag_name;
  return getChildrenShadowRoots()
    .filter(({ localName }) => localName === tagName)
    .map(candidate => ({ candidate, score: 0 }));
}

/** Of many rows that are components, the recorded one may stand anywhere: whichever says its name comes first. */
function withHostsInRow(descriptor: FindDescriptor, best: readonly RatedHost[]): RatedHost[] {
  const distanceToName = createDistanceToName(descriptor.selector);
  const inRow = hostsLike(descriptor).filter(({ candidate }) => distanceToName(candidate) < notInRow);
  // For an element in both lists the later entry wins, so a rated host keeps its score instead of
  // the 0 from hostsLike.
  const hosts = new Map([...inRow, ...best].map(host => [host.candidate, host]));
  return [...hosts.values()].sort(
    (a, b) => distanceToName(a.candidate) - distanceToName(b.candidate) || b.score - a.score,
  );
}

function getQualifiedCandidates({ findCandidates }: FindResult): ScoredCandidate[] {
  // The filter returns a new array, so sorting leaves the order in the find result untouched.
  return findCandidates.validCandidates.filter(({ score }) => score > 0).sort((a, b) => b.score - a.score);
}

function addShadowParentScoreToCandidates(
  evaluated: EvaluatedCandidates,
  score: number,
): EvaluatedCandidates {
  // Builds new objects instead of raising the scores in place. A candidate with 2.5 in a host with
  // 6 comes out with 8.5.
  return {
    ...evaluated,
    validCandidates: evaluated.validCandidates.map(candidate => ({
      ...candidate,
      score: candidate.score + score,
    })),
  };
}
