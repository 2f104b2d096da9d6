import { StepType } from '../step-type.ts';
import { definePressKind, PressStep } from './press-step.ts';

export class ClickStep extends PressStep {
  static override readonly type = StepType.CLICK;
  static override readonly refusal = 'No FindDescriptor found for Click Step';

  override generateZerezuzezo(): string {
    return this.writePress('click');
  }
}

export const clickKind = definePressKind(ClickStep, 'click', 'Click', 'Click');
