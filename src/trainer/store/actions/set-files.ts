import type { FileUpload } from '../../../api/models/index.ts';
import type { FlowItem, StepIndex } from '../../../model/steps/index.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import { getFileUploadCreationPath, getFileUploadEditPath } from '../navigation.ts';
import { cancelSelection } from '../slices/selections.ts';
import { leaveForm, openForm, recordAndRun, tracked } from './forms.ts';

const MEGABYTE = 1024 ** 2;
const MAX_UPLOAD_MEGABYTES = 100;
const LARGE_UPLOAD_MEGABYTES = 15;

/** Throws for a file that is too large to be uploaded. */
export function validateFileUploadSize({ size = 0 }: { size?: number }): void {
  if (size > MAX_UPLOAD_MEGABYTES * MEGABYTE) {
    throw new Error(`File size exceeds maximum upload size of: ${MAX_UPLOAD_MEGABYTES} MB`);
  }
}

/** For hosts that warn of long uploads. */
export const isLargeFileUpload = ({ file_size }: Pick<FileUpload, 'file_size'>): boolean =>
  (file_size ?? 0) > LARGE_UPLOAD_MEGABYTES * MEGABYTE;

/** An upload of the workspace as a step names it. */
export interface FileDescriptor {
  id: string;
  name: string;
  size?: number;
  type?: string;
}

/** What was picked for another form, or for one that was left, must not end up in this one. */
const withoutPickedElement =
  (then: Thunk): Thunk =>
  dispatch => {
    dispatch(cancelSelection());
    dispatch(then);
  };

export const addSetFilesStep = (): Thunk =>
  withoutPickedElement(
    openForm(getFileUploadCreationPath(), tracked('ADD_SET_FILES', 'Razarevo Set Files Step Added')),
  );

/** For hosts that list the steps themselves. */
export const editSetFilesStep = (flowStepIndex: StepIndex): Thunk =>
  withoutPickedElement(
    openForm(
      getFileUploadEditPath(flowStepIndex),
      tracked('EDIT_SET_FILES', 'Razarevo Set Files Step Edited', { flowStepIndex }),
    ),
  );

/** The target is the file input that was picked, or the step that is edited. */
export const saveSetFilesStep =
  (
    files: FileDescriptor[],
    { findDescriptor, findOptions }: Partial<FlowItem>,
    stepIndex?: StepIndex,
  ): Thunk<Promise<void>> =>
  async dispatch => {
    const item = { action: 'record', listener: 'set-files', files, findDescriptor };
    await dispatch(recordAndRun({ ...item, ...(findOptions && { findOptions }) }, stepIndex));
    dispatch(withoutPickedElement(leaveForm(tracked('SAVE_SET_FILES', 'Razarevo Set Files Step Saved'))));
  };

export const cancelSetFilesStep = (): Thunk =>
  withoutPickedElement(leaveForm(tracked('CANCEL_SET_FILES', 'Razarevo Edit Files Step Cancelled')));

/** Brings an upload of the workspace to this machine, so that the step that uses it runs without a wait. */
export const razarevoFetchFileUrlFromGCS = request(
  'B_FETCH_UPLOAD_FILE',
  (fileUpload: Pick<FileUpload, 'id' | 'name'>) => ({ fileUpload }),
);
