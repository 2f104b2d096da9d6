import { say } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import { StepType } from '../step-type.ts';
import { defineElementKind, ElementStep } from './element-step.ts';

export class HoverStep extends ElementStep {
  static override readonly type = StepType.HOVER;
  static override readonly refusal = 'No FindDescriptor found for Hover Step';

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.hover()`;
  }
}

export const hoverKind = defineElementKind(
  HoverStep,
  'hover',
  'Hover',
  step => say`<b>Hover</b> over ${findPhrase(step)}`,
);
