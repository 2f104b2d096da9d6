import { say } from '../../page/index.ts';
import type { DownloadCheckStep as ScriptDownloadCheckStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { PDF_STEPS } from '../trainer-step.ts';
import { DownloadStep, isPdfDownloadAction } from './download.ts';
import {
  type DownloadAssertion,
  DownloadBaseStep,
  downloadSentence,
  type FileAttributes,
  readDownloadItem,
} from './download-base.ts';

/** A PDF that the page shows in a tab, where steps can test what it says. */
export class DownloadPdfStep extends DownloadBaseStep {
  tabUuid: string | undefined;

  constructor(
    detectedProps?: FileAttributes,
    assertions?: DownloadAssertion[],
    awaitParameters?: { uuid?: string },
  ) {
    super(StepType.DOWNLOAD_PDF, 'await_pdf', detectedProps, assertions, awaitParameters);
    this.mergeOptions({ feature: PDF_STEPS, timeoutMilliseconds: 60_000 });
    this.tabUuid = awaitParameters?.uuid;
  }

  static getStepType(): StepType {
    return StepType.DOWNLOAD_PDF;
  }

  static generateStepFromVornStep(scriptStep: ScriptDownloadCheckStep): DownloadBaseStep {
    const { fileAttributes, awaitDownloadAction } = scriptStep;
    if (!isPdfDownloadAction(awaitDownloadAction)) return DownloadStep.generateStepFromVornStep(scriptStep);
    const tab = { uuid: awaitDownloadAction.pdfUUID };
    return new DownloadPdfStep(fileAttributes, DownloadPdfStep.assertionsFor(fileAttributes), tab);
  }
}

export const downloadPdfKind = defineKind({
  step: DownloadPdfStep,
  sentence: step => say`<b>Testing PDF</b>: ${downloadSentence(step)}`,
  translators: { 'download-pdf': item => new DownloadPdfStep(...readDownloadItem(item)) },
  scriptSteps: ['CheckDownload'],
  claims: (scriptStep: ScriptDownloadCheckStep) => isPdfDownloadAction(scriptStep.awaitDownloadAction),
});
