/*
 * Redux middleware that keeps the test browser's pages up to date: it reads the state before and
 * after each action it passes on and emits update messages on the trainer event channel. A table
 * pairs a reader of the state with the maker of its message, and the loop goes through that table
 * after the reducers have run.
 */
import type { Middleware } from 'redux';
import type { StoreAction } from '../store/action.ts';
import {
  createCaptureHoversUpdateMessage,
  createHoverXpathToIndexMessage,
  createRecordingStateUpdateMessage,
  createReplayRunningUpdateMessage,
  createWalkthroughStateUpdateMessage,
  type ReducerUpdateMessage,
} from '../store/apis/reducer-updates.ts';
import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import { walkthrough } from '../store/slices/walkthrough.ts';
import type { RootState } from '../store/state.ts';

interface Push {
  read(state: RootState): unknown;
  message(value: unknown): ReducerUpdateMessage;
  /** Pushed after these actions; without them, whenever the value has changed. */
  after?: readonly string[];
}

const pushes: Push[] = [
  {
    // A push by comparison relies on the reducers keeping the same reference while nothing
    // changes: a new but equal object would be sent again.
    read: state => state.recordingState.present.activeRecording,
    message: createRecordingStateUpdateMessage,
  },
  { read: state => state.replay.running, message: createReplayRunningUpdateMessage },
  {
    read: state => state.training.configuration.captureHovers,
    message: createCaptureHoversUpdateMessage,
  },
  {
    read: state => state.hover.hoverXpathToIndex,
    message: createHoverXpathToIndexMessage,
    after: ['RECEIVE_HOVER', 'REMOVE_HOVER'],
  },
  {
    read: state => state.walkthrough,
    message: createWalkthroughStateUpdateMessage,
    after: Object.keys(walkthrough.cases),
  },
];

/** Tells the pages of the test browser of the pieces of state that their small mirrors hold. */
export const pushToPages: Middleware =
  ({ getState }) =>
  next =>
  action => {
    // This has to be read before the action is passed on, since afterwards the old values are
    // gone.
    const before = getState();
    const result = next(action);
    const now = getState();
    for (const { read, message, after } of pushes) {
      // With a list of actions the value is sent even if it stayed the same; setting captureHovers
      // from true to true sends nothing.
      const isDue = after ? after.includes((action as StoreAction).type) : read(before) !== read(now);
      if (isDue) CoreTrainerApis.trainerEventChannel.emitEvent(message(read(now)));
    }
    return result;
  };
