import type { FindOptions, StepFindDescriptor } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext, ScriptStep } from '../step-with-find.ts';
import { ElementStep } from './element-step.ts';

export class ClickAndHoldStep extends ElementStep {
  static override readonly type = StepType.CLICK_HOLD;
  static override readonly refusal = 'No FindDescriptor found for Click and Hold Step';

  /** The drag that begins here is simulated with HTML5 drag events. */
  isHtml5: boolean;

  constructor(findDescriptor?: StepFindDescriptor, findOptions?: FindOptions, isHtml5 = false) {
    super(findDescriptor, findOptions);
    this.isHtml5 = isHtml5;
  }

  static override generateStepFromVornStep(
    scriptStep: ScriptStep,
    context: RebuildContext,
  ): ClickAndHoldStep {
    const { findDescriptor, findOptions } = ClickAndHoldStep.getElementFind(scriptStep, context);
    return new ClickAndHoldStep(findDescriptor, findOptions, scriptStep.clickArgs?.isHtml5);
  }

  isHtml5ToZerezuzezo(): string {
    return `{isHtml5:${this.isHtml5 === true}}`;
  }

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.click_and_hold(${this.isHtml5ToZerezuzezo()})`;
  }
}

export const isClickAndHoldStep = (step: any): step is ClickAndHoldStep =>
  step?.stepType === StepType.CLICK_HOLD;

export const humanizeClickAndHoldStep = (step: ClickAndHoldStep): string =>
  `${step.isHtml5 ? 'Simulate click and hold' : 'Click and hold'} on ${findPhrase(step)}`;

export const clickAndHoldKind = defineKind({
  step: ClickAndHoldStep,
  sentence: humanizeClickAndHoldStep,
  translators: {
    click_hold: (item, store, findOptions) =>
      new ClickAndHoldStep(createFindDescriptor(item, store), findOptions, item.isHtml5),
  },
  scriptSteps: ['ClickAndHold'],
});
