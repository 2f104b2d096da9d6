import { type StoreAction, segmentEventPayload, type Thunk } from '../store/action.ts';
import { isRecordingActive, isToggleRequested } from '../store/selectors.ts';
import { RecordingActionTypes } from '../store/slices/recording-state/actions.ts';
import { clearToggleReminder, setToggleReminder } from '../store/slices/replay.ts';

export const pauseTrainingSessionRecording = (): StoreAction => ({
  type: RecordingActionTypes.PAUSE_ACTIVE_RECORDING,
  meta: segmentEventPayload('Razarevo Pause Training Session Recording'),
});

export const unpauseTrainingSessionRecording = (): StoreAction => ({
  type: RecordingActionTypes.UNPAUSE_ACTIVE_RECORDING,
  meta: segmentEventPayload('Razarevo Unpause Training Session Recording'),
});

/** The record button. */
export const switchRecording = (): Thunk => (dispatch, getState) =>
  dispatch(
    isRecordingActive(getState()) ? pauseTrainingSessionRecording() : unpauseTrainingSessionRecording(),
  );

/** For hosts that pause the recording themselves. */
export const pauseRecording = (): Thunk => (dispatch, getState) => {
  if (isRecordingActive(getState())) dispatch(switchRecording());
};

export const unpauseRecording = (): Thunk => (dispatch, getState) => {
  if (!isRecordingActive(getState())) dispatch(switchRecording());
};

/** Switches over for a while: `resetRecording` gives the user's own choice back. */
export const setRecording =
  ({ on }: { on: boolean }): Thunk =>
  (dispatch, getState) => {
    if (isRecordingActive(getState()) === on) return;
    dispatch(switchRecording());
    dispatch(setToggleReminder());
  };

export const resetRecording = (): Thunk => (dispatch, getState) => {
  if (!isToggleRequested(getState())) return;
  dispatch(switchRecording());
  dispatch(clearToggleReminder());
};

type Creator<Args extends unknown[], Result> = (...args: Args) => Thunk<Result>;

/** The same action creator, with recording on or off before its action begins. */
export const setRecordingBeforeAction =
  <Args extends unknown[], Result>(create: Creator<Args, Result>, on: boolean): Creator<Args, Result> =>
  (...args) =>
  dispatch => {
    dispatch(setRecording({ on }));
    return dispatch(create(...args));
  };

/**
 * The same action creator, with recording as the user left it once its action has been dispatched.
 * For hosts that add actions.
 */
export const resetRecordingAfterAction =
  <Args extends unknown[], Result>(create: Creator<Args, Result>): Creator<Args, Result> =>
  (...args) =>
  dispatch => {
    const result = dispatch(create(...args));
    dispatch(resetRecording());
    return result;
  };
