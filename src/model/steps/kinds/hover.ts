import { type FindOptions, type StepFindDescriptor, say } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { PressArgs } from '../script/index.ts';
import { StepType } from '../step-type.ts';
import { definePressKind, PressStep } from './press-step.ts';

/** In the middle, unless the page brings up something else for another place. */
export class HoverStep extends PressStep {
  static override readonly type = StepType.HOVER;
  static override readonly refusal = 'No FindDescriptor found for Hover Step';

  constructor(findDescriptor?: StepFindDescriptor, findOptions?: FindOptions, press?: PressArgs) {
    super(findDescriptor, findOptions, press);
  }

  override generateZerezuzezo(): string {
    return this.writePress('hover');
  }
}

export const hoverKind = {
  ...definePressKind(HoverStep, 'hover', 'Hover', 'Hover'),
  sentence: (step: HoverStep) => say`<b>Hover</b> over ${findPhrase(step)}`,
};
