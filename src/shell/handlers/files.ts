/*
 * Gives local pages their access to files: reading and writing, choosing in a dialog, uploading to
 * the service and downloading from it. Choices pass through describeFile, which turns a path into
 * what pages know of a file, and uploads use the same description for what the page left unsaid.
 * Uploads started with an id are kept in a map while they go on, so that a later message can stop
 * them.
 */
import { openAsBlob } from 'node:fs';
import { readFile, stat, writeFile } from 'node:fs/promises';
import { basename, extname } from 'node:path';
import { getMimeType } from 'hono/utils/mime';
import { uploadFileInChunks } from '../../api/client/index.ts';
import type { FileUpload } from '../../api/models/index.ts';
import type { OpenDialogOptions } from '../../platform/index.ts';
import { RazarevoFileActions } from '../channels/local-pages.ts';
import { BASE_API_URL } from '../config/constants.ts';
import { currentAuthorization } from '../http/access-token.ts';
import { fetchAddress } from '../http/fetch-address.ts';
import { getCurrentApiClient } from '../http/service-client.ts';
import { fetchIntoUploadCache } from '../main/upload-cache.ts';
import { showOpenDialog } from '../windows/dialogs.ts';
import { handleLocalPage, onLocalPage } from './local-page-channels.ts';

/** A file of this machine, as pages know it. */
export interface LocalFile {
  path: string;
  name: string;
  /** The content type. */
  type: string;
  size: number;
  /**
   * Without the dot: "gz" for "a.tar.gz", and empty where the name has none.
   */
  extension: string;
}

async function describeFile(path: string): Promise<LocalFile> {
  // Fails for a path that does not exist, and the request of the page fails with it.
  const { size } = await stat(path);
  // Drops parameters, so "text/plain; charset=utf-8" becomes "text/plain"; an unknown extension
  // falls back to plain bytes.
  const [type = 'application/octet-stream'] = getMimeType(path)?.split(';') ?? [];
  return { path, name: basename(path), type, size, extension: extname(path).slice(1) };
}

async function chooseFiles(options: Partial<OpenDialogOptions> = {}): Promise<LocalFile[] | undefined> {
  // Options of the caller go through as they are, and a single file is asked for unless they name
  // other properties.
  const paths = await showOpenDialog({ ...options, properties: options.properties ?? ['openFile'] });
  // No choice stays undefined. One file that can't be described fails the whole choice.
  return paths && Promise.all(paths.map(describeFile));
}

async function chooseOne(options?: Partial<OpenDialogOptions>): Promise<LocalFile | undefined> {
  return (await chooseFiles(options))?.[0];
}

async function choosePath(properties: OpenDialogOptions['properties']): Promise<string | undefined> {
  // Gives the bare path without looking at the file, which is enough for folders and executables.
  return (await showOpenDialog({ properties }))?.[0];
}

/** Stores the file among the uploads of the workspace. */
async function upload(
  file: { path: string; name?: string; type?: string },
  workspaceId: string,
  signal?: AbortSignal,
): Promise<FileUpload> {
  // Described even when the page gave name and type, so a file that has gone fails here before
  // anything is sent.
  const known = await describeFile(file.path);
  return uploadFileInChunks(
    {
      workspaceId,
      name: file.name ?? known.name,
      contentType: file.type ?? known.type,
      content: await openAsBlob(file.path),
    },
    {
      apiBaseUrl: BASE_API_URL,
      authorization: currentAuthorization,
      fetch: fetchAddress,
      ...(signal && { signal }),
    },
  );
}

/** Uploads that a page can call off, by the ids that it gave them. */
const running = new Map<string, AbortController>();

async function uploadUntilStopped(
  file: Parameters<typeof upload>[0],
  workspaceId: string,
  id: string,
): Promise<FileUpload> {
  const controller = new AbortController();
  // Entered before the upload begins, so that a stop finds it from the first moment.
  running.set(id, controller);
  try {
    return await upload(file, workspaceId, controller.signal);
  } finally {
    // Runs after success, failure and stop alike, so the map keeps no upload that has ended.
    running.delete(id);
  }
}

async function downloadUpload(file: { id: string; name: string }): Promise<string> {
  const { redirectUrl } = await getCurrentApiClient().api.fileUploads.signedFileUploadUrl(file.id);
  // No address from the service means that the file is gone; the page gets this sentence instead
  // of a failed download.
  if (!redirectUrl) throw new Error(`The file "${file.name}" is not there any more.`);
  return fetchIntoUploadCache(redirectUrl, file);
}

export function answerFileRequests(): void {
  handleLocalPage(RazarevoFileActions.READ_FILE, (path: string) => readFile(path, 'utf8'));
  handleLocalPage(RazarevoFileActions.WRITE_FILE, (path: string, text: string) => writeFile(path, text));
  handleLocalPage(RazarevoFileActions.SELECT_EXECUTABLE, () => choosePath(['openFile']));
  handleLocalPage(RazarevoFileActions.SELECT_DIRECTORY, () =>
    choosePath(['openDirectory', 'createDirectory']),
  );
  handleLocalPage(RazarevoFileActions.SELECT_FILE_FOR_UPLOAD, chooseOne);
  handleLocalPage(RazarevoFileActions.GET_FILE_METADATA, describeFile);
  handleLocalPage(RazarevoFileActions.UPLOAD_FILE, uploadUntilStopped);
  // A stop for an upload that has already ended finds no controller and does nothing.
  onLocalPage(RazarevoFileActions.STOP_UPLOAD, (id: string) => running.get(id)?.abort());

  handleLocalPage(RazarevoFileActions.SELECT_FILES_FOR_PUSH_FILE_STEP, () =>
    chooseFiles({ properties: ['openFile', 'multiSelections'] }),
  );
  handleLocalPage(RazarevoFileActions.UPLOAD_FILE_FOR_PUSH_FILE_STEP, ({ file, workspaceId }) =>
    upload(file, workspaceId),
  );
  handleLocalPage(RazarevoFileActions.DOWNLOAD_FILE_FOR_PUSH_FILE_STEP, ({ file }) => downloadUpload(file));
}
