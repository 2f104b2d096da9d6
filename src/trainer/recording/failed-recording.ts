import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import { dispatch } from '../store/store.ts';

/** The user has to hear that a step is missing. */
export function tellOfFailedRecording(error: unknown, report = 'A step could not be recorded'): void {
  RollbarUtil.error(report, error);
  const message = translate('trainer:recording.failed', { message: messageOf(error) });
  dispatch(setReplayResponse({ level: 'error', message }));
}

/** For a recording that nobody waits for. */
export const tellWhenRecordingFails = (recording: Promise<unknown>): void =>
  void recording.catch(error => tellOfFailedRecording(error));
