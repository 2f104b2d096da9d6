/**
 * Whether events of the page become steps now. The main store answers, and so does the small mirror that every
 * page of the test browser holds.
 */
export interface ListeningState {
  recordingState: { present: { activeRecording: boolean } };
  mainUI: { isOnRootPath: boolean; isLoginOver?: boolean; isAskedToClose?: boolean };
  replay?: { running?: boolean };
  training: { configuration: { captureHovers: boolean } };
}

export const isRecordingActive = (state: Pick<ListeningState, 'recordingState'>): boolean =>
  state.recordingState.present.activeRecording;

/** The trainer window shows a form instead of the step list. */
export const isEditingStep = (state: Pick<ListeningState, 'mainUI'>): boolean => !state.mainUI.isOnRootPath;

/** Somebody has to answer before the session goes on: who they are, or whether it ends. */
export const isWaitingForAnswer = ({ mainUI }: Pick<ListeningState, 'mainUI'>): boolean =>
  mainUI.isLoginOver === true || mainUI.isAskedToClose === true;

export const isReplayActive = (state: Pick<ListeningState, 'replay'>): boolean =>
  state.replay?.running ?? false;

export const isCapturingHovers = (state: Pick<ListeningState, 'training'>): boolean =>
  state.training.configuration.captureHovers;

export const shouldListenForTrainedStep = (state: Omit<ListeningState, 'training'>): boolean =>
  isRecordingActive(state) && !isEditingStep(state) && !isWaitingForAnswer(state) && !isReplayActive(state);
