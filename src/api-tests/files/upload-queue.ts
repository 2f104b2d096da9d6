import { unbuilt } from '../document/unbuilt.ts';
import type { StagedFile } from './staged-file.ts';

/** What the upload dialog does, step by step, without its screen. */

/** All waiting, by name. */
export function startUploadQueue(_stagedFiles: StagedFile[]): StagedFile[] {
  return unbuilt('startUploadQueue');
}

/** The one file in work, or the one whose turn it is. */
export function currentUpload(_files: StagedFile[]): StagedFile | undefined {
  return unbuilt('currentUpload');
}

/** Every failed file waits again. */
export function retryFailedUploads(_files: StagedFile[]): StagedFile[] {
  return unbuilt('retryFailedUploads');
}
