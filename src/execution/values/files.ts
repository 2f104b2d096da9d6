import { access, mkdir, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { quoted, say } from '../../model/page/index.ts';
import type { FileRecord } from '../../model/steps/script/index.ts';
import { type ServiceSession, workspaceApi } from '../service-calls.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';

/** Where the browser's download folder keeps copies of the workspace's files, each in a folder with the file's id. */
const cacheFolder = 'vorn_uploads';

/** Local copies of files that the service keeps, in their order. */
export function providePaths(run: StepRun, files: readonly FileRecord[]): Promise<string[]> {
  return Promise.all(files.map(file => providePath(run, file)));
}

async function providePath(run: StepRun, { id, name }: FileRecord): Promise<string> {
  if (!id || !name) throw notStored({ id, name });
  // Neither may lead out of the folder.
  const folder = join(run.session.browser.getDownloadDirectory(), cacheFolder, basename(id));
  const path = join(folder, basename(name));
  const isThere = await access(path).then(
    () => true,
    () => false,
  );
  if (isThere) return path;
  const content = await readStoredFile(run.session, { id, name });
  await mkdir(folder, { recursive: true });
  await writeFile(path, content);
  return path;
}

const notStored = ({ id, name }: FileRecord) =>
  new StepFailure(say`The file ${quoted(name ?? id ?? '')} of this step is not stored anywhere.`);

export async function readStoredFile(session: ServiceSession, { id, name }: FileRecord): Promise<Uint8Array> {
  if (!id) throw notStored({ id, name });
  const { api } = workspaceApi(session, say`Stored files`);
  const { redirectUrl } = await api.fileUploads.signedFileUploadUrl(id);
  // A signed address needs no login, and must not get one: it may lead to another server.
  const response = redirectUrl ? await fetch(redirectUrl).catch(() => undefined) : undefined;
  if (!response?.ok)
    throw new StepFailure(say`The file ${quoted(name ?? id)} could not be loaded from the service.`);
  return new Uint8Array(await response.arrayBuffer());
}
