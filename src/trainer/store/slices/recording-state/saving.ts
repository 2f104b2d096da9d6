import type { ActionWith, StoreAction } from '../../action.ts';
import type { Reduction } from '../../slice.ts';
import { BranchActionTypes } from '../branches.ts';
import type { RecordingState } from '../recording-state.ts';
import { type SaveResult, RecordingActionTypes as Type } from './actions.ts';
import { hashOfTest, withNewStateVersion } from './edit.ts';

/** What a save is asked with. */
interface SaveRequest extends StoreAction {
  organizationId?: string;
  actionAfterSave?: unknown;
  currentBranch?: unknown;
}

const startSave: Reduction<RecordingState, SaveRequest> = (state, action) => ({
  ...state,
  saveInProgress: true,
  // For the user who decides to save over what somebody else has saved.
  saveRequestParams: {
    organizationId: action.organizationId,
    actionAfterSave: action.actionAfterSave,
    currentBranch: action.currentBranch,
  },
  savedStateHashes: { ...state.savedStateHashes, savingStepsHash: hashOfTest(state) },
});

/** While a save runs: whether the test is another one than that which is being written. */
export const isEditedSinceSave = (state: RecordingState): boolean =>
  hashOfTest(state) !== state.savedStateHashes.savingStepsHash;

/** What was edited while the save ran is still to be saved. */
const finishSave: Reduction<RecordingState, SaveResult> = (state, { success }) => {
  const { savingStepsHash, ...savedStateHashes } = state.savedStateHashes;
  const ended = { ...state, saveInProgress: false, savedStateHashes };
  if (!success) return ended;
  const savedStepsHash = savingStepsHash ?? hashOfTest(state);
  return withNewStateVersion({
    ...ended,
    savePerformed: true,
    savedStateHashes: { ...savedStateHashes, savedStepsHash },
  });
};

/** The steps have come along to a branch that does not have them yet. */
const withStepsToSave = (state: RecordingState): RecordingState =>
  withNewStateVersion({ ...state, savedStateHashes: {} });

export const savingCases: Record<string, Reduction<RecordingState>> = {
  [Type.TRAINING_SAVE_REQUESTED]: startSave,
  [Type.TRAINING_SAVE_PERFORMED]: finishSave,
  // The last word of a save, also of one that failed.
  [Type.TRAINING_SAVE_REQUESTED_EVENT]: (state, action) =>
    state.saveInProgress ? finishSave(state, { ...action, success: false }) : state,
  [BranchActionTypes.SWITCH_BRANCH]: (
    state,
    { persistCurrentChanges }: ActionWith<{ persistCurrentChanges?: boolean }>,
  ) => (persistCurrentChanges ? withStepsToSave(state) : state),
  [BranchActionTypes.SAVE_NEW_BRANCH_AND_SWITCH]: withStepsToSave,
};
