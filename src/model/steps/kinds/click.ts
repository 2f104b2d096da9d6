import { StepType } from '../step-type.ts';
import { definePressKind, humanizePress, PressStep } from './press-step.ts';

export class ClickStep extends PressStep {
  static override readonly type = StepType.CLICK;
  static override readonly refusal = 'No FindDescriptor found for Click Step';

  override generateZerezuzezo(): string {
    return this.writePress('click');
  }
}

const humanizeClickStep = (step: ClickStep): string => humanizePress(step, 'Click');

export const clickKind = definePressKind(ClickStep, 'click', 'Click', humanizeClickStep);
