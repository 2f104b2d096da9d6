import { type ActionOf, FlowActionTypes, segmentEventPayload } from '../action.ts';
import type { Slice } from '../slice.ts';
import { ReplayActionTypes } from './replay.ts';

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
  /** What the browser downloads now comes of steps that have run: the user has done nothing in the page since. */
  areOfReplay: boolean;
}

const DOWNLOAD_COMPLETE = 'DOWNLOAD_COMPLETE';

export const downloadComplete = (download: DownloadRecord) => ({
  type: DOWNLOAD_COMPLETE,
  download,
  meta: segmentEventPayload('Razarevo Download Step Completed'),
});

export const downloads: Slice<DownloadsState> = {
  initial: () => ({ downloadsComplete: [], areOfReplay: false }),
  cases: {
    [DOWNLOAD_COMPLETE]: (state, { download }: ActionOf<typeof downloadComplete>) => ({
      ...state,
      downloadsComplete: [...state.downloadsComplete, download],
    }),
    [ReplayActionTypes.SET_TARGET_INDEX]: state => ({ ...state, areOfReplay: true }),
    [FlowActionTypes.RECORD_FLOW_ITEM]: state =>
      state.areOfReplay ? { ...state, areOfReplay: false } : state,
  },
};
