import { messageOf, RollbarUtil } from '../../model/page/index.ts';
import { translate } from '../../shell/texts/translate.ts';
import { setReplayResponse } from '../store/slices/replay.ts';
import { dispatch } from '../store/store.ts';

/** Nobody waits for the recording: when it fails, the user has to hear that a step is missing. */
export function tellWhenRecordingFails(recording: Promise<unknown>): void {
  recording.catch(error => {
    RollbarUtil.error('A step could not be recorded', error);
    const message = translate('trainer:recording.failed', { message: messageOf(error) });
    dispatch(setReplayResponse({ level: 'error', message }));
  });
}
