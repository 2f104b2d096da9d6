import type { FindOptions, StepFindDescriptor } from '../../page/index.ts';
import type { PressArgs } from '../script/index.ts';
import { StepType } from '../step-type.ts';
import { definePressKind, PressStep } from './press-step.ts';

export class RightClickStep extends PressStep {
  static override readonly type = StepType.RIGHT_CLICK;
  static override readonly refusal = 'No FindDescriptor found for Right Click Step';

  constructor(findDescriptor?: StepFindDescriptor, findOptions: FindOptions = {}, press?: PressArgs) {
    super(findDescriptor, findOptions, press);
  }

  override generateZerezuzezo(): string {
    return this.writePress('right_click');
  }
}

export const rightClickKind = definePressKind(RightClickStep, 'right-click', 'RightClick', 'Right click');
