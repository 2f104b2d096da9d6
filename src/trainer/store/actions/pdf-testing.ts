import { say } from '../../../model/page/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import { told } from '../replay-response.ts';
import type { DownloadRecord } from '../slices/downloads.ts';
import { detectedPdf, PdfActionTypes } from '../slices/pdfs.ts';
import { setReplayResponseFromPopup, stopPlay } from '../slices/replay.ts';

/** What the screens about a detected PDF ask for. */

/** The user wants to test what the PDF says. */
export const startPdfTestingPopup = request(PdfActionTypes.START_PDF_TESTING);

export const skipPdfTesting = request(PdfActionTypes.SKIP_PDF_TESTING);

export interface DroppedPdf {
  name: string;
  /** A "data:" address with the file's content. */
  address: string;
}

/** The user brings the PDF that could not be fetched. */
export const prepareDroppedPdf = request(
  'B_PREPARE_DROPPED_PDF',
  (name: string, address: string): DroppedPdf => ({ name, address }),
);

/** For hosts that see a PDF open in a window of its own. */
export const detectedPdfPopup = (pdfUrl: string) => detectedPdf(pdfUrl);

/** A step about a PDF runs again. */
export const replayPdfTesting = request(
  PdfActionTypes.REPLAY_PDF_TESTING,
  (pdfMetadata: DownloadRecord | undefined, replayUuid: string) => ({ pdfMetadata, replayUuid }),
);

export const endPdfPreparation = request(PdfActionTypes.PDF_PREPARATION_CANCELLED);

export const cancelPdfPreparation = (): Thunk => dispatch => {
  dispatch(setReplayResponseFromPopup({ level: 'warning', ...told(say`Aborted preparing the PDF`) }));
  dispatch(stopPlay());
  dispatch(endPdfPreparation());
};
