import type { FileUpload } from '../../api/models/index.ts';
import { RazarevoFileActions } from '../../shell/channels/local-pages.ts';
import type { StagedFile } from '../files/staged-file.ts';

/** The files of this machine, through the desktop shell. */

interface LocalFile {
  path?: string;
  name?: string;
  type: string;
  size?: number;
  extension: string;
}

/** The dialog was closed without a choice, which is no fault to be told of. */
export class NoFileChosen extends Error {}

function toStagedFile({ path, name, type, size, extension }: Partial<LocalFile> = {}): StagedFile {
  if (!path || !name) throw new NoFileChosen('No file name selected');
  if (size === undefined) throw new Error('File must have a file size');
  return { name, content_type: type ?? '', path, file_size: size, extension: extension ?? '' };
}

/** Lets the user choose one. Rejects with `NoFileChosen` when none is chosen. */
export async function selectLocalFile(): Promise<StagedFile> {
  const dialog = { buttonLabel: 'Select File', properties: ['openFile'], title: 'Upload File' };
  return toStagedFile(await window.desktopApi.invoke(RazarevoFileActions.SELECT_FILE_FOR_UPLOAD, dialog));
}

export function uploadFile(
  { path, name, content_type }: StagedFile,
  workspaceId: string,
  signal: AbortSignal,
): Promise<FileUpload> {
  const file = { path, name, type: content_type };
  const id = crypto.randomUUID();
  const stop = () => window.desktopApi.send(RazarevoFileActions.STOP_UPLOAD, id);
  signal.addEventListener('abort', stop, { once: true });
  return window.desktopApi.invoke(RazarevoFileActions.UPLOAD_FILE, file, workspaceId, id);
}

/** Rejects when there is no such file. */
export async function getFileMetadata(path: string): Promise<StagedFile> {
  return toStagedFile(await window.desktopApi.invoke(RazarevoFileActions.GET_FILE_METADATA, path));
}

export function selectDirectory(): Promise<string | undefined> {
  return window.desktopApi.invoke(RazarevoFileActions.SELECT_DIRECTORY);
}

/** The content goes where the person's downloads are. */
export function saveAsFile(content: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  // The browser has to have begun to read it.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
