import { type StoreAction, segmentEventPayload } from '../actions.ts';
import type { Slice } from '../slice.ts';

/** A download of the test browser, gathered from several events. */
export interface DownloadRecord {
  id: string | number;
  /** Milliseconds since the epoch, as `mod_time`. */
  create_time?: number;
  mod_time?: number;
  start_time?: unknown;
  end_time?: unknown;
  state?: string;
  total_bytes?: number;
  referrer?: string;
  final_url?: string;
  file_name?: string;
  file_path_local?: string;
  [attribute: string]: unknown;
}

export interface DownloadsState {
  /** Of all replays, oldest first. */
  downloadsComplete: DownloadRecord[];
}

export const DOWNLOAD_COMPLETE = 'DOWNLOAD_COMPLETE';

export const downloadComplete = (download: DownloadRecord): StoreAction => ({
  type: DOWNLOAD_COMPLETE,
  download,
  meta: segmentEventPayload('Razarevo Download Step Completed'),
});

export const downloads: Slice<DownloadsState> = {
  initial: () => ({ downloadsComplete: [] }),
  cases: {
    [DOWNLOAD_COMPLETE]: ({ downloadsComplete }, { download }) => ({
      downloadsComplete: [...downloadsComplete, download],
    }),
  },
};
