import {
  AwaitPDFDownloadAction,
  type DownloadCheckStep as ScriptDownloadCheckStep,
} from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import {
  type DownloadAssertion,
  DownloadBaseStep,
  downloadSentence,
  type FileAttributes,
  readDownloadItem,
} from './download-base.ts';

export class DownloadStep extends DownloadBaseStep {
  constructor(
    detectedProps?: FileAttributes,
    assertions?: DownloadAssertion[],
    awaitParameters?: { uuid?: string },
  ) {
    super(StepType.DOWNLOAD, 'await_download', detectedProps, assertions, awaitParameters);
  }

  static getStepType(): StepType {
    return StepType.DOWNLOAD;
  }

  static generateStepFromVornStep({ fileAttributes }: ScriptDownloadCheckStep): DownloadStep {
    return new DownloadStep(fileAttributes, DownloadStep.assertionsFor(fileAttributes), {});
  }
}

/** Whether a download's action waits for a PDF in a tab of its own. */
export const isPdfDownloadAction = (action: unknown): action is AwaitPDFDownloadAction =>
  action instanceof AwaitPDFDownloadAction && action.pdfUUID !== '';

export const downloadKind = defineKind({
  step: DownloadStep,
  sentence: downloadSentence,
  translators: { download: item => new DownloadStep(...readDownloadItem(item)) },
  scriptSteps: ['CheckDownload'],
  claims: (scriptStep: ScriptDownloadCheckStep) => !isPdfDownloadAction(scriptStep.awaitDownloadAction),
});
