import { createContext, useContext } from 'react';
import type { FileUpload } from '../../../../api/models/index.ts';
import type { StagedFile } from '../../../../api-tests/files/staged-file.ts';
import { useGetApiWrapper, useWrappedApiCall } from '../../../shell/api-wrapper.ts';
import { workspaceFileUploads } from '../workspace/queries.ts';

export interface ApiTestFiles {
  /** The workspace's. */
  fileUploads: FileUpload[];
  /** Chosen on this machine and not uploaded yet. */
  stagedFiles: StagedFile[];
  setStagedFiles: (files: StagedFile[]) => void;
  isLoading: boolean;
  errorResponse: Response | Error | undefined;
  refreshFileUploads: () => void;
  selectLocalFile: () => Promise<StagedFile>;
  uploadFile: (file: StagedFile, signal: AbortSignal) => Promise<FileUpload>;
  getFileMetadata: (path: string) => Promise<StagedFile>;
  selectDirectory: () => Promise<string | undefined>;
  /** Of files that nobody has chosen in this window: the person is asked, once for each. */
  maySend: (paths: string[]) => Promise<boolean>;
  /** What they have allowed or chosen. */
  allowedFiles: () => string[];
}

export const ApiTestFileContext = createContext<ApiTestFiles>(undefined as never);
ApiTestFileContext.displayName = 'ApiTestFileContext';
export const useApiTestFiles = (): ApiTestFiles => useContext(ApiTestFileContext);

export function useFileUploads(workspaceId: string | undefined) {
  const getApi = useGetApiWrapper();
  const query = useWrappedApiCall(async () => {
    const api = await getApi();
    return (workspace: string) => workspaceFileUploads(api, workspace);
  });
  const { value: fileUploads = none, isLoading, errorResponse, reload } = query(workspaceId);
  return { fileUploads, isLoading, errorResponse, refreshFileUploads: reload };
}
const none: FileUpload[] = [];

/** Where the content of an uploaded file can be read for a while. */
export function useSignedFileUploadUrl(fileUploadId: string | undefined) {
  const getApi = useGetApiWrapper();
  const query = useWrappedApiCall(async () => (await getApi()).fileUploads.signedFileUploadUrl);
  const { value: redirectResponse, isLoading, errorResponse } = query(fileUploadId);
  return { redirectResponse, isLoading, errorResponse };
}
