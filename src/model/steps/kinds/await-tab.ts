import { tabPhrase } from '../../../find/selectors/index.ts';
import { say } from '../../page/index.ts';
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

export const awaitTabKind = defineKind({
  step: AwaitTabStep,
  sentence: step => say`<b>Wait</b> for ${tabPhrase(step.tabSelector)}`,
  translators: {
    'await-tab': (item: ItemWith<{ tabSelector?: AwaitedTab }>) => new AwaitTabStep(item.tabSelector),
  },
  scriptSteps: ['AwaitTab'],
});
