import { access, mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { quoted, safeName, say } from '../../model/page/index.ts';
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

async function providePath(run: StepRun, file: FileRecord): Promise<string> {
  const id = idOf(file);
  const name = safeName(file.name ?? id);
  const folder = join(run.session.browser.getDownloadDirectory(), cacheFolder, id);
  const path = join(folder, name);
  const isThere = await access(path).then(
    () => true,
    () => false,
  );
  if (isThere) return path;
  const content = await readStoredFile(run.session, file);
  await mkdir(folder, { recursive: true });
  await writeFile(path, content);
  return path;
}

/** The id becomes a part of addresses and paths. One that leads elsewhere, such as "..", is nobody's. */
function idOf({ id, name }: FileRecord): string {
  if (id && safeName(id) === id) return id;
  throw new StepFailure(say`The file ${quoted(name ?? id ?? '')} of this step is not stored anywhere.`);
}

export async function readStoredFile(session: ServiceSession, file: FileRecord): Promise<Uint8Array> {
  const id = idOf(file);
  const { api } = workspaceApi(session, say`Stored files`);
  const { redirectUrl } = await api.fileUploads.signedFileUploadUrl(id);
  // A signed address needs no login, and must not get one: it may lead to another server.
  const response = redirectUrl
    ? await session.service!.fetchAddress(redirectUrl).catch(() => undefined)
    : undefined;
  if (!response?.ok)
    throw new StepFailure(say`The file ${quoted(file.name ?? id)} could not be loaded from the service.`);
  return new Uint8Array(await response.arrayBuffer());
}
