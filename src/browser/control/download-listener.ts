/*
 * Passes the test browser's download events on to the trainer as onCreated and onChanged, with the
 * guid as the id that ties an end to its start. A download announced beforehand by name and
 * address is left out: its start moves it from the announced entries to the skipped guids, and its
 * end clears it there. A reset puts a new listener with no announcements in place, so callers
 * fetch the current one through the getter.
 */
import { type Browser, BrowserEvent, type Download } from '../../execution/contract.ts';
import type { DownloadEvent } from '../../trainer/host/listeners/download-event-handler.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { getState } from '../../trainer/store/store.ts';

/** Tells the trainer of the test browser's downloads, apart from those that it has caused itself. */
class TestBrowserDownloadListener {
  private readonly ignored = new Set<string>();

  ignoreFileDownload(fileName: string, url: string): void {
    this.ignored.add(`${fileName} ${url}`);
  }

  addListenerToBrowser(browser: Browser): void {
    const { downloads } = CoreTrainerApis;
    const skipped = new Set<string>();
    browser.on(BrowserEvent.DownloadStarted, download => {
      const { guid, suggestedFilename, url } = download;
      download.isByHand = !getState().downloads.areOfReplay;
      // The delete also tells whether the entry was there, so an announcement hides one download:
      // the next one with the same name and address reaches the trainer again.
      if (this.ignored.delete(`${suggestedFilename} ${url}`)) skipped.add(guid);
      else downloads.onCreated.dispatchEvent(describeStart(download));
    });
    browser.on(BrowserEvent.DownloadFinished, download => {
      if (!skipped.delete(download.guid)) downloads.onChanged.dispatchEvent(describeEnd(download));
    });
  }
}

const describeStart = ({ guid, mimeType, startTime, url, frame }: Download): DownloadEvent => ({
  id: guid,
  startTime,
  mime: mimeType,
  finalUrl: url,
  ...(frame && { referrer: frame.url() }),
});

const describeEnd = ({
  guid,
  state,
  endTime,
  totalBytes,
  receivedBytes,
  filePath,
}: Download): DownloadEvent => ({
  id: guid,
  endTime: { current: endTime },
  state: { current: state === 'completed' ? 'complete' : 'interrupted' },
  totalBytes: { current: totalBytes },
  fileSize: { current: receivedBytes },
  ...(filePath && { filename: { current: filePath } }),
});

let listener = new TestBrowserDownloadListener();

export const getDownloadListener = (): TestBrowserDownloadListener => listener;
export function resetDownloadListener(): void {
  listener = new TestBrowserDownloadListener();
}
