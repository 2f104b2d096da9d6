import { type FindDescriptor, findIsRepeatedElements } from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { FindResultLogSeverity, FindResultLogType } from '../match/constants.ts';
import { FindLevel } from '../match/selector-variants.ts';
import type { EvaluatedCandidates, FindResult, FindStrategy, ScoredCandidate } from '../types.ts';
import { AncestorAndTargetFindStrategy } from './ancestor-and-target-find-strategy.ts';
import { withContextNode } from './context-node.ts';
import { ShadowParentFindStrategy } from './shadow-parent-find-strategy.ts';

const mostShadowHosts = 3;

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
    this.shadowRootStrategy = new ShadowParentFindStrategy(this.waitTimeout);
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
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
    // Positions are counted in one component, not across all that are like it.
    const mostHosts = findIsRepeatedElements(descriptor) ? 1 : mostShadowHosts;
    const sets = getQualifiedCandidates(shadowResult, mostHosts).map(async ({ candidate, score }) =>
      addShadowParentScoreToCandidates(
        await this.getCandidatesForShadowRoot(candidate, descriptor, configuration),
        score,
      ),
    );
    const found = this.reduceCandidates(this.createEmptyEvaluatedCandidates(), await Promise.all(sets));
    if (found.validCandidates.length) return found;
    const { FindAttemptDescription } = FindResultLogType;
    configuration.logger.logWebUi(
      FindAttemptDescription,
      FindResultLogSeverity.Info,
      'Unable to find element using the shadow parent.',
    );
    return this.createEmptyEvaluatedCandidates();
  }

  async getCandidatesForShadowRoot(
    host: Element,
    descriptor: FindDescriptor,
    configuration: FindExecutionConfiguration,
  ): Promise<EvaluatedCandidates> {
    const inner = createShadowRootContextDescriptor(descriptor, host);
    if (descriptor.auxiliaryDescriptors) {
      inner.auxiliaryDescriptors = descriptor.auxiliaryDescriptors.map(auxiliary =>
        createShadowRootContextDescriptor(auxiliary, host),
      );
    }
    const found = await super.findValidCandidates(inner, false, configuration);
    return found.validCandidates.length ? found : this.createEmptyEvaluatedCandidates();
  }
}

function createShadowRootContextDescriptor(descriptor: FindDescriptor, host: Element): FindDescriptor {
  return withContextNode(descriptor, host.shadowRoot ?? undefined);
}

function getQualifiedCandidates({ findCandidates }: FindResult, most: number): ScoredCandidate[] {
  return findCandidates.validCandidates
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .slice(0, most);
}

function addShadowParentScoreToCandidates(
  evaluated: EvaluatedCandidates,
  score: number,
): EvaluatedCandidates {
  return {
    ...evaluated,
    validCandidates: evaluated.validCandidates.map(candidate => ({
      ...candidate,
      score: candidate.score + score,
    })),
  };
}
