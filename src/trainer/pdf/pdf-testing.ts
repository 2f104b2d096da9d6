/*
 * Prepares a PDF for testing: its bytes are fetched and uploaded to a signed address, and the test
 * browser then opens the signed download address in a tab. Recording, a dropped file and a replay
 * share this path and differ in how they begin and how they tell of a failure. Progress, addresses
 * and the tab's identifier are kept in the PDF slice, which the steps read from each other. The
 * transfer functions and the request handlers are put in place by one registration at the end.
 */
import { readFile, stat } from 'node:fs/promises';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { quoted, RollbarUtil, say, uuidV4 } from '../../model/page/index.ts';
import {
  FILE_LOCAL_PATH_PROPERTY,
  FILE_MIME_TYPE_PROPERTY,
  FILE_NAME_PROPERTY,
  FILE_SIZE_BYTES_PROPERTY,
  StepType,
} from '../../model/steps/index.ts';
import { replayStepWithOpenTabAction } from '../extension/tabs.ts';
import { createSignedUrlsForWorkspace } from '../files/signed-addresses.ts';
import { trainerPorts } from '../host/ports.ts';
import { segmentEventPayload, type Thunk } from '../store/action.ts';
import * as asked from '../store/actions/pdf-testing.ts';
import { answer } from '../store/background-requests.ts';
import {
  getPdfTestErrorPath,
  getPdfTestPreparingPath,
  getRootPath,
  trainerNavigation,
} from '../store/navigation.ts';
import { told } from '../store/replay-response.ts';
import { getPresentRecordingState } from '../store/selectors.ts';
import type { DownloadRecord } from '../store/slices/downloads.ts';
import {
  detectedPdf,
  downloadPdfComplete,
  PDF_PREPARATION_STATE,
  PdfActionTypes,
  pdfTestingFailed,
  preparingPdfViewerComplete,
  savePdfUuidOnReplay,
  saveSignedDownloadUrl,
  startPdfTesting,
  updatePdfDownloadStatus,
  updatePdfUploadStatus,
} from '../store/slices/pdfs.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import { getState } from '../store/store.ts';
import {
  downloadPdfAndUploadToSignedUrl,
  setDownloadPdfFileFunc,
  setUploadFileFunc,
} from './pdf-transfer.ts';

const PDF_TYPE = 'application/pdf';

/** Counts the preparations: one that another has replaced is cancelled. */
let latest = 0;

/** The service gets the PDF, and the test browser shows it in a tab whose steps can test it. */
const prepare =
  (replayUuid?: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    // If preparation 1 is waiting when another starts, latest becomes 2, and 1 finds itself
    // cancelled at its next check.
    const own = ++latest;
    // The state must be STARTED before this thunk runs, or it counts as cancelled at once; both
    // callers dispatch startPdfTesting first.
    const isCancelled = () =>
      own !== latest || getState().pdfs.pdfPreparationState !== PDF_PREPARATION_STATE.STARTED;
    const { activeOrgId } = getPresentRecordingState(getState());
    dispatch(trainerNavigation(getPdfTestPreparingPath()));
    const addresses = await createSignedUrlsForWorkspace(activeOrgId, getState().mainUI.kmsUnsupported);
    // Checked after the wait, so that a replaced preparation does not overwrite the addresses of
    // the newer one.
    if (isCancelled()) return;
    dispatch(saveSignedDownloadUrl(addresses.signed_download_url));
    if (replayUuid) dispatch(savePdfUuidOnReplay(replayUuid));
    await dispatch(getPdfAndUploadToSignedUrl(addresses.signed_upload_url, isCancelled));
    // The transfer may have been cancelled while it ran, and then no tab may open.
    if (!isCancelled()) await dispatch(openPdfTabAfterPdfUpload());
  };

const preparePdfForTesting = (): Thunk<Promise<void>> => async dispatch => {
  dispatch({ ...startPdfTesting(), meta: segmentEventPayload('Razarevo Start Preparing PDF') });
  try {
    // Failures of any stage end up here, including a tab that did not open, and lead to the error
    // screen.
    await dispatch(prepare());
  } catch (error) {
    RollbarUtil.error('A PDF could not be prepared', error, { userAction: 'Training PDF step' });
    dispatch(pdfTestingFailed());
    dispatch(trainerNavigation(getPdfTestErrorPath()));
  }
};

/** From the copy on this machine, which the test browser shows as well. */
const takeDroppedPdf =
  ({ name, address }: asked.DroppedPdf): Thunk<Promise<void>> =>
  async dispatch => {
    const id = uuidV4();
    const path = await trainerPorts().downloadFolder.fetchUpload(address, { id, name });
    const { size } = await stat(path);
    // A dropped file takes the place of a PDF detected in the browser. Its address begins with
    // file:, which makes the download function read it from the disk.
    dispatch(detectedPdf(pathToFileURL(path).href));
    // Gives the file the same record as a browser download, since the recorded step takes its
    // download details from there.
    dispatch(
      downloadPdfComplete({
        id,
        [FILE_NAME_PROPERTY]: name,
        [FILE_LOCAL_PATH_PROPERTY]: path,
        [FILE_MIME_TYPE_PROPERTY]: PDF_TYPE,
        [FILE_SIZE_BYTES_PROPERTY]: size,
      }),
    );
    // Comes last because the preparation reads the detected address and the download record from
    // the state.
    await dispatch(preparePdfForTesting());
  };

