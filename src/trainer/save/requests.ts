import { answer } from '../store/background-requests.ts';
import * as asked from '../store/requests/saving.ts';
import { moveToNewBranch, switchBranches } from './branches.ts';
import { endTraining } from './close-training.ts';
import { runInCloud } from './cloud-run.ts';
import { saveOverOther, saveTraining } from './save-action.ts';

/** Windows save the test, change its branch, run it and end the session. */
export function answerSaveRequests(): void {
  answer(asked.saveTrainingToAPI, saveTraining);
  answer(asked.overwriteSavedTest, saveOverOther);
  answer(asked.initiateCloudRun, runInCloud);
  answer(asked.switchBranch, switchBranches);
  answer(asked.createBranchAndSwitch, moveToNewBranch);
  answer(asked.closeAndResetTraining, () => endTraining());
}
