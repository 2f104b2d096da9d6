import type { PushFileDescriptor } from '../../../model/steps/script/index.ts';
import { RazarevoFileActions } from '../../../shell/channels/local-pages.ts';
import { PushFileActionMessageType } from '../../../trainer/store/actions/push-files.ts';

/** A file of this machine. */
interface LocalFileReference {
  name: string;
  path: string;
  type?: string;
  size?: number;
}

/** An upload of the workspace, or a file that becomes one when the form is saved. */
export interface FileRow {
  id?: string | undefined;
  cloudFile?: { id: string; name?: string };
  reference?: LocalFileReference;
  /** Where the device gets it. */
  path: string;
}

export const toRows = ({ files = [] }: Partial<PushFileDescriptor>): FileRow[] =>
  files.map(({ file, path }) => ({ id: file.id, cloudFile: file, path }));

export const nameOfRow = ({ reference, cloudFile }: FileRow): string =>
  reference?.name ?? cloudFile?.name ?? 'unknown';

/** As the step keeps them. */
export const toFiles = (rows: readonly FileRow[]): PushFileDescriptor['files'] =>
  rows.map(row => ({ file: { id: row.cloudFile?.id ?? '', name: nameOfRow(row) }, path: row.path ?? '' }));

const ask = <Answer>(channel: RazarevoFileActions, message?: object): Promise<Answer> =>
  window.desktopApi.invoke(channel, message);

export const chooseLocalFiles = async (): Promise<LocalFileReference[]> =>
  (await ask<LocalFileReference[] | undefined>(RazarevoFileActions.SELECT_FILES_FOR_PUSH_FILE_STEP)) ?? [];

/**
 * New files go to the service, stored ones come to this machine, one after the other: the first failure ends it.
 * `uploaded` remembers by their paths what the service has by then, for the next attempt.
 */
export async function storeFiles(
  rows: readonly FileRow[],
  workspaceId: string,
  uploaded: Map<string, FileRow['cloudFile']>,
): Promise<FileRow[]> {
  const stored: FileRow[] = [];
  for (const row of rows) {
    const { id, reference, cloudFile } = row;
    if (reference && !id) {
      const message = { type: PushFileActionMessageType.uploadFiles, file: reference, workspaceId };
      const upload = () =>
        ask<FileRow['cloudFile']>(RazarevoFileActions.UPLOAD_FILE_FOR_PUSH_FILE_STEP, message);
      uploaded.set(reference.path, uploaded.get(reference.path) ?? (await upload()));
      stored.push({ ...row, cloudFile: uploaded.get(reference.path)! });
      continue;
    }
    if (id) {
      const file = { id, name: cloudFile?.name };
      const message = { type: PushFileActionMessageType.downloadFiles, file, workspaceId };
      await ask(RazarevoFileActions.DOWNLOAD_FILE_FOR_PUSH_FILE_STEP, message);
    }
    stored.push(row);
  }
  return stored;
}
