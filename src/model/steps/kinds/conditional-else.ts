import { say } from '../../page/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

export class ElseStep extends PlainStep {
  static override readonly type = StepType.CONDITIONAL_ELSE;

  readonly isConditionalStep = true;

  constructor() {
    super();
    this.options = { executionContext: 'background' };
  }

  static generateStepFromVornStep(): ElseStep {
    return new ElseStep();
  }

  override generateZerezuzezo(): string {
    return 'conditional_else()';
  }
}

export const elseKind = defineKind({
  step: ElseStep,
  sentence: () => say`<b>ELSE</b>`,
  translators: { conditional_else: () => new ElseStep() },
  scriptSteps: ['Else'],
});
