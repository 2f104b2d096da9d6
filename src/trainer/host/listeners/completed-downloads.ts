import { FILE_MIME_TYPE_PROPERTY, FILE_NAME_PROPERTY, PDF_STEPS } from '../../../model/steps/index.ts';
import { isFeaturePresentInAccount } from '../../store/account-features.ts';
import { shouldListenForTrainedStep } from '../../store/selectors.ts';
import { type DownloadRecord, downloadComplete } from '../../store/slices/downloads.ts';
import {
  detectedPdf,
  downloadPdfComplete,
  isPdfDetected,
  showPdfTestingPrompt,
} from '../../store/slices/pdfs.ts';
import { dispatch, getState } from '../../store/store.ts';
import type { RecordTrainedStep } from '../recorder.ts';

function isPdfDownload(download: DownloadRecord): boolean {
  const type = String(download[FILE_MIME_TYPE_PROPERTY] ?? '');
  return type === 'application/pdf' || String(download[FILE_NAME_PROPERTY]).toLowerCase().endsWith('.pdf');
}

/** False: it is no PDF that this workspace can test. */
function takeAsPdf(download: DownloadRecord): boolean {
  const { billing, pdfs } = getState();
  if (!isPdfDownload(download) || !isFeaturePresentInAccount(billing, PDF_STEPS.id)) return false;
  if (!isPdfDetected(pdfs, download.final_url)) dispatch(detectedPdf(download.final_url));
  dispatch(downloadPdfComplete(download));
  return true;
}

/** While a test is trained: a step, or the question whether to test the PDF. */
export const handleDownloadComplete = (record: RecordTrainedStep) => (download: DownloadRecord) => {
  // A replay has a listener of its own, and asks nothing. Its downloads may come when it is over.
  if (getState().downloads.areOfReplay) return;
  if (takeAsPdf(download)) dispatch(showPdfTestingPrompt());
  else if (shouldListenForTrainedStep(getState())) recordDownloadStep(record, download);
};

function recordDownloadStep(record: RecordTrainedStep, download: DownloadRecord): void {
  const item = { action: 'record', listener: 'download', detectedDownloadEvent: download };
  void record(item, undefined, undefined, true, false);
}

/** While steps are replayed. */
export function handleDownloadCompleteForReplay(download: DownloadRecord): void {
  takeAsPdf(download);
  dispatch(downloadComplete(download));
}
