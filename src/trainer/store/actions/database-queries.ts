import type { StepIndex } from '../../../model/steps/index.ts';
import {
  CloseSecondaryWindowMessageEnum,
  OpenSecondaryWindowMessageEnum,
} from '../../../shell/channels/local-pages.ts';
import {
  closeSecondaryWindow,
  openSecondaryWindow,
  secondaryWindowClosed,
  secondaryWindowOpened,
} from '../../../shell/channels/windows.ts';
import type { Thunk } from '../actions.ts';
import {
  getDatabaseQueryCreationPath,
  getDatabaseQueryEditorInProgressPath,
  getDatabaseQueryEditPath,
  getRootPath,
  trainerNavigation,
} from '../navigation.ts';

const QUERY_EDITOR = 'Database Query Editor';

/** Without an index the step is new. */
export const launchDatabaseQueryEditor =
  (stepIndex?: StepIndex): Thunk =>
  dispatch => {
    dispatch(trainerNavigation(getDatabaseQueryEditorInProgressPath()));
    openSecondaryWindow(
      OpenSecondaryWindowMessageEnum.OPEN_DATABASE_QUERY_EDITOR_MESSAGE,
      stepIndex ? getDatabaseQueryEditPath(stepIndex) : getDatabaseQueryCreationPath(),
    );
    dispatch(secondaryWindowOpened(QUERY_EDITOR));
  };

export const closeDatabaseQueryEditor = (): Thunk => dispatch => {
  closeSecondaryWindow(CloseSecondaryWindowMessageEnum.CLOSE_DATABASE_QUERY_EDITOR_MESSAGE);
  dispatch(secondaryWindowClosed(QUERY_EDITOR));
  dispatch(trainerNavigation(getRootPath()));
};
