export enum StagedFileState {
  failed = 0,
  waiting = 1,
  uploading = 2,
  uploaded = 3,
}

/** A file of this machine that a step sends and that is not in the service's store yet. */
export interface StagedFile {
  name: string;
  content_type: string;
  /** Tells the file from others. */
  path: string;
  /** Bytes. */
  file_size: number;
  extension?: string;
  /** How far the upload is, while there is one. */
  state?: StagedFileState;
  errorMessage?: string;
  /** In the service's store. */
  id?: string;
}

/** The files that a collection names and that are not where it says. */
export interface MissingFilesReport {
  /** The flow's key. */
  flowId: string;
  files: MissingFile[];
}

export interface MissingFile {
  /** Counted from 1. */
  stepNumber: number;
  /** As the collection gives it. */
  fileName: string;
}
