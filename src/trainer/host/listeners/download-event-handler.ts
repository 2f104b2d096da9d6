import {
  cleanFilenameFromPath,
  FILE_LOCAL_PATH_PROPERTY,
  FILE_MIME_TYPE_PROPERTY,
  FILE_NAME_PROPERTY,
  FILE_SIZE_BYTES_PROPERTY,
} from '../../../model/steps/index.ts';
import { CoreTrainerApis } from '../../store/apis/standalone-app-apis.ts';
import type { DownloadRecord } from '../../store/slices/downloads.ts';

interface Change<Value> {
  current?: Value;
}

/** A new download, or what has changed of a known one. */
export interface DownloadEvent {
  id: string | number;
  startTime?: unknown;
  endTime?: Change<unknown>;
  state?: Change<string>;
  totalBytes?: Change<number>;
  fileSize?: Change<number> | number;
  filename?: Change<string>;
  mime?: string;
  referrer?: string;
  finalUrl?: string;
}

/** What an event says of a download; empty values say nothing. */
function mergeEventDataToEntry(record: DownloadRecord, event: DownloadEvent): DownloadRecord {
  const path = event.filename?.current;
  const size = typeof event.fileSize === 'object' ? event.fileSize.current : event.fileSize;
  const told = {
    start_time: event.startTime,
    end_time: event.endTime?.current,
    state: event.state?.current,
    total_bytes: event.totalBytes?.current,
    referrer: event.referrer,
    final_url: event.finalUrl,
    [FILE_SIZE_BYTES_PROPERTY]: size,
    [FILE_MIME_TYPE_PROPERTY]: event.mime,
    [FILE_LOCAL_PATH_PROPERTY]: path,
    [FILE_NAME_PROPERTY]: path && cleanFilenameFromPath(path),
  };
  return Object.assign(record, Object.fromEntries(Object.entries(told).filter(([, value]) => value)));
}

/** Gathers the events of each download and hands the download on once, when it is complete. */
export class DownloadEventHandler {
  readonly name = 'Download Event Handler';
  /** The downloads that are not complete yet. */
  downloadedQueue: DownloadRecord[] = [];
  readonly callback: (download: DownloadRecord) => void;

  constructor(callback: (download: DownloadRecord) => void) {
    this.callback = callback;
  }

  static isComplete(record: DownloadRecord): boolean {
    return record.state === 'complete' && !!record[FILE_NAME_PROPERTY];
  }

  register(): void {
    CoreTrainerApis.downloads.onChanged.addListener(this.onChanged);
    CoreTrainerApis.downloads.onCreated.addListener(this.onCreated);
  }
  unregister(): void {
    CoreTrainerApis.downloads.onChanged.removeListener(this.onChanged);
    CoreTrainerApis.downloads.onCreated.removeListener(this.onCreated);
  }

  private readonly onCreated = (event: DownloadEvent) => this.take(event, { create_time: Date.now() });
  private readonly onChanged = (event: DownloadEvent) => this.take(event, { mod_time: Date.now() });

  private take(event: DownloadEvent, received: Partial<DownloadRecord>): void {
    const known = this.downloadedQueue.find(({ id }) => id === event.id);
    const record = mergeEventDataToEntry({ ...known, id: event.id, ...received }, event);
    this.downloadedQueue = this.downloadedQueue.filter(entry => entry !== known);
    if (DownloadEventHandler.isComplete(record)) this.callback(record);
    else this.downloadedQueue.push(record);
  }
}
