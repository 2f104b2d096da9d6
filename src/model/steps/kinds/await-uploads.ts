import { inEnglish, say } from '../../page/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PlainStep } from './plain-step.ts';

const sentence = say`<b>Wait</b> for uploads`;

/** Waits until the page has sent the files that were given to it. */
class AwaitUploadStep extends PlainStep {
  static override readonly type = StepType.AWAIT_UPLOAD;

  constructor() {
    super();
    this.options = { executionContext: 'background', editable: false };
  }

  static generateStepFromVornStep(): AwaitUploadStep {
    return new AwaitUploadStep();
  }

  humanize(): string {
    return inEnglish(sentence);
  }

  override generateZerezuzezo(): string {
    return 'await_uploads()';
  }
}

export const awaitUploadsKind = defineKind<AwaitUploadStep>({
  step: AwaitUploadStep,
  sentence: () => sentence,
  translators: { 'await-uploads': () => new AwaitUploadStep() },
  scriptSteps: ['AwaitUploads'],
});
