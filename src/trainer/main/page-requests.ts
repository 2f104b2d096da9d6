import { type ContentMessageHandler, registerContentMessage } from '../host/content-messages.ts';
import { trainerPorts } from '../host/ports.ts';
import { trainingContext } from '../host/training-context.ts';
import { mayComeFromPage } from '../recording/page-events.ts';
import type { ActionWith } from '../store/action.ts';
import { ContentToMainAction, type TrainingStatus } from '../store/apis/content-actions.ts';
import {
  getPresentRecordingState,
  isCapturingHovers,
  isRecordingActive,
  isReplayActive,
} from '../store/selectors.ts';
import { dispatch, getState } from '../store/store.ts';

/** The page that is tested can reach the content script's way to the main process; it gets no further than this. */
const actionsOfPages: readonly string[] = [
  'RECEIVE_HOVER',
  'REMOVE_HOVER',
  'B_RECORD_HOVERS',
  'B_SET_SELECTION_TARGET',
];

type ActionOfPage = ActionWith<{ eventMessage?: object; hoverIndex?: number; target?: object }>;

const dispatchForPage: ContentMessageHandler = (
  { dispatchAction }: { dispatchAction?: ActionOfPage },
  { tab, frameId },
) => {
  // Other fields of an action would move the trainer window, or count as its use.
  const { type, eventMessage, hoverIndex, target }: ActionOfPage = { type: '', ...dispatchAction };
  const isOfPage = [eventMessage, target].every(event =>
    mayComeFromPage({ listener: 'mouse-select', ...event }),
  );
  if (!actionsOfPages.includes(type) || !isOfPage) {
    console.warn(`A page of the test browser may not dispatch ${type}`);
    return;
  }
  // A hover becomes a step in the frame where it happened.
  const frame = tab && { razarevoFrameInfo: { frameId, pageId: tab.id } };
  dispatch({
    type,
    ...(eventMessage && { eventMessage: { ...eventMessage, ...frame } }),
    ...(hoverIndex !== undefined && { hoverIndex }),
    ...(target && { target }),
  });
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
