import { getFormDataArray } from './items.ts';
import type { ApiFlow, PostmanItem, RequestFile } from './types.ts';

/** Every file that the item names, whatever its body sends now. */
export const filesNamedBy = (item: PostmanItem): RequestFile[] =>
  [item.request?.body?.file, ...getFormDataArray(item)].filter(file => file !== undefined && file !== null);

/** Keeps `file_references` to the files that the flow's steps name. Changes the flow. */
export function pruneFlowFileReferences(flow: ApiFlow): void {
  if (!flow.file_references) return;
  const files = flow.api_steps?.item?.flatMap(filesNamedBy) ?? [];
  const named = new Set(files.map(({ vornFile }) => vornFile?.id));
  flow.file_references = flow.file_references.filter(({ id }) => named.has(id));
}
