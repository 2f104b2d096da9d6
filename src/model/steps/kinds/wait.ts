import { type Part, type Phrase, say } from '../../page/index.ts';
import type { ItemWith } from '../flow-item.ts';
import type { WaitStep as ScriptWaitStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

export class WaitStep extends PlainStep {
  static override readonly type = StepType.WAIT;

  waitTimeMilliSeconds: number;

  constructor(waitTimeMilliSeconds = 0) {
    super();
    this.options = { executionContext: 'background', editable: true };
    this.waitTimeMilliSeconds = waitTimeMilliSeconds;
  }

  static generateStepFromVornStep(scriptStep: ScriptWaitStep): WaitStep {
    return new WaitStep(scriptStep.milliseconds);
  }

  override generateZerezuzezo(): string {
    return `wait(${this.waitTimeMilliSeconds})`;
  }
}

/** The form says it with a gap, as long as nobody has said how long. */
export const waitSentence = (seconds: Part): Phrase => say`<b>Wait</b> for ${seconds} seconds`;

export const waitKind = defineKind({
  step: WaitStep,
  sentence: step => waitSentence(step.waitTimeMilliSeconds / 1000),
  translators: {
    wait: (item: ItemWith<{ waitTimeMilliSeconds?: number }>) => new WaitStep(item.waitTimeMilliSeconds),
  },
  scriptSteps: ['Wait'],
});
