import {
  TrainerToContentAction as Action,
  type ReleaseElsewhere,
} from '../../trainer/store/apis/content-actions.ts';
import { isRootFrameId } from '../../trainer/store/apis/frames.ts';
import type { SelectionTarget } from '../../trainer/store/slices/selections.ts';
import type { ElementSelection } from './handlers/element-picker.ts';
import { type Interaction, interactWithTarget } from './interact.ts';
import { showNotice } from './overlay/notice.ts';
import type { RecordingHandlers } from './recording-handlers.ts';
import type { SelectionMode } from './selection-mode.ts';
import { sendToMain } from './send-to-main.ts';
import type { Walkthrough } from './walkthrough.ts';

export interface PageParts {
  recording: RecordingHandlers;
  selectionMode: SelectionMode;
  walkthrough: Walkthrough;
  /** Asks the main process anew how things stand. */
  askForStatus(): void;
}

interface Messages {
  [Action.START_LISTENERS]: { init_flow?: boolean; startingURL?: string };
  [Action.INTERACT_WITH_CONTENT]: Interaction;
  [Action.INVALIDATE_TRAINING_STATUS]: unknown;
  [Action.REFRESH_OVERLAYS]: unknown;
  [Action.ACTIVATE_SELECTION]: ElementSelection;
  [Action.ACTIVATE_QUERY_OVERLAY]: { target: SelectionTarget };
  [Action.DEACTIVATE_SELECTION]: unknown;
  [Action.SHOW_NOTICE]: { text: string };
  [Action.END_PRESS]: ReleaseElsewhere;
  [Action.TAKE_RELEASE]: ReleaseElsewhere;
  [Action.TEARDOWN_WALKTHROUGH_MESSAGE]: unknown;
}

/** What the frame does when the main process asks for it; every other message is for somebody else. */
const operations: { [Kind in Action]: (message: Messages[Kind], parts: PageParts) => void } = {
  [Action.START_LISTENERS]: ({ init_flow, startingURL }, { recording }) => {
    recording.start();
    if (init_flow && isRootFrameId(window.__vornFrameInfo?.frameId)) recordAddress(startingURL);
  },
  [Action.INTERACT_WITH_CONTENT]: interactWithTarget,
  [Action.INVALIDATE_TRAINING_STATUS]: (_, { askForStatus }) => askForStatus(),
  // An overlay is drawn for the window as it is now.
  [Action.REFRESH_OVERLAYS]: (_, { selectionMode }) => selectionMode.refresh(),
  [Action.ACTIVATE_SELECTION]: (message, { selectionMode }) => selectionMode.pick(message),
  [Action.ACTIVATE_QUERY_OVERLAY]: ({ target }, { selectionMode }) => selectionMode.showTarget(target),
  [Action.DEACTIVATE_SELECTION]: (_, { selectionMode }) => selectionMode.end(),
  [Action.SHOW_NOTICE]: ({ text }) => showNotice(text),
  [Action.END_PRESS]: (release, { recording }) => recording.endPress(release),
  [Action.TAKE_RELEASE]: (release, { recording }) => recording.takeRelease(release),
  [Action.TEARDOWN_WALKTHROUGH_MESSAGE]: (_, { walkthrough }) => walkthrough.end(),
};

export function handlePageMessage(message: { action?: string } | undefined, parts: PageParts): void {
  const action = String(message?.action);
  if (Object.hasOwn(operations, action)) operations[action as Action](message as never, parts);
}

/** A test begins at the address that the session was started with. */
function recordAddress(startingURL: string | undefined): void {
  const { href } = window.location;
  if (!/^https?:/.test(href)) return;
  sendToMain({
    action: 'record',
    listener: 'url',
    url: startingURL || href,
    sourceEventTimeStamp: performance.timeOrigin,
    razarevoFrameInfo: window.__vornFrameInfo,
  });
}
