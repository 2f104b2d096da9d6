import { filesNamedBy } from '../document/file-references.ts';
import { fileBodiesOf } from '../document/items.ts';
import { requestsIn } from '../document/saved-form.ts';
import type {
  ApiFlow,
  ApiTestFormValues,
  PostmanCollection,
  PostmanItem,
  RequestFile,
} from '../document/types.ts';
import { pathIn } from './paths.ts';
import type { MissingFile, MissingFilesReport, StagedFile } from './staged-file.ts';

export { pruneFlowFileReferences } from '../document/file-references.ts';

/** Only the flows that the test runs: what a flow without a position names holds up no save. */
export function flowsInUse({
  test,
  flows,
}: Pick<ApiTestFormValues, 'test' | 'flows'>): Record<string, ApiFlow> {
  return Object.fromEntries((test.flows ?? []).flatMap(key => (flows[key] ? [[key, flows[key]]] : [])));
}

const itemsOf = (flows: Record<string, ApiFlow>) =>
  Object.values(flows).flatMap(({ api_steps }) => api_steps?.item ?? []);

const isUploaded = ({ vornFile }: RequestFile): boolean => !!vornFile?.id;

/** The files of this machine that the steps send, by path. */
export const localFilesOf = (items: PostmanItem[]): string[] => [
  ...new Set(
    requestsIn(items)
      .flatMap(fileBodiesOf)
      .flatMap(file => (isUploaded(file) ? [] : (file.src ?? []))),
  ),
];

/** Drops staged files that no step names any more; calls the setter only when there are any. */
export function pruneStagedFiles(
  flows: Record<string, ApiFlow>,
  stagedFiles: StagedFile[],
  setStagedFiles: (files: StagedFile[]) => void,
): void {
  if (!stagedFiles.length) return;
  const local = itemsOf(flows)
    .flatMap(filesNamedBy)
    .filter(file => !isUploaded(file));
  const named = new Set(local.map(({ src }) => src));
  const kept = stagedFiles.filter(({ path }) => named.has(path));
  if (kept.length !== stagedFiles.length) setStagedFiles(kept);
}

export const allFileBodiesUploaded = (flows: Record<string, ApiFlow>): boolean =>
  !stepsWithoutUpload(flows).length;

/** The requests that are to send a file which the service does not have. */
export const stepsWithoutUpload = (flows: Record<string, ApiFlow>): PostmanItem[] =>
  itemsOf(flows).filter(item => {
    // A file that was never chosen is none that was uploaded.
    const isFileMissing = item.request?.body?.mode === 'file' && !item.request.body.file;
    return isFileMissing || !fileBodiesOf(item).every(isUploaded);
  });

/** Steps that name an uploaded file get its reference. Changes the flows and returns them. */
export function applyUploadedFilesToFlows(
  flows: Record<string, ApiFlow>,
  stagedFiles: StagedFile[],
): Record<string, ApiFlow> {
  const uploaded = new Map(stagedFiles.filter(({ id }) => id).map(file => [file.path, file]));
  for (const flow of Object.values(flows)) {
    for (const body of (flow.api_steps?.item ?? []).flatMap(fileBodiesOf)) {
      const file = body.src && !isUploaded(body) ? uploaded.get(body.src) : undefined;
      if (!file) continue;
      const { name, content_type: type, file_size: size } = file;
      const id = file.id!;
      Object.assign(body, { src: name, vornFile: { id, name, type } });
      const known = (flow.file_references ?? []).filter(reference => reference.id !== id);
      flow.file_references = [...known, { id, name, size, type }];
    }
  }
  return flows;
}

/**
 * Looks for the files that the collection names, relative ones in the directory. Found ones are added to
 * `stagedFiles` and named by the steps, both in place.
 */
export async function resolveCollectionFiles(
  flowId: string,
  collection: PostmanCollection,
  stagedFiles: StagedFile[],
  getFileMetadata: (path: string) => Promise<StagedFile>,
  directory?: string,
): Promise<MissingFilesReport> {
  const files: MissingFile[] = [];
  for (const [index, item] of (collection.item ?? []).entries()) {
    for (const body of fileBodiesOf(item)) {
      if (!body.src || isUploaded(body)) continue;
      const found = await getFileMetadata(pathIn(directory, body.src)).catch(() => undefined);
      if (!found) {
        files.push({ stepNumber: index + 1, fileName: body.src });
        continue;
      }
      if (!stagedFiles.some(({ path }) => path === found.path)) stagedFiles.push(found);
      Object.assign(body, { src: found.path, vornFile: { name: found.name, type: found.content_type } });
    }
  }
  return { flowId, files };
}

/** The uploaded files that the flow's steps name, each with the numbers of its steps, counted from 1. */
export function uploadedFilesOf(flow: ApiFlow): { id: string; stepNumbers: number[] }[] {
  const steps = new Map<string, Set<number>>();
  for (const [index, item] of (flow.api_steps?.item ?? []).entries()) {
    for (const { vornFile } of fileBodiesOf(item)) {
      if (vornFile?.id) steps.set(vornFile.id, (steps.get(vornFile.id) ?? new Set()).add(index + 1));
    }
  }
  return [...steps].map(([id, numbers]) => ({ id, stepNumbers: [...numbers] }));
}
