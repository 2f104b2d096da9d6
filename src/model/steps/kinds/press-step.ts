// biome-ignore-all lint/complexity/noThisInStatic: subclasses say in static fields what they are
import {
  buildStepArgumentString,
  type FindOptions,
  type PressPlace,
  type StepFindDescriptor,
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
  altKey?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  shiftKey?: boolean;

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
export function humanizePress(step: PressStep, doing: string): string {
  const held = modifierKeys.filter(key => step[key]).map(key => `${MODIFIER_KEY_HUMANIZED_MAP[key]}+`);
  const said = held.length ? doing.toLowerCase() : doing;
  return `${held.join('')}${said} on ${findPhrase(step)}`;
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
        new step(createFindDescriptor(item, store), findOptions, pressArgsIn(item)),
    },
    scriptSteps: [scriptStep],
  });
}
