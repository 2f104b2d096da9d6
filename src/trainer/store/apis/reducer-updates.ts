/** Pieces of the main store's state that the pages of the test browser are told of, on the trainer event channel. */
export const TRAINER_REDUCER_UPDATE_EVENT = 'ReducerUpdate';

export enum ReducerUpdateMessageType {
  recordingState = 'recordingState',
  walkthroughState = 'walkthroughState',
  replayRunningState = 'replayRunningState',
  captureHoversState = 'captureHoversState',
  hoverXpathToIndex = 'hoverXpathToIndex',
}

export interface ReducerUpdateMessage {
  messageType: typeof TRAINER_REDUCER_UPDATE_EVENT;
  body: { updateType: ReducerUpdateMessageType; updateValue: unknown };
}

const update =
  <Value>(updateType: ReducerUpdateMessageType, write: (value: Value) => unknown = value => value) =>
  (value: Value): ReducerUpdateMessage => ({
    messageType: TRAINER_REDUCER_UPDATE_EVENT,
    body: { updateType, updateValue: write(value) },
  });

export const createRecordingStateUpdateMessage = update<boolean>(ReducerUpdateMessageType.recordingState);
export const createReplayRunningUpdateMessage = update<boolean>(ReducerUpdateMessageType.replayRunningState);
export const createCaptureHoversUpdateMessage = update<boolean>(ReducerUpdateMessageType.captureHoversState);
export const createHoverXpathToIndexMessage = update<Record<string, number>>(
  ReducerUpdateMessageType.hoverXpathToIndex,
);
/** As JSON text. */
export const createWalkthroughStateUpdateMessage = update<object>(
  ReducerUpdateMessageType.walkthroughState,
  state => JSON.stringify(state),
);
