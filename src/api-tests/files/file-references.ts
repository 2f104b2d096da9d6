import type { ApiFlow, ApiTestFormValues, PostmanCollection } from '../document/types.ts';
import { unbuilt } from '../document/unbuilt.ts';
import type { MissingFilesReport, StagedFile } from './staged-file.ts';

/** Only the flows that the test runs: what a flow without a position names holds up no save. */
export function flowsInUse(_values: Pick<ApiTestFormValues, 'test' | 'flows'>): Record<string, ApiFlow> {
  return unbuilt('flowsInUse');
}

/** Keeps `file_references` to the files that the flow's steps name. Changes the flow. */
export function pruneFlowFileReferences(_flow: ApiFlow): void {
  unbuilt('pruneFlowFileReferences');
}

/** Drops staged files that no step names any more; calls the setter only when there are any. */
export function pruneStagedFiles(
  _flows: Record<string, ApiFlow>,
  _stagedFiles: StagedFile[],
  _setStagedFiles: (files: StagedFile[]) => void,
): void {
  unbuilt('pruneStagedFiles');
}

export function allFileBodiesUploaded(_flows: Record<string, ApiFlow>): boolean {
  return unbuilt('allFileBodiesUploaded');
}

/** Steps that name an uploaded file get its reference. Changes the flows and returns them. */
export function applyUploadedFilesToFlows(
  _flows: Record<string, ApiFlow>,
  _stagedFiles: StagedFile[],
): Record<string, ApiFlow> {
  return unbuilt('applyUploadedFilesToFlows');
}

/**
 * Looks for the files that the collection names, relative ones in the directory. Found ones are added to
 * `stagedFiles` and named by the steps, both in place.
 */
export async function resolveCollectionFiles(
  _flowId: string,
  _collection: PostmanCollection,
  _stagedFiles: StagedFile[],
  _getFileMetadata: (path: string) => Promise<StagedFile>,
  _directory?: string,
): Promise<MissingFilesReport> {
  return unbuilt('resolveCollectionFiles');
}

/** The uploaded files that the flow's steps name, each with the numbers of its steps, counted from 1. */
export function uploadedFilesOf(_flow: ApiFlow): { id: string; stepNumbers: number[] }[] {
  return unbuilt('uploadedFilesOf');
}
