// biome-ignore-all lint/complexity/noThisInStatic: subclasses say in static fields what they are
import type { FindOptions, Phrase, StepFindDescriptor } from '../../page/index.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import type { VornStep } from '../script/index.ts';
import { defineKind, type StepKind } from '../step-kind.ts';
import type { StepType } from '../step-type.ts';
import { isElementFind, type RebuildContext, StepWithFindImpl } from '../step-with-find.ts';
import type { TrainerStep } from '../trainer-step.ts';

/** A step that does one thing to a found element and needs to know nothing else. */
export class ElementStep extends StepWithFindImpl {
  static readonly type: StepType;
  /** Said of a line of script that names no element. */
  static readonly refusal: string;

  constructor(findDescriptor?: StepFindDescriptor, findOptions?: FindOptions) {
    super(new.target.type, findDescriptor, findOptions);
    this.options = { editable: true };
  }

  static getStepType(): StepType {
    return this.type;
  }

  static generateStepFromVornStep(scriptStep: VornStep, context: RebuildContext): TrainerStep {
    const { findDescriptor, findOptions } = this.getElementFind(scriptStep, context);
    return new this(findDescriptor, findOptions);
  }

  static getElementFind(scriptStep: VornStep, context: RebuildContext) {
    const found = StepWithFindImpl.getFindDescriptorAndFindOptions(scriptStep, context);
    if (!isElementFind(found.findDescriptor)) throw new Error(this.refusal);
    return found;
  }
}

export function defineElementKind(
  step: typeof ElementStep,
  listener: string,
  scriptStep: string,
  sentence: (step: ElementStep) => Phrase,
): StepKind<ElementStep> {
  return defineKind({
    step,
    sentence,
    translators: {
      [listener]: (item, store, findOptions) => new step(createFindDescriptor(item, store), findOptions),
    },
    scriptSteps: [scriptStep],
  });
}
