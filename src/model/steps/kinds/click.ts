import { findPhrase } from '../find-phrase.ts';
import { StepType } from '../step-type.ts';
import { defineElementKind, ElementStep } from './element-step.ts';

export class ClickStep extends ElementStep {
  static override readonly type = StepType.CLICK;
  static override readonly refusal = 'No FindDescriptor found for Click Step';

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.click()`;
  }
}

export const humanizeClickStep = (step: ClickStep): string => `Click on ${findPhrase(step)}`;

export const clickKind = defineElementKind(ClickStep, 'click', 'Click', humanizeClickStep);
