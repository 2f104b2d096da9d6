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
import { areAncestorAndTargetActive } from './ancestor-and-target-find-strategy.ts';
import { CompositeFindStrategy } from './composite-find-strategy.ts';
import { withContextNode } from './context-node.ts';

/** Finds the ancestor once and the target inside it; where either fails, the target alone. It polls nothing itself. */
export class AncestorAndTargetLegacyFindStrategy extends CompositeFindStrategy {
  readonly ancestorStrategy: FindStrategy;
  readonly descendantStrategy: FindStrategy;
  readonly loneTargetStrategy: FindStrategy;

  constructor(
    ancestorStrategy: FindStrategy,
    descendantStrategy: FindStrategy,
    loneTargetStrategy: FindStrategy,
    waitTimeout?: number,
    pollPeriod?: number,
  ) {
    super(waitTimeout, pollPeriod, 1, 'AncestorAndTargetLegacyFindStrategy');
    this.ancestorStrategy = ancestorStrategy;
    this.descendantStrategy = descendantStrategy;
    this.loneTargetStrategy = loneTargetStrategy;
  }

  override findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level: FindLevel = FindLevel.Element,
  ): Promise<FindResult> {
    return this.findByDescriptor(descriptor, useTimeout, configuration, level);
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
      const ancestorResult = await this.ancestorStrategy.find(ancestor, configuration, useTimeout, level);
      if (ancestorResult.success) {
        const inner = withContextNode(descriptor, ancestorResult.foundElement);
        const targetResult = await this.descendantStrategy.find(inner, configuration, useTimeout, level);
        if (targetResult.success) return composeMultiResult(inner, targetResult, ancestor, ancestorResult);
      }
    }
    return this.loneTargetStrategy.find(descriptor, configuration, useTimeout, level);
  }

  override isApplicable(descriptor: FindDescriptor, _configuration: FindExecutionConfiguration): boolean {
    return !findIsRepeatedElements(descriptor) && !findIsWaitUntil(descriptor);
  }

  override isActive(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    return areAncestorAndTargetActive(this, descriptor, configuration);
  }
}
