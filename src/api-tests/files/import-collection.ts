import type { ApiTestFormValues, PostmanCollection } from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';
import type { MissingFilesReport, StagedFile } from './staged-file.ts';

export interface ImportedCollection {
  /** To stand as the flow's `api_steps`. */
  collection: PostmanCollection;
  missingFiles: MissingFilesReport;
  stagedFiles: StagedFile[];
}

/**
 * Prepares a chosen collection to replace that of the flow. Throws, with a message for the user, when it has what the
 * editor cannot show; the document stays as it is. `useImportCollection` stands on it.
 */
export async function importCollectionIntoFlow(_import: {
  collection: PostmanCollection;
  /** The key of the flow. */
  flowId: string;
  values: ApiTestFormValues;
  stagedFiles: StagedFile[];
  getFileMetadata: (path: string) => Promise<StagedFile>;
}): Promise<ImportedCollection> {
  return unbuilt('importCollectionIntoFlow');
}
