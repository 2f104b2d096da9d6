import { type StagedFile, StagedFileState } from './staged-file.ts';

/** What the upload dialog does, step by step, without its screen. */

/** All waiting, by name. */
export const startUploadQueue = (stagedFiles: StagedFile[]): StagedFile[] =>
  stagedFiles
    .map(file => ({ ...file, state: StagedFileState.waiting }))
    .sort((one, other) => one.name.localeCompare(other.name));

/** The one file in work, or the one whose turn it is. */
export const currentUpload = (files: StagedFile[]): StagedFile | undefined =>
  files.find(({ state }) => state === StagedFileState.uploading) ??
  files.find(({ state }) => state === StagedFileState.waiting);

/** Every failed file waits again. */
export const retryFailedUploads = (files: StagedFile[]): StagedFile[] =>
  files.map(file => {
    if (file.state !== StagedFileState.failed) return file;
    const { errorMessage: _, ...again } = file;
    return { ...again, state: StagedFileState.waiting };
  });
