import { RollbarUtil } from '../../model/page/index.ts';
import { forgetUnsavedWork } from '../../shell/main/unsaved-work.ts';
import { deactivateBackgroundListeners } from '../host/listeners/groups.ts';
import { trainerPorts } from '../host/ports.ts';
import {
  type Dispatch,
  resetTrainingSessionRecording,
  type StoreAction,
  type Thunk,
} from '../store/action.ts';
import { historyActions } from '../store/history.ts';
import { receiveTrainingSessionStop } from '../store/requests/workspace-data.ts';
import { getTrainingSessionState } from '../store/selectors.ts';
import { endTrainingSession } from '../store/slices/main.ts';
import { stopPlay } from '../store/slices/replay.ts';

let ending: Promise<void> | undefined;

/** Ends the session with its windows, and forgets it. The windows that close ask for the same end once more. */
export const endTraining = (): Thunk<Promise<void>> => dispatch => {
  ending ??= Promise.resolve(dispatch)
    .then(endSession)
    .finally(() => {
      ending = undefined;
    });
  return ending;
};

/** The same when somebody has saved the test, or does not want what is not saved. */
export const finishTraining = (): Thunk<Promise<void>> => (dispatch, getState) => {
  const { id } = getTrainingSessionState(getState());
  if (id) forgetUnsavedWork(id);
  return dispatch(endTraining());
};

async function endSession(dispatch: Dispatch): Promise<void> {
  dispatch(stopPlay());
  deactivateBackgroundListeners();
  await trainerPorts()
    .trainerWindow.closeSession()
    .catch(error => RollbarUtil.error('The windows of a session could not be closed', error));
  dispatch(resetTrainingSessionRecording());
  dispatch(historyActions.clearHistory() as StoreAction);
  dispatch(endTrainingSession());
  dispatch(receiveTrainingSessionStop());
}
