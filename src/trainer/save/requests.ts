import { answer } from '../store/background-requests.ts';
import * as asked from '../store/requests/saving.ts';
import { moveToNewBranch, switchBranches } from './branches.ts';
import { finishTraining } from './close-training.ts';
import { runInCloud } from './cloud-run.ts';
import { inTurn } from './in-turn.ts';
import { saveOverOther, saveTraining } from './save-action.ts';

/** Windows save the test, change its branch, run it and end the session. */
export function answerSaveRequests(): void {
  answer(asked.saveTrainingToAPI, inTurn(saveTraining));
  answer(asked.overwriteSavedTest, inTurn(saveOverOther));
  answer(asked.initiateCloudRun, runInCloud);
  answer(asked.switchBranch, inTurn(switchBranches));
  answer(asked.createBranchAndSwitch, inTurn(moveToNewBranch));
  answer(asked.closeAndResetTraining, () => finishTraining());
}
