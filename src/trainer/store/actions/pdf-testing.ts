import { type BackgroundRequest, backgroundAction, type Thunk } from '../action.ts';
import type { DownloadRecord } from '../slices/downloads.ts';
import { detectedPdf, PdfActionTypes } from '../slices/pdfs.ts';
import { setReplayResponseFromPopup, stopPlay } from '../slices/replay.ts';

/** What the screens about a detected PDF ask for. */

/** The user wants to test what the PDF says. */
export const startPdfTestingPopup = (): BackgroundRequest =>
  backgroundAction(PdfActionTypes.START_PDF_TESTING);

export const skipPdfTesting = (): BackgroundRequest => backgroundAction(PdfActionTypes.SKIP_PDF_TESTING);

export const B_PREPARE_DROPPED_PDF = 'B_PREPARE_DROPPED_PDF';

export interface DroppedPdf {
  type: string;
  name: string;
  /** A "data:" address with the file's content. */
  address: string;
}

/** The user brings the PDF that could not be fetched. */
export const prepareDroppedPdf = (name: string, address: string): BackgroundRequest & DroppedPdf => ({
  type: B_PREPARE_DROPPED_PDF,
  name,
  address,
});

export const detectedPdfPopup = (pdfUrl: string) => detectedPdf(pdfUrl);

/** A step about a PDF runs again. */
export const replayPdfTesting = (pdfMetadata: DownloadRecord, replayUuid: string): BackgroundRequest =>
  backgroundAction(PdfActionTypes.REPLAY_PDF_TESTING, { pdfMetadata, replayUuid });

export const cancelPdfPreparation = (): Thunk => dispatch => {
  dispatch(setReplayResponseFromPopup({ level: 'warning', message: 'Aborted preparing the PDF' }));
  dispatch(stopPlay());
  dispatch(backgroundAction(PdfActionTypes.PDF_PREPARATION_CANCELLED));
};
