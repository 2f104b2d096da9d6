import {
  escapeZerezuzezoString,
  FindType,
  isEmailSelector,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import type { OpenEmailStep as ScriptOpenEmailStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { StepWithFindImpl, toEmailDescriptor } from '../step-with-find.ts';
import { MAILBOX } from '../trainer-step.ts';

export class OpenEmailStep extends StepWithFindImpl {
  /** The tab in which the e-mail opens. */
  tabUuid: string | undefined;

  constructor(findDescriptor?: StepFindDescriptor, tabUuid?: string) {
    super(StepType.OPEN_EMAIL, findDescriptor);
    this.options = { feature: MAILBOX };
    this.tabUuid = tabUuid;
  }

  static getStepType(): StepType {
    return StepType.OPEN_EMAIL;
  }

  static generateStepFromVornStep(scriptStep: ScriptOpenEmailStep): OpenEmailStep {
    const { findType, findTarget: target } = scriptStep.findAction.toDescriptor();
    if (findType !== FindType.FIND_EMAIL || !isEmailSelector(target?.selector))
      throw new Error('No FindDescriptor found for Open Email Step');
    return new OpenEmailStep(
      toEmailDescriptor(target),
      typeof scriptStep.tabUuid === 'string' ? scriptStep.tabUuid : undefined,
    );
  }

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.open_email("${escapeZerezuzezoString(this.tabUuid)}")`;
  }
}

export const openEmailKind = defineKind({
  step: OpenEmailStep,
  sentence: step => say`<b>Open</b> ${findPhrase(step)}`,
  translators: { 'open-email': item => new OpenEmailStep(item.findDescriptor, item.tabUuid) },
  scriptSteps: ['OpenEmail'],
});
