import { type FindOptions, fieldsOf, type Phrase, type StepFindDescriptor, say } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { ItemWith } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import {
  type HoldArgs,
  holdArgsIn,
  type ClickAndHoldStep as ScriptClickAndHoldStep,
  writeClickArgs,
} from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { PressStep } from './press-step.ts';

export class ClickAndHoldStep extends PressStep {
  static override readonly type = StepType.CLICK_HOLD;
  static override readonly refusal = 'No FindDescriptor found for Click and Hold Step';

  /** The drag that begins here is simulated with HTML5 drag events. */
  isHtml5: boolean;
  start?: NonNullable<HoldArgs['start']>;
  moves?: NonNullable<HoldArgs['moves']>;

  constructor(
    findDescriptor?: StepFindDescriptor,
    findOptions?: FindOptions,
    isHtml5 = false,
    hold?: HoldArgs,
  ) {
    super(findDescriptor, findOptions, hold);
    this.isHtml5 = isHtml5;
    if (hold?.start) this.start = hold.start;
    if (hold?.moves) this.moves = hold.moves;
  }

  static override generateStepFromVornStep(
    scriptStep: ScriptClickAndHoldStep,
    context: RebuildContext,
  ): ClickAndHoldStep {
    const { findDescriptor, findOptions } = ClickAndHoldStep.getElementFind(scriptStep, context);
    const { isHtml5, ...hold } = scriptStep.clickArgs ?? {};
    return new ClickAndHoldStep(findDescriptor, findOptions, isHtml5, hold);
  }

  isHtml5ToZerezuzezo(): string {
    return writeClickArgs({ isHtml5: this.isHtml5 === true, ...holdArgsIn(this) });
  }

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.click_and_hold(${this.isHtml5ToZerezuzezo()})`;
  }
}

export const isClickAndHoldStep = (step: unknown): step is ClickAndHoldStep =>
  fieldsOf(step).stepType === StepType.CLICK_HOLD;

const sentenceOf = (step: ClickAndHoldStep): Phrase =>
  step.isHtml5
    ? say`<b>Simulate click and hold</b> on ${findPhrase(step)}`
    : say`<b>Click and hold</b> on ${findPhrase(step)}`;

export const clickAndHoldKind = defineKind({
  step: ClickAndHoldStep,
  sentence: sentenceOf,
  translators: {
    click_hold: (item: ItemWith<{ isHtml5?: boolean }>, store, findOptions) =>
      new ClickAndHoldStep(createFindDescriptor(item, store), findOptions, item.isHtml5, holdArgsIn(item)),
  },
  scriptSteps: ['ClickAndHold'],
});
