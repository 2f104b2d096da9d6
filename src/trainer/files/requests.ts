import { setFileUploadValuesForPushFile } from '../../shell/main/web-app-messages.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { B_FETCH_UPLOAD_FILE } from '../store/file-uploads.ts';
import { PushFileBackgroundActions } from '../store/push-files.ts';
import { fetchUploadFile } from './uploads.ts';

/** Steps take the workspace's uploads, and what is chosen in a page becomes one. */
export function answerFileRequests(): void {
  registerBackgroundRequest(B_FETCH_UPLOAD_FILE, ({ fileUpload }) => fetchUploadFile(fileUpload));
  registerBackgroundRequest(
    PushFileBackgroundActions.B_EMIT_PUSH_FILE_UPLOAD_SELECTION,
    setFileUploadValuesForPushFile,
  );
}
