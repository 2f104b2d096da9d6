import { getFormDataArray } from './items.ts';
import type { ApiFlow, PostmanItem } from './types.ts';

/** Every uploaded file that the item names, whatever its body sends now. */
export function uploadedFileIdsOf(item: PostmanItem): string[] {
  const files = [item.request?.body?.file, ...getFormDataArray(item)];
  return files.flatMap(file => file?.vornFile?.id ?? []);
}

/** Keeps `file_references` to the files that the flow's steps name. Changes the flow. */
export function pruneFlowFileReferences(flow: ApiFlow): void {
  if (!flow.file_references) return;
  const named = new Set(flow.api_steps?.item?.flatMap(uploadedFileIdsOf));
  flow.file_references = flow.file_references.filter(({ id }) => named.has(id));
}
