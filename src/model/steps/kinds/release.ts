import {
  buildStepArgumentString,
  type FindOptions,
  fieldsOf,
  type Phrase,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { ItemWith } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import type { ReleaseArgs, ReleaseStep as ScriptReleaseStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { isClickAndHoldStep } from './click-and-hold.ts';
import { ElementStep } from './element-step.ts';

/** What the release form proposes. */
export const DEFAULT_RELEASE_STEPS = 20;

export class ReleaseStep extends ElementStep {
  static override readonly type = StepType.RELEASE;
  static override readonly refusal = 'No FindDescriptor found for Release Step';

  releaseArgs: ReleaseArgs;

  constructor(
    findDescriptor?: StepFindDescriptor,
    findOptions?: FindOptions,
    releaseArgs: ReleaseArgs = { isHtml5: false },
  ) {
    super(findDescriptor, findOptions);
    this.releaseArgs = releaseArgs;
  }

  static override generateStepFromVornStep(
    scriptStep: ScriptReleaseStep,
    context: RebuildContext,
  ): ReleaseStep {
    const { findDescriptor, findOptions } = ReleaseStep.getElementFind(scriptStep, context);
    return new ReleaseStep(findDescriptor, findOptions, scriptStep.releaseArgs);
  }

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.release(${buildStepArgumentString({ params: this.releaseArgs })})`;
  }
}

export const isReleaseStep = (step: unknown): step is ReleaseStep =>
  fieldsOf(step).stepType === StepType.RELEASE;

/** The HTML5 setting of either end of a drag and drop. */
export function isHtml5DragDropStep(step: unknown): boolean {
  if (isClickAndHoldStep(step)) return Boolean(step.isHtml5);
  return isReleaseStep(step) && Boolean(step.releaseArgs?.isHtml5);
}

const sentenceOf = (step: ReleaseStep): Phrase =>
  step.releaseArgs?.isHtml5
    ? say`<b>Simulate release</b> on ${findPhrase(step)}`
    : say`<b>Release</b> on ${findPhrase(step)}`;

export const releaseKind = defineKind({
  step: ReleaseStep,
  sentence: sentenceOf,
  translators: {
    release: (item: ItemWith<Partial<ReleaseArgs> & { releaseArgs?: ReleaseArgs }>, store, findOptions) => {
      const { isHtml5 = false, place, turns, moves, restMs, tookMs, late, hasMoved, outcome } = item;
      const way = { ...(place && { place }), ...(turns && { turns }), ...(moves && { moves }) };
      const times = {
        ...(restMs !== undefined && { restMs }),
        ...(tookMs && { tookMs }),
        ...(late && { late }),
      };
      const answer = { ...(hasMoved !== undefined && { hasMoved }), ...(outcome && { outcome }) };
      const recorded = { isHtml5, ...way, ...times, ...answer };
      return new ReleaseStep(createFindDescriptor(item, store), findOptions, item.releaseArgs ?? recorded);
    },
  },
  scriptSteps: ['Release'],
});
