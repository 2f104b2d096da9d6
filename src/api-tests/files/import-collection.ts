import { renewIds, validateCollectionFeaturesForApiTestEditor } from '../document/items.ts';
import { moveCollectionVariablesToTest, normalizeCollectionForEditor } from '../document/prepare.ts';
import type { ApiTest, ApiTestFormValues, PostmanCollection } from '../document/types.ts';
import { localFilesOf, resolveCollectionFiles } from './file-references.ts';
import type { MissingFilesReport, StagedFile } from './staged-file.ts';

interface ImportedCollection {
  /** To stand as the flow's `api_steps`. */
  collection: PostmanCollection;
  /** With the collection's variables. */
  test: ApiTest;
  missingFiles: MissingFilesReport;
  stagedFiles: StagedFile[];
}

/**
 * Prepares a chosen collection to replace that of the flow. Throws, with a message for the user, when it has what the
 * editor cannot show; the document stays as it is. `useImportCollection` stands on it.
 */
export async function importCollectionIntoFlow(given: {
  collection: PostmanCollection;
  /** The key of the flow. */
  flowId: string;
  values: ApiTestFormValues;
  stagedFiles: StagedFile[];
  getFileMetadata: (path: string) => Promise<StagedFile>;
  /** Anybody may have written the collection: its files are not looked at before somebody has agreed. */
  maySend: (paths: string[]) => Promise<boolean>;
}): Promise<ImportedCollection> {
  const { flowId, values, getFileMetadata } = given;
  const refusal = validateCollectionFeaturesForApiTestEditor(given.collection);
  if (refusal) throw new Error(refusal);
  const previous = structuredClone(values.flows[flowId]?.api_steps);
  const collection = normalizeCollectionForEditor(structuredClone(given.collection), previous);
  giveOwnIds(collection, flowId, values);
  const stagedFiles = [...given.stagedFiles];
  const named = localFilesOf(collection.item ?? []);
  const missingFiles =
    named.length && (await given.maySend(named))
      ? await resolveCollectionFiles(flowId, collection, stagedFiles, getFileMetadata)
      : { flowId, files: [] };
  const test = structuredClone(values.test);
  const flow = { ...values.flows[flowId], api_steps: collection };
  moveCollectionVariablesToTest(flow, test, test.flows?.[0] !== flowId);
  return { collection, test, missingFiles, stagedFiles };
}

/** The same collection can be imported into several flows. */
function giveOwnIds(collection: PostmanCollection, flowId: string, { flows }: ApiTestFormValues): void {
  const others = Object.entries(flows).filter(([key]) => key !== flowId);
  const taken = new Set(others.flatMap(([, flow]) => flow.api_steps?.item?.map(({ id }) => id) ?? []));
  for (const item of collection.item ?? []) {
    if (taken.has(item.id)) renewIds(item);
    taken.add(item.id);
  }
}
