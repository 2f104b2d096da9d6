import {
  CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
} from '../../../shell/channels/local-pages.ts';
import { request } from '../background-requests.ts';
import { closeWindow, openWindow } from './secondary-windows.ts';

/** For hosts that pass the choice of uploads on by themselves. */
export const PushFileMessagingChannel = 'pushFilesConfigChannel';

export enum PushFileActionMessageType {
  selectFiles = 'selectFiles',
  uploadFiles = 'uploadFiles',
  downloadFiles = 'downloadFiles',
  existingUploadsSelected = 'existingUploadsSelected',
  /** Also the channel on which the trainer window hears of the choice. */
  setExistingUpload = 'setExistingUpload',
}

enum PushFileBackgroundActions {
  B_EMIT_PUSH_FILE_UPLOAD_SELECTION = 'B_EMIT_PUSH_FILE_UPLOAD_SELECTION',
}

const SELECTION_WINDOW = 'Push file upload selection';

/** The window in which uploads are chosen for a push-file step. */
export const openFileUploadSelectionWindow = () =>
  openWindow(SELECTION_WINDOW, OpenSecondaryWindowMessageEnum.OPEN_PUSH_FILE_UPLOAD_SELECTION);
export const closeFileUploadSelectionWindow = () =>
  closeWindow(SELECTION_WINDOW, CloseSecondaryWindowMessageEnum.CLOSE_PUSH_FILE_UPLOAD_MESSAGE);

/** Hands the chosen uploads to the form in the trainer window. */
export const setUploadsToUseInPushFileStepsInEditForm = request(
  PushFileBackgroundActions.B_EMIT_PUSH_FILE_UPLOAD_SELECTION,
  (ids: string[]) => ({ ids }),
);
