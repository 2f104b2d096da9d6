import type { FindOptions, PressPlace, StepFindDescriptor } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';

import { StepType } from '../step-type.ts';
import { definePressKind, PressStep } from './press-step.ts';

export class RightClickStep extends PressStep {
  static override readonly type = StepType.RIGHT_CLICK;
  static override readonly refusal = 'No FindDescriptor found for Right Click Step';

  constructor(findDescriptor?: StepFindDescriptor, findOptions: FindOptions = {}, place?: PressPlace) {
    super(findDescriptor, findOptions, place);
  }

  override generateZerezuzezo(): string {
    return this.writePress('right_click');
  }
}

const humanizeRightClickStep = (step: RightClickStep): string => `Right click on ${findPhrase(step)}`;

export const rightClickKind = definePressKind(
  RightClickStep,
  'right-click',
  'RightClick',
  humanizeRightClickStep,
);
