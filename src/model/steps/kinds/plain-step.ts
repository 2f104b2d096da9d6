// biome-ignore-all lint/complexity/noThisInStatic: subclasses say in static fields what they are
import { BaseStep } from '../base-step.ts';
import type { StepType } from '../step-type.ts';

export const NO_SENTENCE = 'Invalid step; humanized description cannot be generated.';

/** A step that finds nothing: it acts on the page, on the browser or on the run of the test. */
export class PlainStep extends BaseStep {
  static readonly type: StepType;

  constructor() {
    super(new.target.type);
  }

  static getStepType(): StepType {
    return this.type;
  }
}
