import type { StoreAction } from '../actions.ts';
import { getPdfTestPromptPath, trainerNavigation } from '../navigation.ts';
import type { Slice } from '../slice.ts';
import type { DownloadRecord } from './downloads.ts';

export enum PDF_PREPARATION_STATE {
  NOT_STARTED = 'NOT_STARTED',
  DETECTED = 'DETECTED',
  STARTED = 'STARTED',
}

export interface PdfsState {
  downloadPdfStatus?: { totalBytes: number; downloadedBytes: number };
  mostRecentPdfDownloadMetadata?: DownloadRecord;
  mostRecentDetectedPdfRequest?: { pdfUrl: string; requestHeaders?: unknown; requestDetails?: unknown };
  replayPdfUuid?: string;
  signedDownloadUrl?: string;
  pdfPreparationState: PDF_PREPARATION_STATE;
  uploadedPdfUuid?: string;
  uploadPdfStatus?: { totalBytes: number; uploadedBytes: number };
}

export const PDF_DETECTED = 'PDF_DETECTED';
export const DOWNLOAD_PDF_COMPLETE = 'DOWNLOAD_PDF_COMPLETE';

export const detectedPdf = (pdfUrl: string | undefined): StoreAction => ({ type: PDF_DETECTED, pdfUrl });
export const downloadPdfComplete = (download: DownloadRecord): StoreAction => ({
  type: DOWNLOAD_PDF_COMPLETE,
  download,
});
/** The trainer window asks whether to test the PDF. */
export const showPdfTestingPrompt = (): StoreAction => trainerNavigation(getPdfTestPromptPath());

export const isPdfDetected = ({ mostRecentDetectedPdfRequest }: PdfsState): boolean =>
  mostRecentDetectedPdfRequest !== undefined;

export const pdfs: Slice<PdfsState> = {
  initial: () => ({ pdfPreparationState: PDF_PREPARATION_STATE.NOT_STARTED }),
  cases: {},
};
