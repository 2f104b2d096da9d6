import { say } from '../../page/index.ts';
import { findPhrase } from '../find-phrase.ts';
import { StepType } from '../step-type.ts';
import { defineElementKind, ElementStep } from './element-step.ts';

export class EnterAuthCodeStep extends ElementStep {
  static override readonly type = StepType.ENTER_AUTH_CODE;
  static override readonly refusal = 'No FindDescriptor found for Enter Auth Code Step';

  override generateZerezuzezo(): string {
    return `${this.findDescriptorToZerezuzezo()}.enter_auth_code()`;
  }
}

export const enterAuthCodeKind = defineElementKind(
  EnterAuthCodeStep,
  'enter_auth_code',
  'EnterAuthCode',
  step => say`<b>Enter</b> authentication code into ${findPhrase(step)}`,
);
