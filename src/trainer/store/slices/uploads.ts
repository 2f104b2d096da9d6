import type { FileUpload } from '../../../api/models/index.ts';
import { RollbarUtil } from '../../../model/page/index.ts';
import {
  type ActionOf,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import type { Slice } from '../slice.ts';

export interface UploadsState {
  isLoading: boolean;
  /** By workspace, then by upload id. */
  byOrganization: Record<string, Record<string, FileUpload>>;
  /** What tells the local copy, by upload id. */
  files: Record<string, string | number>;
  fileUploads: Record<string, FileUpload>;
}

enum UploadActionTypes {
  REQUEST_FILE_UPLOADS_BY_WORKSPACE = 'REQUEST_FILE_UPLOADS_BY_WORKSPACE',
  RECEIVE_FILE_UPLOADS_BY_WORKSPACE = 'RECEIVE_FILE_UPLOADS_BY_WORKSPACE',
  RECEIVE_UPLOAD_FILE_CHROME_DOWNLOAD_ID = 'RECEIVE_UPLOAD_FILE_CHROME_DOWNLOAD_ID',
}
const Type = UploadActionTypes;

export const requestFileUploadsInWorkspace = (workspaceId: string): StoreAction => ({
  type: Type.REQUEST_FILE_UPLOADS_BY_WORKSPACE,
  workspaceId,
});
export const receiveFileUploadsInWorkspace = (workspaceId: string, fileUploads: FileUpload[]) => ({
  type: Type.RECEIVE_FILE_UPLOADS_BY_WORKSPACE,
  workspaceId,
  fileUploads,
});
export const receiveUploadFileChromeDownloadId = (file_id: string, download_id: string | number) => ({
  type: Type.RECEIVE_UPLOAD_FILE_CHROME_DOWNLOAD_ID,
  file_id,
  download_id,
});

const initial = (): UploadsState => ({ isLoading: false, byOrganization: {}, files: {}, fileUploads: {} });

function withUpload(state: UploadsState, upload: FileUpload): UploadsState {
  const { id, organization_id: workspaceId } = upload;
  if (!id || !workspaceId) {
    RollbarUtil.error('Received file upload without id or workspace_id', undefined, upload);
    return state;
  }
  const ofWorkspace = { ...state.byOrganization[workspaceId], [id]: upload };
  return {
    ...state,
    fileUploads: { ...state.fileUploads, [id]: upload },
    byOrganization: { ...state.byOrganization, [workspaceId]: ofWorkspace },
  };
}

export const uploads: Slice<UploadsState> = {
  initial,
  cases: {
    [INITIALIZE_TRAINING_SESSION]: initial,
    [RESET_TRAINING_STATE]: initial,
    [Type.REQUEST_FILE_UPLOADS_BY_WORKSPACE]: state => ({ ...state, isLoading: true }),
    [Type.RECEIVE_FILE_UPLOADS_BY_WORKSPACE]: (
      state,
      { fileUploads }: ActionOf<typeof receiveFileUploadsInWorkspace>,
    ) => ({
      ...fileUploads.reduce(withUpload, state),
      isLoading: false,
    }),
    [Type.RECEIVE_UPLOAD_FILE_CHROME_DOWNLOAD_ID]: (
      state,
      { file_id, download_id }: ActionOf<typeof receiveUploadFileChromeDownloadId>,
    ) => ({
      ...state,
      files: { ...state.files, [file_id]: download_id },
    }),
  },
};
