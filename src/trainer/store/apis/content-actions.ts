/** From the main process to the content script of a frame. */
export enum TrainerToContentAction {
  START_LISTENERS = 'START_LISTENERS',
  INTERACT_WITH_CONTENT = 'INTERACT_WITH_CONTENT',
  INVALIDATE_TRAINING_STATUS = 'INVALIDATE_TRAINING_STATUS',
  REFRESH_OVERLAYS = 'REFRESH_OVERLAYS',
  DEACTIVATE_SELECTION = 'DEACTIVATE_SELECTION',
  ACTIVATE_SELECTION = 'ACTIVATE_SELECTION',
  ACTIVATE_QUERY_OVERLAY = 'ACTIVATE_QUERY_OVERLAY',
  TEARDOWN_WALKTHROUGH_MESSAGE = 'TEARDOWN_WALKTHROUGH_MESSAGE',
  SHOW_NOTICE = 'SHOW_NOTICE',
  END_PRESS = 'END_PRESS',
  TAKE_RELEASE = 'TAKE_RELEASE',
}

export const {
  START_LISTENERS,
  INTERACT_WITH_CONTENT,
  INVALIDATE_TRAINING_STATUS,
  REFRESH_OVERLAYS,
  TEARDOWN_WALKTHROUGH_MESSAGE,
} = TrainerToContentAction;

/** The frame lets the user pick an element; `mode` says what for. */
export const activateSelectionMessage = (mode: string) => ({
  action: TrainerToContentAction.ACTIVATE_SELECTION,
  mode,
});

/** Ends element selection in a frame. */
export const deactivateSelectionMessage = () => ({ action: TrainerToContentAction.DEACTIVATE_SELECTION });

/** Highlights the elements that a selection target means. */
export const queryOverlayMessage = (target: object) => ({
  action: TrainerToContentAction.ACTIVATE_QUERY_OVERLAY,
  target,
});

/** Says something in the page itself. */
export const noticeMessage = (text: string) => ({ action: TrainerToContentAction.SHOW_NOTICE, text });

/** On the screen, whose places are the same for all frames. */
export interface ReleaseElsewhere {
  screen: { x: number; y: number };
  at: number;
}

/** What was pressed in the frame has been let go in another one. */
export const endPressMessage = (release: ReleaseElsewhere) => ({
  action: TrainerToContentAction.END_PRESS,
  ...release,
});

/** The frame of the press has kept the pointer, which was let go over another one. */
export const takeReleaseMessage = (release: ReleaseElsewhere) => ({
  action: TrainerToContentAction.TAKE_RELEASE,
  ...release,
});

/** From a frame to the main process. */
export enum ContentToMainAction {
  CHECK_TRAINING_STATUS = 'check-training-status',
  CONTENT_RELOADED = 'content_reloaded',
  DISPATCH_ACTION = 'DISPATCH_ACTION',
  RECORD = 'record',
  NOT_RECORDED = 'not-recorded',
}

/** What a page sees and no step can hold; `gesture` for whatever else has changed it, `fault` for a fault of ours. */
export type NotRecorded =
  'wheel' | 'dropped-files' | 'history' | 'file-window' | 'middle-click' | 'gesture' | 'fault';

/** The answer to `CHECK_TRAINING_STATUS`. */
export interface TrainingStatus {
  trainingStatusForTab: boolean;
  trainerIsActive: boolean;
  recordingStateActive: boolean;
  captureHovers: boolean;
  replayRunning: boolean;
  trackIframes: boolean;
}
