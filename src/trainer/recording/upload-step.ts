import { say } from '../../model/page/index.ts';
import { fetchUploadFile, recordUploadStep, type UploadItem, uploadFiles } from '../files/uploads.ts';
import {
  activateBackgroundDownloadListenerForUpload,
  deactivateBackgroundDownloadListenerForUpload,
} from '../host/listeners/groups.ts';
import type { EventContext } from '../host/recorder.ts';
import type { StoreAction } from '../store/action.ts';
import { type ReplayResponse, told } from '../store/replay-response.ts';
import { getPresentRecordingState, watchSession } from '../store/selectors.ts';
import { SET_REPLAY_RESPONSE } from '../store/slices/replay.ts';
import { dispatch, getState } from '../store/store.ts';
import { tellOfFailedRecording } from './failed-recording.ts';
import { recordWithContextSwitchSupport } from './switch-steps.ts';

const REPLAY_RESPONSE_TIMEOUT_DELAY_MS = 5000;

const show = (response: ReplayResponse): StoreAction => ({ type: SET_REPLAY_RESPONSE, response });

interface Upload {
  ended: Promise<void>;
  isSessionOpen(): boolean;
}
let upload: Upload | undefined;

/** The upload of a session that was closed meanwhile holds nobody up. */
export const isUploadUnderWay = (): boolean => upload?.isSessionOpen() ?? false;

/** For what happens in the page meanwhile and becomes a step after this one. */
export async function endOfUpload(): Promise<void> {
  const notice = show({
    level: 'warning',
    ...told(say`Uploading the chosen file. What you do in the meantime is recorded after it.`),
  });
  dispatch(notice);
  await upload?.ended;
  withdraw(notice);
}

/** For whoever needs the steps to be complete: what the upload holds up is recorded by then. */
export async function recordHeldSteps(): Promise<void> {
  while (isUploadUnderWay()) await endOfUpload();
  await new Promise(setImmediate);
}

/** Records what was chosen in a file input, once the service has the files: other machines replay the step too. */
export function trainUploadStep(...chosen: Parameters<typeof uploadAndRecord>): Promise<void> {
  const ended = uploadAndRecord(...chosen).finally(() => {
    if (upload === own) upload = undefined;
  });
  const own: Upload = { ended, isSessionOpen: watchSession(getState) };
  upload = own;
  return ended;
}

async function uploadAndRecord(
  item: UploadItem,
  context: EventContext,
  noPlaybackAfterInsert?: boolean,
): Promise<void> {
  if (item.multiple) warnOfSeveralFiles();
  const isSessionOpen = watchSession(getState);
  deactivateBackgroundDownloadListenerForUpload();
  try {
    const { activeOrgId } = getPresentRecordingState(getState());
    const results = await uploadFiles(activeOrgId, item);
    // Large files take long, and the step belongs into no other test.
    if (!isSessionOpen()) return;
    const failure = results.find(({ level }) => level === 'error');
    if (failure) {
      const { message, said } = failure;
      const reason = message
        ? { message, ...(said && { said }) }
        : told(say`Error uploading file(s) to vorn`);
      dispatch(show({ level: 'error', ...reason }));
      return;
    }
    // The address is good in this page only.
    const files = (item.files ?? []).map(({ url: _, ...file }, at) => ({
      ...file,
      id: results[at]?.id,
    }));
    for (const file of files) void dispatch(fetchUploadFile(file));
    dispatch(recordWithContextSwitchSupport({ ...item, files }, context, noPlaybackAfterInsert));
  } catch (error) {
    tellOfFailedRecording(error, 'Error occurred while training a file upload step: ');
  } finally {
    activateBackgroundDownloadListenerForUpload();
    dispatch(recordUploadStep());
  }
}

function warnOfSeveralFiles(): void {
  const warning = show({ level: 'warning', ...told(say`Multi-file inputs not supported`) });
  dispatch(warning);
  setTimeout(() => withdraw(warning), REPLAY_RESPONSE_TIMEOUT_DELAY_MS);
}

/** Something newer may stand there by now. */
function withdraw({ response }: StoreAction): void {
  if (getState().replay.replayResponse === response) dispatch(show({}));
}
