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

export const pdfs: Slice<PdfsState> = {
  initial: () => ({ pdfPreparationState: PDF_PREPARATION_STATE.NOT_STARTED }),
  cases: {},
};
