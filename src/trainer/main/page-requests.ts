import type { StoreAction } from '../store/actions.ts';
import { ContentToMainAction, type TrainingStatus } from '../store/apis/content-actions.ts';
import {
  getPresentRecordingState,
  isCapturingHovers,
  isRecordingActive,
  isReplayActive,
} from '../store/selectors.ts';
import { dispatch, getState } from '../store/store.ts';
import { type ContentMessageHandler, registerContentMessage } from './content-messages.ts';
import { trainerPorts } from './ports.ts';
import { trainingContext } from './training-context.ts';

/** The page that is tested can reach the content script's way to the main process; it gets no further than this. */
const actionsOfPages: readonly string[] = [
  'RECEIVE_HOVER',
  'REMOVE_HOVER',
  'B_RECORD_HOVERS',
  'B_SET_SELECTION_TARGET',
];

const dispatchForPage: ContentMessageHandler = (
  { dispatchAction }: { dispatchAction?: StoreAction },
  { tab, frameId },
) => {
  const type = dispatchAction?.type;
  if (!dispatchAction || !actionsOfPages.includes(String(type))) {
    console.warn(`A page of the test browser may not dispatch ${type}`);
    return;
  }
  const { eventMessage } = dispatchAction;
  // A hover becomes a step in the frame where it happened.
  const frame = tab && { razarevoFrameInfo: { frameId, pageId: tab.id } };
  dispatch(
    eventMessage ? { ...dispatchAction, eventMessage: { ...frame, ...eventMessage } } : dispatchAction,
  );
};

const tellTrainingStatus: ContentMessageHandler = (_, { tab }, sendResponse) => {
  const state = getState();
  const status: TrainingStatus = {
    trainingStatusForTab: tab !== undefined && trainingContext.isTrackedTab(tab.id),
    trainerIsActive: getPresentRecordingState(state).trainerIsActive,
    recordingStateActive: isRecordingActive(state),
    captureHovers: isCapturingHovers(state),
    replayRunning: isReplayActive(state),
    trackIframes: !trainerPorts().trainerSettings().ignoreIframes,
  };
  sendResponse(status);
};

export function answerPages(): void {
  registerContentMessage(ContentToMainAction.DISPATCH_ACTION, dispatchForPage);
  registerContentMessage(ContentToMainAction.CHECK_TRAINING_STATUS, tellTrainingStatus);
}
