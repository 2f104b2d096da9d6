import { humanizeTabSelector } from '../../../find/selectors/index.ts';
import type { ItemWith } from '../flow-item.ts';
import { type AwaitedTab, AwaitTabStep as ScriptAwaitTabStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

/** Waits for a tab that the page opens. */
export class AwaitTabStep extends PlainStep {
  static override readonly type = StepType.AWAIT_TAB;

  static hasCustomFindOptions = ScriptAwaitTabStep.hasCustomFindOptions;

  tabSelector: AwaitedTab;

  constructor(tabSelector: AwaitedTab = {}) {
    super();
    this.options = { executionContext: 'background', editable: false, duplicateStepEnabled: false };
    this.tabSelector = tabSelector;
  }

  static generateStepFromVornStep(scriptStep: ScriptAwaitTabStep): AwaitTabStep {
    const { selector_type: _, ...tabSelector } = scriptStep.tab;
    return new AwaitTabStep(tabSelector);
  }

  override generateZerezuzezo(): string {
    return `await_tab(${ScriptAwaitTabStep.getZerezuzezoSelectorFromTabFindAction(this.tabSelector)})`;
  }
}

const humanizeAwaitTabStep = (step: AwaitTabStep): string =>
  `Wait for ${humanizeTabSelector(step.tabSelector)}`;

export const awaitTabKind = defineKind({
  step: AwaitTabStep,
  sentence: humanizeAwaitTabStep,
  translators: {
    'await-tab': (item: ItemWith<{ tabSelector?: AwaitedTab }>) => new AwaitTabStep(item.tabSelector),
  },
  scriptSteps: ['AwaitTab'],
});
