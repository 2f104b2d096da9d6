import { findPhrase } from '../find-phrase.ts';
import { StepType } from '../step-type.ts';
import { defineElementKind, ElementStep } from './element-step.ts';

export class DoubleClickStep extends ElementStep {
  static override readonly type = StepType.DOUBLE_CLICK;
  static override readonly refusal = 'No FindDescriptor found for Double Click Step';

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.double_click()`;
  }
}

export const humanizeDoubleClickStep = (step: DoubleClickStep): string =>
  `Double-click on ${findPhrase(step)}`;

export const doubleClickKind = defineElementKind(
  DoubleClickStep,
  'double-click',
  'DoubleClick',
  humanizeDoubleClickStep,
);
