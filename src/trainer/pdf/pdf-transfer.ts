import type { DetectedPdfRequest } from '../store/slices/pdfs.ts';

interface Progress {
  loaded: number;
  total: number;
}

/** A PDF that the test browser has shown goes from where it came from to an address of the service. */
interface PdfTransfer {
  signedUploadUrl: string;
  sourcePdfUrl: string;
  sourceRequestDetails?: DetectedPdfRequest['requestDetails'];
  sourceRequestHeaders?: DetectedPdfRequest['requestHeaders'];
  downloadProgressUpdate(progress: Progress): void;
  uploadProgressUpdate(progress: Progress): void;
}

type IsCancelled = () => boolean;
type Download = (transfer: PdfTransfer, isCancelled: IsCancelled) => Promise<Uint8Array | undefined>;
type Upload = (bytes: Uint8Array, transfer: PdfTransfer, isCancelled: IsCancelled) => Promise<unknown>;

let download: Download | undefined;
let upload: Upload | undefined;

export function setDownloadPdfFileFunc(fn: Download): void {
  download = fn;
}
export function setUploadFileFunc(fn: Upload): void {
  upload = fn;
}

/** Nothing is sent once the preparation has been cancelled, though a download that has begun runs to its end. */
export async function downloadPdfAndUploadToSignedUrl(
  transfer: PdfTransfer,
  isCancelled: IsCancelled,
): Promise<unknown> {
  if (isCancelled()) return undefined;
  if (!download || !upload) throw new Error('Nothing has been told how to transfer PDFs.');
  const bytes = await download(transfer, isCancelled);
  return bytes?.length && !isCancelled() ? upload(bytes, transfer, isCancelled) : undefined;
}
