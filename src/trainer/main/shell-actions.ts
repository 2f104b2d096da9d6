import { endTraining } from '../save/close-training.ts';
import { handleLoginResult } from '../store/slices/auth.ts';
import { resetUpdateAvailableAction, setSystemOS, updateAvailableAction } from '../store/slices/main.ts';
import { setCurrentWorkspace } from '../store/slices/organizations.ts';
import { cancelSelection } from '../store/slices/selections.ts';

/** What the shell dispatches into the main store. */
export const shellActions = {
  cancelSelection,
  closeAndResetTraining: endTraining,
  handleLoginResult,
  resetUpdateAvailableAction,
  setCurrentWorkspace,
  setSystemOS,
  updateAvailableAction,
};
