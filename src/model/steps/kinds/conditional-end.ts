import { say } from '../../page/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

export class EndStep extends PlainStep {
  static override readonly type = StepType.CONDITIONAL_END;

  readonly isConditionalStep = true;

  constructor() {
    super();
    this.options = { executionContext: 'background' };
  }

  static generateStepFromVornStep(): EndStep {
    return new EndStep();
  }

  override generateZerezuzezo(): string {
    return 'conditional_end()';
  }
}

export const endKind = defineKind({
  step: EndStep,
  sentence: () => say`<b>END</b>`,
  translators: { conditional_end: () => new EndStep() },
  scriptSteps: ['End'],
});
