import {
  buildStepArgumentString,
  type FindOptions,
  type Phrase,
  phraseOf,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { ItemWith } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import type {
  AccessibilityCheckConfig,
  AccessibilityCheckStep as ScriptAccessibilityCheckStep,
} from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { isElementFind, type RebuildContext, StepWithFindImpl } from '../step-with-find.ts';

/** Checks an element, the current frame or the whole page against the rules of accessibility. */
export class AccessibilityCheckStep extends StepWithFindImpl {
  checkConfig?: AccessibilityCheckConfig | undefined;

  constructor(
    checkConfig?: AccessibilityCheckConfig,
    findDescriptor?: StepFindDescriptor,
    findOptions?: FindOptions,
  ) {
    super(StepType.ACCESSIBILITY_CHECK, findDescriptor, findOptions);
    this.options = { editable: true };
    this.checkConfig = checkConfig;
  }

  static getStepType(): StepType {
    return StepType.ACCESSIBILITY_CHECK;
  }

  static generateStepFromVornStep(
    scriptStep: ScriptAccessibilityCheckStep,
    context: RebuildContext,
  ): AccessibilityCheckStep {
    const { findDescriptor, findOptions } = AccessibilityCheckStep.getFindDescriptorAndFindOptions(
      scriptStep,
      context,
    );
    if (isElementFind(findDescriptor)) {
      return new AccessibilityCheckStep(scriptStep.checkConfig, findDescriptor, findOptions);
    }
    const step = new AccessibilityCheckStep(scriptStep.checkConfig);
    step.id = scriptStep.stepId();
    return step;
  }

  override generateZerezuzezo(): string {
    const args = buildStepArgumentString({ params: this.checkConfig, legacy: true }) ?? '';
    const find = this.findDescriptor ? `${this.findDescriptorToZerezuzezo()}.` : '';
    return `${find}accessibility_check(${args})`;
  }

  override inputVariables(): string[] {
    return [];
  }
}

function sentenceOf(step: AccessibilityCheckStep): Phrase {
  const { failOn, runInMainFrame } = step.checkConfig ?? {};
  const check = step.findDescriptor
    ? say`<b>Run</b> an accessibility check on ${findPhrase(step)}.`
    : runInMainFrame
      ? say`<b>Run</b> an accessibility check against the current page.`
      : say`<b>Run</b> an accessibility check against the current frame.`;
  return failOn ? phraseOf(`{} Fail on ${failOn.severity} severity or worse.`, check) : check;
}

const settings = [
  'tags',
  'rules',
  'disabledRules',
  'failOn',
  'bypassCors',
  'runInMainFrame',
  'disabledRulesOnIframes',
] as const;

export const accessibilityCheckKind = defineKind({
  step: AccessibilityCheckStep,
  sentence: sentenceOf,
  translators: {
    'accessibility-check': (item: ItemWith<Partial<AccessibilityCheckStep>>, store, findOptions) => {
      const config = Object.fromEntries(settings.map(name => [name, item[name]]));
      const isSet = settings.some(name => item[name]);
      const findDescriptor = item.findDescriptor ? createFindDescriptor(item, store) : undefined;
      return new AccessibilityCheckStep(
        item.checkConfig ?? (isSet ? config : undefined),
        findDescriptor,
        findOptions,
      );
    },
  },
  scriptSteps: ['AccessibilityCheck'],
});
