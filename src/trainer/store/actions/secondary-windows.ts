import {
  CloseSecondaryWindowMessageEnum as Close,
  OpenSecondaryWindowMessageEnum as Open,
} from '../../../shell/channels/local-pages.ts';
import {
  closeSecondaryWindow,
  openSecondaryWindow,
  secondaryWindowClosed,
  secondaryWindowOpened,
} from '../../../shell/channels/windows.ts';
import type { Thunk } from '../action.ts';
import {
  getInboxViewerInProgressPath,
  getRootPath,
  getVariablesViewInProgressPath,
  trainerNavigation,
} from '../navigation.ts';
import { updatePreviewValue } from '../slices/code-editor.ts';

const CLOSE_CONFIRMATION = 'Close Confirmation';
const INBOX_VIEWER = 'Inbox Viewer';
const VARIABLES_VIEW = 'Variables View';
const OUTPUT_PREVIEW = 'Output Preview';

/** A window beside the trainer's; the name is what the analytics call it. */
export const openWindow =
  (name: string, message: Open, path?: string): Thunk =>
  dispatch => {
    openSecondaryWindow(message, path);
    dispatch(secondaryWindowOpened(name));
  };
/** The window closes at once; the thunk only tells of it. */
export function closeWindow(name: string, message: Close): Thunk {
  closeSecondaryWindow(message);
  return dispatch => dispatch(secondaryWindowClosed(name));
}

/** All variables of the session, in a window of their own. */
export const showVariablesView = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getVariablesViewInProgressPath()));
  dispatch(openWindow(VARIABLES_VIEW, Open.OPEN_VARIABLES_VIEW_MESSAGE));
};
export const closeVariablesView = (): Thunk => dispatch => {
  dispatch(closeWindow(VARIABLES_VIEW, Close.CLOSE_VARIABLES_VIEW_MESSAGE));
  dispatch(trainerNavigation(getRootPath()));
};

/** The mails that the test's mailboxes have received. */
export const openInboxViewer = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getInboxViewerInProgressPath()));
  dispatch(openWindow(INBOX_VIEWER, Open.OPEN_INBOX_VIEWER_MESSAGE));
};
export const showInboxViewer = () => openSecondaryWindow(Open.OPEN_INBOX_VIEWER_MESSAGE);
/** The trainer window stays where it is: a mail may just have led it to a form. */
export const closeInboxViewer = () => closeWindow(INBOX_VIEWER, Close.CLOSE_INBOX_VIEWER_MESSAGE);

export const leaveInboxViewer = (): Thunk => dispatch => {
  dispatch(closeInboxViewer());
  dispatch(trainerNavigation(getRootPath()));
};

/** Asks whether the session may end although not everything has been saved. */
export const showCloseConfirmationWindow = () =>
  openWindow(CLOSE_CONFIRMATION, Open.OPEN_CONFIRM_CLOSE_MESSAGE);
export const closeCloseConfirmationWindow = () =>
  closeWindow(CLOSE_CONFIRMATION, Close.CLOSE_CONFIRM_CLOSE_MESSAGE);

/** A value that is too long for its field. */
export const launchPreviewFrame =
  (value: string): Thunk =>
  dispatch => {
    dispatch(updatePreviewValue(value));
    dispatch(openWindow(OUTPUT_PREVIEW, Open.OPEN_PREVIEW_WINDOW_MESSAGE));
  };
export const closePreivewFrame = () => closeWindow(OUTPUT_PREVIEW, Close.CLOSE_PREVIEW_WINDOW_MESSAGE);

/** The device's log and commands, beside a mobile session. */
export const openMobileDebugWindow = () => openWindow('Mobile Debug', Open.OPEN_MOBILE_DEBUG);
