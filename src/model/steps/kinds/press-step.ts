// biome-ignore-all lint/complexity/noThisInStatic: subclasses say in static fields what they are
import {
  buildStepArgumentString,
  type FindOptions,
  type PressPlace,
  placeIn,
  type StepFindDescriptor,
} from '../../page/index.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import type { VornStep } from '../script/index.ts';
import { defineKind, type StepKind } from '../step-kind.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { ElementStep } from './element-step.ts';

/** One press on an element, in its middle unless the place counts. */
export class PressStep extends ElementStep {
  place?: PressPlace;

  constructor(findDescriptor?: StepFindDescriptor, findOptions?: FindOptions, place?: PressPlace) {
    super(findDescriptor, findOptions);
    if (place) this.place = place;
  }

  static override generateStepFromVornStep(scriptStep: VornStep, context: RebuildContext): PressStep {
    const { findDescriptor, findOptions } = this.getElementFind(scriptStep, context);
    return new this(findDescriptor, findOptions, placeIn(scriptStep.args?.[0]).place);
  }

  protected writePress(verb: string): string {
    const { place } = this;
    const argument = place ? buildStepArgumentString({ params: { place } }) : '';
    return `${this.findDescriptorToZerezuzezo()}.${verb}(${argument})`;
  }
}

export function definePressKind(
  step: typeof PressStep,
  listener: string,
  scriptStep: string,
  sentence: (step: PressStep) => string,
): StepKind<PressStep> {
  return defineKind({
    step,
    sentence,
    translators: {
      [listener]: (item, store, findOptions) =>
        new step(createFindDescriptor(item, store), findOptions, item.place),
    },
    scriptSteps: [scriptStep],
  });
}
