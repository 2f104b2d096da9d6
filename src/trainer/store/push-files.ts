import {
  CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
} from '../../shell/channels/local-pages.ts';
import {
  closeSecondaryWindow,
  openSecondaryWindow,
  secondaryWindowClosed,
  secondaryWindowOpened,
} from '../../shell/channels/windows.ts';
import type { BackgroundRequest, Thunk } from './actions.ts';

/** Between the window in which uploads are chosen for a push-file step, the main process and the step's form. */
export const PushFileMessagingChannel = 'pushFilesConfigChannel';

export enum PushFileActionMessageType {
  selectFiles = 'selectFiles',
  uploadFiles = 'uploadFiles',
  downloadFiles = 'downloadFiles',
  existingUploadsSelected = 'existingUploadsSelected',
  /** Also the channel on which the trainer window hears of the choice. */
  setExistingUpload = 'setExistingUpload',
}

export enum PushFileBackgroundActions {
  B_EMIT_PUSH_FILE_UPLOAD_SELECTION = 'B_EMIT_PUSH_FILE_UPLOAD_SELECTION',
}

const SELECTION_WINDOW = 'Push file upload selection';

export const openFileUploadSelectionWindow = (): Thunk => dispatch => {
  openSecondaryWindow(OpenSecondaryWindowMessageEnum.OPEN_PUSH_FILE_UPLOAD_SELECTION);
  dispatch(secondaryWindowOpened(SELECTION_WINDOW));
};

/** The window closes at once; the action only tells of it. */
export function closeFileUploadSelectionWindow(): Thunk {
  closeSecondaryWindow(CloseSecondaryWindowMessageEnum.CLOSE_PUSH_FILE_UPLOAD_MESSAGE);
  return dispatch => dispatch(secondaryWindowClosed(SELECTION_WINDOW));
}

/** Hands the chosen uploads to the form in the trainer window. */
export const setUploadsToUseInPushFileStepsInEditForm = (ids: string[]): BackgroundRequest => ({
  type: PushFileBackgroundActions.B_EMIT_PUSH_FILE_UPLOAD_SELECTION,
  ids,
});
