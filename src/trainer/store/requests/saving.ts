import { CloseSecondaryWindowMessageEnum } from '../../../shell/channels/local-pages.ts';
import { closeSecondaryWindow } from '../../../shell/channels/windows.ts';
import type { BackgroundRequest, Thunk } from '../action.ts';
import type { Branch } from '../slices/branches.ts';

/** How windows save, run in the cloud, change branches and end the session: only the main process asks the service. */
export enum SaveRequest {
  B_SAVE_TRAINING = 'B_SAVE_TRAINING',
  B_SAVE_OVER_CONFLICT = 'B_SAVE_OVER_CONFLICT',
  B_RUN_IN_CLOUD = 'B_RUN_IN_CLOUD',
  B_SWITCH_BRANCHES = 'B_SWITCH_BRANCHES',
  B_CREATE_BRANCH_AND_SWITCH = 'B_CREATE_BRANCH_AND_SWITCH',
  B_CLOSE_AND_RESET_TRAINING = 'B_CLOSE_AND_RESET_TRAINING',
}
const Request = SaveRequest;

/** What follows a successful save. */
export const SAVE_AND_CONTINUE = 'save-and-continue';
export const SAVE_AND_CLOSE = 'save-and-close';

export interface TrainingSave {
  organizationId: string;
  /** Anything but `SAVE_AND_CLOSE` goes on with the session. */
  actionAfterSave: string;
  currentBranch: Partial<Branch>;
}

export const saveTrainingToAPI = (
  organizationId: string,
  actionAfterSave: string,
  currentBranch: Partial<Branch>,
): BackgroundRequest => ({ type: Request.B_SAVE_TRAINING, organizationId, actionAfterSave, currentBranch });

/** The user's test takes the place of the one that somebody else has saved meanwhile. */
export const saveOverConflict = (): Thunk<Promise<void>> => dispatch => {
  const saving: Promise<void> = dispatch({ type: Request.B_SAVE_OVER_CONFLICT });
  // The window that asks ends with this message.
  cancelSaveConflict();
  return saving;
};
/** Back to the trainer; nothing has been saved. */
export const cancelSaveConflict = (): void =>
  closeSecondaryWindow(CloseSecondaryWindowMessageEnum.CLOSE_SAVE_CONFLICT_MESSAGE);

/** A run of the saved test, which the web application shows. */
export const initiateCloudRun = (): BackgroundRequest => ({ type: Request.B_RUN_IN_CLOUD });

export interface BranchSwitch {
  type: string;
  branch: Branch;
  /** The steps come along, and a later save writes them to the branch. */
  persistCurrentChanges?: boolean;
  /** On the branch that is left. */
  saveBranchFirst?: boolean;
  workspaceId?: string;
}

/** Loads the test as it is on the branch, unless the options say otherwise. */
export const switchBranch = (
  branch: Branch,
  options: Omit<BranchSwitch, 'type' | 'branch'> = {},
): BackgroundRequest & BranchSwitch => ({ type: Request.B_SWITCH_BRANCHES, branch, ...options });

export interface BranchCreation {
  type: string;
  branchName: string;
  workspaceId?: string;
}

/** The steps come along. */
export const createBranchAndSwitch = (
  branchName: string,
  workspaceId?: string,
): BackgroundRequest & BranchCreation => ({
  type: Request.B_CREATE_BRANCH_AND_SWITCH,
  branchName,
  ...(workspaceId && { workspaceId }),
});

/** Ends the session and forgets it; what has not been saved is lost. */
export const closeAndResetTraining = (): BackgroundRequest => ({
  type: Request.B_CLOSE_AND_RESET_TRAINING,
});
