/*
 * Has the browser put its downloads into one folder and keeps a record of each by its guid. The
 * browser's begin event creates a Download, and progress events change that same object; listeners
 * are handed it as well, so what they hold goes on changing. Types come from document responses
 * seen earlier, so readTypes has to be called before the downloads whose types it should supply.
 */
import { basename, extname, join } from 'node:path';
import type { CDPSession } from 'puppeteer-core';
import { BrowserEvent, type Download, type Frame } from '../contract.ts';
import type { Sessions } from './sessions.ts';

type DownloadEvent =
  BrowserEvent.DownloadStarted | BrowserEvent.DownloadProgress | BrowserEvent.DownloadFinished;

/** For files whose server has not said what they are. */
const typesByExtension: Record<string, string> = {
  '.csv': 'text/csv',
  '.docx': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  '.html': 'text/html',
  '.jpg': 'image/jpeg',
  '.json': 'application/json',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.txt': 'text/plain',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  '.xml': 'application/xml',
  '.zip': 'application/zip',
};

const rememberedResponses = 50;

/** Follows the browser's downloads into one folder. */
export class Downloads {
  /**
   * Finished downloads stay in it, and the order of insertion gives all() its order.
   */
  private readonly byGuid = new Map<string, Download>();
  private readonly types = new Map<string, string>();

  private constructor(readonly directory: string) {}

  static async follow(
    session: CDPSession,
    directory: string,
    findFrame: (frameId: string) => Frame | undefined,
    tellOthers: (event: DownloadEvent, download: Download) => void,
  ): Promise<Downloads> {
    const downloads = new Downloads(directory);
    // Both listeners are in place before the browser is told to send events, so no early one is
    // missed.
    session.on('Browser.downloadWillBegin', ({ guid, url, suggestedFilename, frameId }) => {
      // Without a known frame the record simply has no frame property.
      const frame = findFrame(frameId);
      const download: Download = {
        guid,
        url,
        // The name is the server's choice: it must not lead out of the folder.
        suggestedFilename: basename(suggestedFilename.replaceAll('\\', '/')),
        totalBytes: 0,
        receivedBytes: 0,
        state: 'inProgress',
        mimeType: downloads.typeOf(url, suggestedFilename),
        startTime: Date.now(),
        ...(frame && { frame }),
      };
      // Stored before others are told, so that a listener already finds it in all().
      downloads.byGuid.set(guid, download);
      tellOthers(BrowserEvent.DownloadStarted, download);
    });
    session.on('Browser.downloadProgress', event => {
      const download = downloads.byGuid.get(event.guid);
      // Also true for an unknown guid. Once a download has ended, later events are ignored, so its
      // end is told once.
      if (download?.state !== 'inProgress') return;
      const { totalBytes, receivedBytes, state } = event;
      Object.assign(download, { totalBytes, receivedBytes, state });
      if (state === 'inProgress') return tellOthers(BrowserEvent.DownloadProgress, download);
      download.endTime = Date.now();
      // A canceled download gets an end time and is told as finished too, but has no file path.
      if (state === 'completed') {
        download.filePath =
          (event as { filePath?: string }).filePath ?? join(directory, download.suggestedFilename);
      }
      tellOthers(BrowserEvent.DownloadFinished, download);
    });
    await session.send('Browser.setDownloadBehavior', {
      behavior: 'allow',
      downloadPath: directory,
      eventsEnabled: true,
    });
    return downloads;
  }

  /** Learns from the answers to requests for documents: some of them turn out to be files. */
  readTypes(sessions: Sessions): void {
    sessions.prepare(session => {
      session.on('Network.responseReceived', ({ type, response }) => {
        if (type !== 'Document') return;
        this.types.set(response.url, response.mimeType);
        // A Map's first key is its oldest, so the 51st address pushes out the first. An address
        // seen again gets its new type but keeps its old place.
        if (this.types.size > rememberedResponses) this.types.delete(this.types.keys().next().value!);
      });
    });
  }

  private typeOf(url: string, name: string): string {
    // What the server said wins over the extension. Report.CSV from an address not seen before
    // becomes text/csv, and a name with an unlisted extension gets the general binary type.
    return this.types.get(url) ?? typesByExtension[extname(name).toLowerCase()] ?? 'application/octet-stream';
  }

  /** The oldest first. */
  all(): Download[] {
    return [...this.byGuid.values()];
  }
}
