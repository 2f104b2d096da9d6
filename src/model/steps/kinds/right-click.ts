import type { FindOptions, StepFindDescriptor } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import { StepType } from '../step-type.ts';
import { defineElementKind, ElementStep } from './element-step.ts';

export class RightClickStep extends ElementStep {
  static override readonly type = StepType.RIGHT_CLICK;
  static override readonly refusal = 'No FindDescriptor found for Right Click Step';

  constructor(findDescriptor?: StepFindDescriptor, findOptions: FindOptions = {}) {
    super(findDescriptor, findOptions);
  }

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.right_click()`;
  }
}

export const humanizeRightClickStep = (step: RightClickStep): string => `Right click on ${findPhrase(step)}`;

export const rightClickKind = defineElementKind(
  RightClickStep,
  'right-click',
  'RightClick',
  humanizeRightClickStep,
);
