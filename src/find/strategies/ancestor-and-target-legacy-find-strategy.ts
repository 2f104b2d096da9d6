/*
 * Chains three strategies for one descriptor and hands the element found by the first to the
 * second as its context node. The timeout flag and the level go to each stage unchanged, so any
 * waiting happens inside those strategies. Descriptors for repeated elements or a wait-until are
 * turned down before a stage runs.
 */
import {
  type FindDescriptor,
  findIsRepeatedElements,
  findIsWaitUntil,
  getAncestorDescriptor,
} from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import { composeMultiResult, toFailedResult } from '../action/find-results.ts';
import { FindLevel } from '../match/selector-variants.ts';
import type { FindResult, FindStrategy } from '../types.ts';
import { AncestorAndTargetRoles } from './ancestor-and-target-roles.ts';
import { withContextNode } from './context-node.ts';

/** Finds the ancestor once and the target inside it; where either fails, the target alone. It polls nothing itself. */
export class AncestorAndTargetLegacyFindStrategy extends AncestorAndTargetRoles {
  constructor(
    ancestorStrategy: FindStrategy,
    descendantStrategy: FindStrategy,
    loneTargetStrategy: FindStrategy,
    waitTimeout?: number,
    pollPeriod?: number,
  ) {
    const id = 'AncestorAndTargetLegacyFindStrategy';
    super(ancestorStrategy, descendantStrategy, loneTargetStrategy, waitTimeout, pollPeriod, id);
  }

  override async findByDescriptor(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    if (!this.isApplicable(descriptor, configuration)) {
      return toFailedResult(this.getStrategyId(), descriptor);
    }
    const ancestor = getAncestorDescriptor(descriptor);
    if (ancestor) {
      // The mark goes on a copy; the descriptor's own ancestor stays as it was and is what the
      // combined result receives.
      const around = { ...ancestor, isAncestor: true };
      const ancestorResult = await this.ancestorStrategy.find(around, configuration, useTimeout, level);
      if (ancestorResult.success) {
        const inner = withContextNode(descriptor, ancestorResult.foundElement);
        const targetResult = await this.descendantStrategy.find(inner, configuration, useTimeout, level);
        if (targetResult.success) return composeMultiResult(inner, targetResult, ancestor, ancestorResult);
      }
    }
    // Gets the descriptor as it came in, not `inner`, so an ancestor that was found but did not
    // contain the target no longer confines the search.
    return this.loneTargetStrategy.find(descriptor, configuration, useTimeout, level);
  }

  /**
   * One of the two traits is enough to refuse: a repeated-elements descriptor fails here even if
   * it waits for nothing.
   */
  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return !findIsRepeatedElements(descriptor) && !findIsWaitUntil(descriptor);
  }
}
