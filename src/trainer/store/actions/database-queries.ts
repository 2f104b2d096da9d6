/*
 * Opens, brings forward and closes the separate window in which a database query is edited, while
 * the trainer window shows an in-progress page. Launching navigates the trainer first and then
 * opens the editor on a creation or an edit path. Closing runs the other way: the window goes,
 * then the trainer returns to its step list.
 */
import type { StepIndex } from '../../../model/steps/index.ts';
import {
  CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
} from '../../../shell/channels/local-pages.ts';
import { openSecondaryWindow } from '../../../shell/channels/windows.ts';
import type { Thunk } from '../action.ts';
import {
  getDatabaseQueryCreationPath,
  getDatabaseQueryEditorInProgressPath,
  getDatabaseQueryEditPath,
  getRootPath,
  trainerNavigation,
} from '../navigation.ts';
import { closeWindow, openWindow } from './secondary-windows.ts';

const QUERY_EDITOR = 'Database Query Editor';

/** Without an index the step is new. */
export const launchDatabaseQueryEditor =
  (stepIndex?: StepIndex): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(getDatabaseQueryEditorInProgressPath()));
    // An index is an array, so even the first step's [0] is truthy and leads to the edit path;
    // only a missing index gives the creation path.
    const path = stepIndex ? getDatabaseQueryEditPath(stepIndex) : getDatabaseQueryCreationPath();
    dispatch(
      openWindow(QUERY_EDITOR, OpenSecondaryWindowMessageEnum.OPEN_DATABASE_QUERY_EDITOR_MESSAGE, path),
    );
  };

/** Brings the window to the front that is open already. */
export const showDatabaseQueryEditor = () =>
  openSecondaryWindow(OpenSecondaryWindowMessageEnum.OPEN_DATABASE_QUERY_EDITOR_MESSAGE);

export const closeDatabaseQueryEditor = (): Thunk => dispatch => {
  dispatch(closeWindow(QUERY_EDITOR, CloseSecondaryWindowMessageEnum.CLOSE_DATABASE_QUERY_EDITOR_MESSAGE));
  dispatch(trainerNavigation(getRootPath()));
};
