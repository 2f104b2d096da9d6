import { CloseSecondaryWindowMessageEnum } from '../../../shell/channels/local-pages.ts';
import { closeSecondaryWindow } from '../../../shell/channels/windows.ts';
import type { Thunk } from '../action.ts';
import { request } from '../background-requests.ts';
import type { Branch } from '../slices/branches.ts';

/** How windows save, run in the cloud, change branches and end the session: only the main process asks the service. */

/** What follows a successful save. */
export const SAVE_AND_CONTINUE = 'save-and-continue';
export const SAVE_AND_CLOSE = 'save-and-close';

export interface TrainingSave {
  organizationId: string;
  /** Anything but `SAVE_AND_CLOSE` goes on with the session. */
  actionAfterSave: string;
  currentBranch: Partial<Branch>;
}

export const saveTrainingToAPI = request(
  'B_SAVE_TRAINING',
  (organizationId: string, actionAfterSave: string, currentBranch: Partial<Branch>): TrainingSave => ({
    organizationId,
    actionAfterSave,
    currentBranch,
  }),
);

export const overwriteSavedTest = request('B_SAVE_OVER_CONFLICT').answers<void>();

/** The user's test takes the place of the one that somebody else has saved meanwhile. */
export const saveOverConflict = (): Thunk<Promise<void>> => dispatch => {
  const saving = dispatch(overwriteSavedTest());
  // The window that asks ends with this message.
  cancelSaveConflict();
  return saving;
};
/** Back to the trainer; nothing has been saved. */
export const cancelSaveConflict = (): void =>
  closeSecondaryWindow(CloseSecondaryWindowMessageEnum.CLOSE_SAVE_CONFLICT_MESSAGE);

/** A run of the saved test, which the web application shows. */
export const initiateCloudRun = request('B_RUN_IN_CLOUD');

export interface BranchSwitch {
  branch: Branch;
  /** The steps come along, and a later save writes them to the branch. */
  persistCurrentChanges?: boolean;
  /** On the branch that is left. */
  saveBranchFirst?: boolean;
  workspaceId?: string;
}

/** Loads the test as it is on the branch, unless the options say otherwise. */
export const switchBranch = request(
  'B_SWITCH_BRANCHES',
  (branch: Branch, options: Omit<BranchSwitch, 'branch'> = {}): BranchSwitch => ({ branch, ...options }),
);

export interface BranchCreation {
  branchName: string;
  workspaceId?: string;
}

/** The steps come along. */
export const createBranchAndSwitch = request(
  'B_CREATE_BRANCH_AND_SWITCH',
  (branchName: string, workspaceId?: string): BranchCreation => ({
    branchName,
    ...(workspaceId && { workspaceId }),
  }),
);

/** Ends the session and forgets it; what has not been saved is lost. */
export const closeAndResetTraining = request('B_CLOSE_AND_RESET_TRAINING');
