import { setFileUploadValuesForPushFile } from '../../shell/main/web-app-messages.ts';
import { PushFileBackgroundActions } from '../store/actions/push-files.ts';
import { B_FETCH_UPLOAD_FILE } from '../store/actions/set-files.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { fetchUploadFile } from './uploads.ts';

/** Steps take the workspace's uploads, and what is chosen in a page becomes one. */
export function answerFileRequests(): void {
  registerBackgroundRequest(B_FETCH_UPLOAD_FILE, ({ fileUpload }) => fetchUploadFile(fileUpload));
  registerBackgroundRequest(
    PushFileBackgroundActions.B_EMIT_PUSH_FILE_UPLOAD_SELECTION,
    setFileUploadValuesForPushFile,
  );
}
