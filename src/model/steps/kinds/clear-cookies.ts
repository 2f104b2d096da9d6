import { say } from '../../page/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

export class ClearCookiesStep extends PlainStep {
  static override readonly type = StepType.CLEAR_COOKIES;

  constructor() {
    super();
    this.options = { executionContext: 'background', editable: false };
  }

  static generateStepFromVornStep(): ClearCookiesStep {
    return new ClearCookiesStep();
  }

  override generateZerezuzezo(): string {
    return 'clear_cookies()';
  }
}

export const clearCookiesKind = defineKind({
  step: ClearCookiesStep,
  sentence: () => say`<b>Clear cookies</b> from the current domain`,
  translators: { 'clear-cookies': () => new ClearCookiesStep() },
  scriptSteps: ['ClearCookies'],
});
