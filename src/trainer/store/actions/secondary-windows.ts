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
import type { Thunk } from '../actions.ts';
import {
  getInboxViewerInProgressPath,
  getRootPath,
  getVariablesViewInProgressPath,
  trainerNavigation,
} from '../navigation.ts';
import { updatePreviewValue } from '../slices/code-editor.ts';

const INBOX_VIEWER = 'Inbox Viewer';
const VARIABLES_VIEW = 'Variables View';
const OUTPUT_PREVIEW = 'Output Preview';

/** All variables of the session, in a window of their own. */
export const showVariablesView = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getVariablesViewInProgressPath()));
  openSecondaryWindow(Open.OPEN_VARIABLES_VIEW_MESSAGE);
  dispatch(secondaryWindowOpened(VARIABLES_VIEW));
};
export const closeVariablesView = (): Thunk => dispatch => {
  closeSecondaryWindow(Close.CLOSE_VARIABLES_VIEW_MESSAGE);
  dispatch(secondaryWindowClosed(VARIABLES_VIEW));
  dispatch(trainerNavigation(getRootPath()));
};

/** The mails that the test's mailboxes have received. */
export const openInboxViewer = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getInboxViewerInProgressPath()));
  openSecondaryWindow(Open.OPEN_INBOX_VIEWER_MESSAGE);
  dispatch(secondaryWindowOpened(INBOX_VIEWER));
};
/** The trainer window stays where it is: a mail may just have led it to a form. */
export const closeInboxViewer = (): Thunk => dispatch => {
  closeSecondaryWindow(Close.CLOSE_INBOX_VIEWER_MESSAGE);
  dispatch(secondaryWindowClosed(INBOX_VIEWER));
};

/** Asks whether the session may end although not everything has been saved. */
export const showCloseConfirmationWindow = (): Thunk => dispatch => {
  openSecondaryWindow(Open.OPEN_CONFIRM_CLOSE_MESSAGE);
  dispatch(secondaryWindowOpened('Close Confirmation'));
};

/** A value that is too long for its field. */
export const launchPreviewFrame =
  (value: string): Thunk =>
  dispatch => {
    dispatch(updatePreviewValue(value));
    openSecondaryWindow(Open.OPEN_PREVIEW_WINDOW_MESSAGE);
    dispatch(secondaryWindowOpened(OUTPUT_PREVIEW));
  };
export function closePreivewFrame(): Thunk {
  closeSecondaryWindow(Close.CLOSE_PREVIEW_WINDOW_MESSAGE);
  return dispatch => dispatch(secondaryWindowClosed(OUTPUT_PREVIEW));
}
