import {
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import { getPdfTestPromptPath, trainerNavigation } from '../navigation.ts';
import type { Slice } from '../slice.ts';
import type { DownloadRecord } from './downloads.ts';

export enum PDF_PREPARATION_STATE {
  NOT_STARTED = 'NOT_STARTED',
  DETECTED = 'DETECTED',
  STARTED = 'STARTED',
}

/** How the test browser has asked for a PDF. */
export interface DetectedPdfRequest {
  /** Absent for a download whose address the browser does not tell. */
  pdfUrl: string | undefined;
  requestHeaders?: { name: string; value?: string }[];
  requestDetails?: { method?: string; postData?: string; [more: string]: unknown };
}

export interface PdfsState {
  downloadPdfStatus?: { totalBytes: number; downloadedBytes: number };
  mostRecentPdfDownloadMetadata?: DownloadRecord;
  mostRecentDetectedPdfRequest?: DetectedPdfRequest;
  /** Of the step that is replayed. */
  replayPdfUuid?: string;
  signedDownloadUrl?: string;
  pdfPreparationState: PDF_PREPARATION_STATE;
  /** Of the PDF prepared last. */
  uploadedPdfUuid?: string;
  uploadPdfStatus?: { totalBytes: number; uploadedBytes: number };
}

export enum PdfActionTypes {
  PDF_DETECTED = 'PDF_DETECTED',
  START_PDF_TESTING = 'START_PDF_TESTING',
  SKIP_PDF_TESTING = 'SKIP_PDF_TESTING',
  RESET_PDF_TESTING = 'RESET_PDF_TESTING',
  REPLAY_PDF_TESTING = 'REPLAY_PDF_TESTING',
  SAVE_SIGNED_DOWNLOAD_URL = 'SAVE_SIGNED_DOWNLOAD_URL',
  SAVE_PDF_UUID_ON_REPLAY = 'SAVE_PDF_UUID_ON_REPLAY',
  DOWNLOAD_PDF_COMPLETE = 'DOWNLOAD_PDF_COMPLETE',
  PDF_DOWNLOAD_STATUS = 'PDF_DOWNLOAD_STATUS',
  PDF_UPLOAD_STATUS = 'PDF_UPLOAD_STATUS',
  PREPARING_PDF_VIEWER_COMPLETE = 'PREPARING_PDF_VIEWER_COMPLETE',
  PDF_PREPARATION_CANCELLED = 'PDF_PREPARATION_CANCELLED',
  PDF_PREPARATION_FAILED = 'PDF_PREPARATION_FAILED',
}
const Type = PdfActionTypes;

export const detectedPdf = (
  pdfUrl: string | undefined,
  requestHeaders?: DetectedPdfRequest['requestHeaders'],
  requestDetails?: DetectedPdfRequest['requestDetails'],
) => ({ type: Type.PDF_DETECTED, pdfUrl, requestHeaders, requestDetails });
export const startPdfTesting = (): StoreAction => ({ type: Type.START_PDF_TESTING });
/** For hosts that embed the trainer. */
export const resetPdfTesting = (): StoreAction => ({ type: Type.RESET_PDF_TESTING });
export const pdfTestingFailed = (): StoreAction => ({ type: Type.PDF_PREPARATION_FAILED });
export const saveSignedDownloadUrl = (signedDownloadUrl: string) => ({
  type: Type.SAVE_SIGNED_DOWNLOAD_URL,
  signedDownloadUrl,
});
export const savePdfUuidOnReplay = (uuid: string) => ({
  type: Type.SAVE_PDF_UUID_ON_REPLAY,
  uuid,
});
export const downloadPdfComplete = (download: DownloadRecord) => ({
  type: Type.DOWNLOAD_PDF_COMPLETE,
  download,
});
export const updatePdfDownloadStatus = (loaded: number, total: number) => ({
  type: Type.PDF_DOWNLOAD_STATUS,
  downloadedBytes: loaded,
  totalBytes: total,
});
export const updatePdfUploadStatus = (loaded: number, total: number) => ({
  type: Type.PDF_UPLOAD_STATUS,
  uploadedBytes: loaded,
  totalBytes: total,
});
/** The prepared PDF is shown in a tab. */
export const preparingPdfViewerComplete = (uuid: string) => ({
  type: Type.PREPARING_PDF_VIEWER_COMPLETE,
  uuid,
});

/** The trainer window asks whether to test the PDF. */
export const showPdfTestingPrompt = (): StoreAction => trainerNavigation(getPdfTestPromptPath());

/** One that a replay or a question without an answer has left behind is another PDF. */
export const isPdfDetected = (
  { mostRecentDetectedPdfRequest: detected }: PdfsState,
  pdfUrl: string | undefined,
): boolean => detected !== undefined && detected.pdfUrl === pdfUrl;

const initial = (): PdfsState => ({ pdfPreparationState: PDF_PREPARATION_STATE.NOT_STARTED });

export const pdfs: Slice<PdfsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [Type.RESET_PDF_TESTING]: initial,
    [Type.SKIP_PDF_TESTING]: initial,
    [Type.PDF_PREPARATION_CANCELLED]: initial,
    [Type.PDF_PREPARATION_FAILED]: initial,
    [Type.PDF_DETECTED]: (_, { pdfUrl, requestHeaders, requestDetails }: ActionOf<typeof detectedPdf>) => ({
      pdfPreparationState: PDF_PREPARATION_STATE.DETECTED,
      mostRecentDetectedPdfRequest: { pdfUrl, requestHeaders, ...(requestDetails && { requestDetails }) },
    }),
    [Type.START_PDF_TESTING]: ({ downloadPdfStatus: _, uploadPdfStatus: _upload, ...state }) => ({
      ...state,
      pdfPreparationState: PDF_PREPARATION_STATE.STARTED,
    }),
    [Type.SAVE_SIGNED_DOWNLOAD_URL]: (
      state,
      { signedDownloadUrl }: ActionOf<typeof saveSignedDownloadUrl>,
    ) => ({ ...state, signedDownloadUrl }),
    [Type.DOWNLOAD_PDF_COMPLETE]: (state, { download }: ActionOf<typeof downloadPdfComplete>) => ({
      ...state,
      mostRecentPdfDownloadMetadata: download,
    }),
    [Type.SAVE_PDF_UUID_ON_REPLAY]: (state, { uuid }: ActionOf<typeof savePdfUuidOnReplay>) => ({
      ...state,
      replayPdfUuid: uuid,
    }),
    [Type.PREPARING_PDF_VIEWER_COMPLETE]: (_, { uuid }: ActionOf<typeof preparingPdfViewerComplete>) => ({
      ...initial(),
      uploadedPdfUuid: uuid,
    }),
    [Type.PDF_UPLOAD_STATUS]: (
      state,
      { totalBytes, uploadedBytes }: ActionOf<typeof updatePdfUploadStatus>,
    ) => ({
      ...state,
      uploadPdfStatus: { totalBytes, uploadedBytes },
    }),
    [Type.PDF_DOWNLOAD_STATUS]: (
      state,
      { totalBytes, downloadedBytes }: ActionOf<typeof updatePdfDownloadStatus>,
    ) => ({
      ...state,
      downloadPdfStatus: { totalBytes, downloadedBytes },
    }),
  },
};
