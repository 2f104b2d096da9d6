import type { FileUpload } from '../../api/models/index.ts';
import { unbuilt } from '../document/unbuilt.ts';
import type { StagedFile } from '../files/staged-file.ts';

/** The files of this machine, through the desktop shell. */

/** Lets the user choose one. Rejects when none is chosen. */
export async function selectLocalFile(): Promise<StagedFile> {
  return unbuilt('selectLocalFile');
}

export async function uploadFile(_file: StagedFile, _workspaceId: string): Promise<FileUpload> {
  return unbuilt('uploadFile');
}

/** Rejects when there is no such file. */
export async function getFileMetadata(_path: string): Promise<StagedFile> {
  return unbuilt('getFileMetadata');
}

export async function selectDirectory(): Promise<string | undefined> {
  return unbuilt('selectDirectory');
}
