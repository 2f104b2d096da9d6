import type { Thunk } from '../store/action.ts';
import { registerBackgroundRequest } from '../store/background-requests.ts';
import { SaveRequest, type TrainingSave } from '../store/requests/saving.ts';
import { createBranchAndSwitch, switchBranches } from './branches.ts';
import { closeAndResetTraining } from './close-training.ts';
import { runInCloud } from './cloud-run.ts';
import { saveOverConflict, saveTrainingToAPI } from './save-action.ts';

/** Windows save the test, change its branch, run it and end the session. */
export function answerSaveRequests(): void {
  registerBackgroundRequest(SaveRequest.B_SAVE_TRAINING, (save: TrainingSave) => saveTrainingToAPI(save));
  registerBackgroundRequest(SaveRequest.B_SAVE_OVER_CONFLICT, saveOverConflict);
  registerBackgroundRequest(SaveRequest.B_RUN_IN_CLOUD, runInCloud);
  registerBackgroundRequest(SaveRequest.B_SWITCH_BRANCHES, switchBranches);
  registerBackgroundRequest(SaveRequest.B_CREATE_BRANCH_AND_SWITCH, createBranchAndSwitch);
  registerBackgroundRequest(
    SaveRequest.B_CLOSE_AND_RESET_TRAINING,
    closeAndResetTraining as () => Thunk<unknown>,
  );
}
