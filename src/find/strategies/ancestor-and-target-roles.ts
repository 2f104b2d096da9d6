/*
 * Keeps three strategies by role and answers from them whether a find still has something to run.
 * How the roles are played is left to the subclass, whose `findByDescriptor` receives the
 * descriptor directly, without a loop over variants at this level.
 */
import { type FindDescriptor, getAncestorDescriptor } from '../../model/page/index.ts';
import type { FindExecutionConfiguration } from '../action/execution-configuration.ts';
import type { FindLevel } from '../match/selector-variants.ts';
import type { FindResult, FindStrategy } from '../types.ts';
import { CompositeFindStrategy } from './composite-find-strategy.ts';

/** Lets others find an ancestor, the target inside it, and the target without regard to any ancestor. */
export abstract class AncestorAndTargetRoles extends CompositeFindStrategy {
  constructor(
    readonly ancestorStrategy: FindStrategy,
    readonly descendantStrategy: FindStrategy,
    readonly loneTargetStrategy: FindStrategy,
    waitTimeout: number | undefined,
    pollPeriod: number | undefined,
    strategyId: string,
  ) {
    super(waitTimeout, pollPeriod, 1, strategyId);
  }

  /** The strategies inside go through the selector variants. */
  override findWithOverrides(
    descriptor: FindDescriptor,
    useTimeout: boolean,
    configuration: FindExecutionConfiguration,
    level?: FindLevel,
  ): Promise<FindResult> {
    // An absent level is passed on as undefined, so a default declared by the subclass's
    // `findByDescriptor` still takes effect.
    return this.findByDescriptor(descriptor, useTimeout, configuration, level);
  }

  /**
   * The lone target is enough by itself. Otherwise both halves must be active: with the ancestor
   * active but the descendant finished, the answer is false.
   */
  override isActive(descriptor: FindDescriptor, configuration: FindExecutionConfiguration): boolean {
    if (this.loneTargetStrategy.isActive(descriptor, configuration)) return true;
    const ancestor = getAncestorDescriptor(descriptor);
    return (
      ancestor !== undefined &&
      this.ancestorStrategy.isActive(ancestor, configuration) &&
      this.descendantStrategy.isActive(descriptor, configuration)
    );
  }
}
