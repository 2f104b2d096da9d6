import { RollbarUtil } from '../../model/page/index.ts';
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
