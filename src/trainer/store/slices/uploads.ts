import type { FileUpload } from '../../../api/models/index.ts';
import type { Slice } from '../slice.ts';

export interface UploadsState {
  isLoading: boolean;
  /** By workspace, then by upload id. */
  byOrganization: Record<string, Record<string, FileUpload>>;
  /** The download of the local copy, by upload id. */
  files: Record<string, string | number>;
  fileUploads: Record<string, FileUpload>;
}

export const uploads: Slice<UploadsState> = {
  initial: () => ({ isLoading: false, byOrganization: {}, files: {}, fileUploads: {} }),
  cases: {},
};
