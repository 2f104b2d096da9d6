import { ContentToMainAction, type TrainingStatus } from '../../trainer/store/apis/content-actions.ts';
import { TRAINER_REDUCER_UPDATE_EVENT } from '../../trainer/store/apis/reducer-updates.ts';
import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { ContentStore } from './content-store.ts';
import {
  describeOwnFrame,
  ensureContentIsTracked,
  getFrameElements,
  listenForOwnFrame,
} from './frame-tracking.ts';
import { handlePageMessage, type PageParts } from './page-messages.ts';
import { RecordingHandlers } from './recording-handlers.ts';
import { SelectionMode } from './selection-mode.ts';
import { sendToMain } from './send-to-main.ts';
import { applyStatePush } from './state-pushes.ts';
import { Walkthrough } from './walkthrough.ts';

interface Content extends PageParts {
  store: ContentStore;
}

/** Lives as long as the document. */
let content: Content | undefined;

/**
 * Asks whether the frame belongs to a session. Somebody may be quicker than the answer, so the recorder listens from the
 * start: what it tells too much the main process leaves out.
 */
export function initializeContentScript(): void {
  if (!content) {
    content = createContent();
    content.recording.start();
  }
  const { recording } = content;
  sendToMain({ action: ContentToMainAction.CHECK_TRAINING_STATUS }, (status: TrainingStatus | '') => {
    // At first there is no answer yet.
    if (status === '') return;
    if (status?.trainingStatusForTab || status?.trainerIsActive) start(status, content!);
    else recording.stop();
  });
}

function start(status: TrainingStatus, { store, recording }: Content): void {
  const isFirst = !window.__vornInit;
  window.__vornInit = true;
  store.setRecordingState(status.recordingStateActive);
  store.setCaptureHoversState(status.captureHovers);
  store.setReplayState(status.replayRunning);
  // Where the tour stands may have been told before this answer.
  const isInTour = store.getState().walkthrough.isInProgress;
  if (isFirst && window.__vornIsWalkthrough && !isInTour) store.setWalkthroughState({ isInProgress: true });
  if (isFirst && status.trackIframes) listenForOwnFrame(tellOfFrame);
  // While a step runs nothing is recorded, but what the user does after it in this page is.
  recording.start();
  if (isFirst && status.trackIframes) {
    ensureContentIsTracked().catch(error => console.debug('Issue ensuring content is tracked', error));
  }
  tellOfFrame(describeOwnFrame());
}

function createContent(): Content {
  const store = new ContentStore();
  const selectionMode = new SelectionMode(store);
  const walkthrough = new Walkthrough(store, selectionMode);
  const parts = {
    store,
    selectionMode,
    walkthrough,
    recording: new RecordingHandlers(store),
    askForStatus: initializeContentScript,
  };
  CoreTrainerApis.runtime.onMessage.addListener(({ detail }) => handlePageMessage(detail, parts));
  CoreTrainerApis.trainerEventChannel.addEventListener(TRAINER_REDUCER_UPDATE_EVENT, body =>
    applyStatePush(body, store, walkthrough),
  );
  return parts;
}

function tellOfFrame(frameSelector: object): void {
  const childFrames = getFrameElements().map(({ id, name, src }) => ({ id, name, src }));
  sendToMain({
    action: ContentToMainAction.CONTENT_RELOADED,
    frameElementInfo: { frameSelector, childFrames },
    razarevoFrameInfo: window.__vornFrameInfo,
  });
}
