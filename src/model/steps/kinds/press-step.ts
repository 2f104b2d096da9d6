// biome-ignore-all lint/complexity/noThisInStatic: subclasses say in static fields what they are
import {
  buildStepArgumentString,
  type Caret,
  type FindOptions,
  type Phrase,
  type PressPlace,
  phraseOf,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import { MODIFIER_KEY_HUMANIZED_MAP, modifierKeys } from '../keys.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import { type PressArgs, pressArgsIn, type VornStep } from '../script/index.ts';
import { defineKind, type StepKind } from '../step-kind.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { ElementStep } from './element-step.ts';

/** One press on an element, in its middle unless the place counts. */
export class PressStep extends ElementStep implements PressArgs {
  place?: PressPlace;
  caret?: Caret;
  altKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  shiftKey?: boolean;
  heldMs?: number;
  afterMs?: number;
  savedTo?: string;

  constructor(findDescriptor?: StepFindDescriptor, findOptions?: FindOptions, press?: PressArgs) {
    super(findDescriptor, findOptions);
    Object.assign(this, press);
  }

  static override generateStepFromVornStep(scriptStep: VornStep, context: RebuildContext): PressStep {
    const { findDescriptor, findOptions } = this.getElementFind(scriptStep, context);
    return new this(findDescriptor, findOptions, pressArgsIn(scriptStep.args?.[0]));
  }

  protected writePress(verb: string): string {
    const press = pressArgsIn(this);
    const argument = Object.keys(press).length ? buildStepArgumentString({ params: press }) : '';
    return `${this.findDescriptorToZerezuzezo()}.${verb}(${argument})`;
  }
}

/** "Ctrl+click": as people say it. */
function pressPhrase(step: PressStep, doing: string): Phrase {
  const held = modifierKeys.filter(key => step[key]).map(key => MODIFIER_KEY_HUMANIZED_MAP[key]);
  const pressed = held.length
    ? phraseOf(`<b>{}+${doing.toLowerCase()}</b> on {}`, held.join('+'), findPhrase(step))
    : phraseOf(`<b>${doing}</b> on {}`, findPhrase(step));
  return step.heldMs ? say`${pressed} for ${Math.round(step.heldMs / 100) / 10} seconds` : pressed;
}

export function definePressKind(
  step: typeof PressStep,
  listener: string,
  scriptStep: string,
  doing: string,
): StepKind<PressStep> {
  return defineKind({
    step,
    sentence: step => pressPhrase(step, doing),
    translators: {
      [listener]: (item, store, findOptions) =>
        new step(createFindDescriptor(item, store), findOptions, pressArgsIn(item)),
    },
    scriptSteps: [scriptStep],
  });
}
