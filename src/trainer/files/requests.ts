import { setFileUploadValuesForPushFile } from '../../shell/main/web-app-messages.ts';
import { setUploadsToUseInPushFileStepsInEditForm } from '../store/actions/push-files.ts';
import { razarevoFetchFileUrlFromGCS } from '../store/actions/set-files.ts';
import { answer } from '../store/background-requests.ts';
import { fetchUploadFile } from './uploads.ts';

/** Steps take the workspace's uploads, and what is chosen in a page becomes one. */
export function answerFileRequests(): void {
  answer(razarevoFetchFileUrlFromGCS, ({ fileUpload }) => fetchUploadFile(fileUpload));
  answer(setUploadsToUseInPushFileStepsInEditForm, setFileUploadValuesForPushFile);
}