const preparePdfAgain =
  ({
    pdfMetadata,
    replayUuid,
  }: {
    pdfMetadata?: DownloadRecord | undefined;
    replayUuid: string;
  }): Thunk<Promise<void>> =>
  async dispatch => {
    // Unlike a recording, a replay reports failure as the response of the replay and goes back to
    // the step list instead of the error screen.
    dispatch(startPdfTesting());
    try {
      await dispatch(prepare(replayUuid));
    } catch (error) {
      // The metadata serves the messages alone; the PDF itself is the one last detected.
      const fileName = pdfMetadata?.file_name;
      RollbarUtil.error('A PDF could not be prepared', error, {
        fileName,
        method: 'PUT',
        userAction: 'Replaying PDF step',
      });
      dispatch(
        setReplayResponse({
          level: 'error',
          ...told(say`The PDF ${quoted(fileName ?? '')} could not be prepared.`),
        }),
      );
      dispatch(trainerNavigation(getRootPath()));
    }
  };

const getPdfAndUploadToSignedUrl =
  (signedUploadUrl: string, isCancelled: () => boolean): Thunk<Promise<unknown>> =>
  (dispatch, getState) => {
    const {
      pdfUrl = '',
      requestDetails,
      requestHeaders,
    } = getState().pdfs.mostRecentDetectedPdfRequest ?? {};
    // The cancellation check goes along, so the transfer can consult it between its own stages.
    return downloadPdfAndUploadToSignedUrl(
      {
        signedUploadUrl,
        sourcePdfUrl: pdfUrl,
        ...(requestDetails && { sourceRequestDetails: requestDetails }),
        ...(requestHeaders && { sourceRequestHeaders: requestHeaders }),
        downloadProgressUpdate: ({ loaded, total }) => dispatch(updatePdfDownloadStatus(loaded, total)),
        uploadProgressUpdate: ({ loaded, total }) => dispatch(updatePdfUploadStatus(loaded, total)),
      },
      isCancelled,
    );
  };

/** Does nothing for a PDF that has not been prepared. */
const openPdfTabAfterPdfUpload = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const { signedDownloadUrl, replayPdfUuid, mostRecentPdfDownloadMetadata: download } = getState().pdfs;
  if (!signedDownloadUrl) return;
  // A replayed step keeps its identifier, so that later steps still find their tab; a new
  // recording draws one.
  const tabUuid = replayPdfUuid ?? uuidV4();
  const flowItem = {
    action: 'record',
    listener: StepType.DOWNLOAD_PDF,
    url: signedDownloadUrl,
    tabUuid,
    detectedDownloadEvent: download,
  };
  // Called back when the tab is shown. It notes the identifier as the prepared one before the
  // screens close.
  const whenShown = () => {
    dispatch(preparingPdfViewerComplete(tabUuid));
    dispatch(trainerNavigation(getRootPath()));
  };
  // A step that is replayed is there already.
  if (replayPdfUuid) return replayStepWithOpenTabAction({ flowItem }, whenShown);
  await trainerPorts().testBrowser.recordStepWithOpenTabAction({ flowItem }, whenShown);
  // Resolving does not prove that a tab opened: the port for times without a test browser merely
  // logs and resolves, without calling whenShown. The identifier noted there is the proof.
  if (getState().pdfs.uploadedPdfUuid !== tabUuid) throw new Error('The test browser did not open the PDF.');
};

/** The screens about the PDF close. */
const leave = (type: string) => (): Thunk => dispatch => {
  // A preparation still under way learns of this from the state, at its next check.
  dispatch({ type });
  dispatch(trainerNavigation(getRootPath()));
};

/** Many addresses give their PDF only once, or only to the page: the test browser has it already. */
async function readDownloadedPdf(problem: unknown): Promise<Uint8Array> {
  const path = getState().pdfs.mostRecentPdfDownloadMetadata?.[FILE_LOCAL_PATH_PROPERTY];
  // With no local copy, or one that cannot be read, the caller gets the download's own error,
  // which tells more than a missing file would.
  if (typeof path !== 'string') throw problem;
  return readFile(path).catch(() => {
    throw problem;
  });
}

export function answerPdfRequests(): void {
  // The progress callback is taken out, so the service receives the bare request.
  setDownloadPdfFileFunc(async ({ downloadProgressUpdate, ...request }) => {
    const bytes = request.sourcePdfUrl.startsWith('file:')
      ? await readFile(fileURLToPath(request.sourcePdfUrl))
      : await trainerPorts().service.downloadPdfFile(request).catch(readDownloadedPdf);
    // Progress is told once, when all bytes are there: a file of 2048 bytes gives 2048 of 2048.
    downloadProgressUpdate({ loaded: bytes.length, total: bytes.length });
    return bytes;
  });
  setUploadFileFunc((bytes, { signedUploadUrl, uploadProgressUpdate }) =>
    trainerPorts().service.uploadBytes({
      url: signedUploadUrl,
      bytes,
      contentType: PDF_TYPE,
      onProgress: uploadProgressUpdate,
    }),
  );
  // Whatever a handler returns is dispatched, so these are creators of thunks; leave is called
  // here with its action type to make one.
  answer(asked.startPdfTestingPopup, preparePdfForTesting);
  answer(asked.replayPdfTesting, preparePdfAgain);
  answer(asked.prepareDroppedPdf, takeDroppedPdf);
  answer(asked.skipPdfTesting, leave(PdfActionTypes.SKIP_PDF_TESTING));
  answer(asked.endPdfPreparation, leave(PdfActionTypes.PDF_PREPARATION_CANCELLED));
}
