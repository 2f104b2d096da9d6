import { basename, join } from 'node:path';
import type { CDPSession } from 'puppeteer-core';
import { BrowserEvent, type Download, type Frame } from '../contract.ts';

type DownloadEvent =
  BrowserEvent.DownloadStarted | BrowserEvent.DownloadProgress | BrowserEvent.DownloadFinished;

/** Follows the browser's downloads into one folder. */
export class Downloads {
  private readonly byGuid = new Map<string, Download>();

  private constructor(readonly directory: string) {}

  static async follow(
    session: CDPSession,
    directory: string,
    findFrame: (frameId: string) => Frame | undefined,
    tellOthers: (event: DownloadEvent, download: Download) => void,
  ): Promise<Downloads> {
    const downloads = new Downloads(directory);
    session.on('Browser.downloadWillBegin', ({ guid, url, suggestedFilename, frameId }) => {
      const frame = findFrame(frameId);
      const download: Download = {
        guid,
        url,
        // The name is the server's choice: it must not lead out of the folder.
        suggestedFilename: basename(suggestedFilename.replaceAll('\\', '/')),
        totalBytes: 0,
        receivedBytes: 0,
        state: 'inProgress',
        startTime: Date.now(),
        ...(frame && { frame }),
      };
      downloads.byGuid.set(guid, download);
      tellOthers(BrowserEvent.DownloadStarted, download);
    });
    session.on('Browser.downloadProgress', event => {
      const download = downloads.byGuid.get(event.guid);
      if (!download || download.state !== 'inProgress') return;
      const { totalBytes, receivedBytes, state } = event;
      Object.assign(download, { totalBytes, receivedBytes, state });
      if (state === 'inProgress') return tellOthers(BrowserEvent.DownloadProgress, download);
      download.endTime = Date.now();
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

  /** The oldest first. */
  all(): Download[] {
    return [...this.byGuid.values()];
  }
}
