/*
 * Keeps the branches of the test, the one that the session is on and the state of a switch between
 * them. A switch can first be parked in `pendingBranchSwitch`, from where it is either cancelled
 * or carried out by an action that sets `currentBranch`. Loading the other branch's test is
 * tracked apart from this, by the start and complete actions. The start of a session and a reset
 * both go back to the initial state.
 */
import {
  type ActionOf,
  type ActionWith,
  INITIALIZE_TRAINING_SESSION,
  RESET_TRAINING_STATE,
  type StoreAction,
} from '../action.ts';
import type { Slice } from '../slice.ts';
import type { SessionStart } from './training.ts';

export interface Branch {
  name: string;
  [field: string]: unknown;
}

/**
 * One shared object, used in each initial state and each received list, so it must not be changed
 * in place.
 */
export const MASTER_BRANCH: Branch = { name: 'master' };

export interface BranchesState {
  initialBranchLoadCompleted: boolean;
  isLoading: boolean;
  currentBranch: Branch;
  /** Master comes first. */
  branches: Branch[];
  /** Waits for the user's confirmation. */
  pendingBranchSwitch: Branch | null;
  /** The test of another branch is being loaded. */
  isSwitching: boolean;
}

export enum BranchActionTypes {
  REQUEST_BRANCHES = 'REQUEST_BRANCHES',
  RECEIVE_BRANCHES = 'RECEIVE_BRANCHES',
  SAVE_NEW_BRANCH_AND_SWITCH = 'SAVE_NEW_BRANCH_AND_SWITCH',
  SWITCH_BRANCH = 'SWITCH_BRANCH',
  SWITCH_BRANCH_WITH_WARNING = 'SWITCH_BRANCH_WITH_WARNING',
  CANCEL_SWITCH_BRANCH = 'CANCEL_SWITCH_BRANCH',
  BRANCH_SWITCH_START = 'BRANCH_SWITCH_START',
  BRANCH_SWITCH_COMPLETE = 'BRANCH_SWITCH_COMPLETE',
}
const Type = BranchActionTypes;

export const requestBranches = (): StoreAction => ({ type: Type.REQUEST_BRANCHES });
export const receiveBranches = (branches: Branch[]) => ({
  type: Type.RECEIVE_BRANCHES,
  branches,
});
/** The user decides what becomes of the changes before the session goes to the branch. */
export const switchBranchWithWarning = (branch: Branch) => ({
  type: Type.SWITCH_BRANCH_WITH_WARNING,
  branch,
});
export const cancelSwitchBranch = (): StoreAction => ({ type: Type.CANCEL_SWITCH_BRANCH });

const initial = (): BranchesState => ({
  initialBranchLoadCompleted: false,
  isLoading: false,
  currentBranch: MASTER_BRANCH,
  branches: [MASTER_BRANCH],
  pendingBranchSwitch: null,
  isSwitching: false,
});

export const branches: Slice<BranchesState> = {
  initial,
  cases: {
    // Nothing of the former session's branches survives: the list is master alone again and counts
    // as not loaded. The session's own branch becomes the current one at once, so until the
    // branches are received it may be missing from the list.
    [INITIALIZE_TRAINING_SESSION]: (_, { trainingSessionState }: SessionStart) => {
      const state = initial();
      return { ...state, currentBranch: trainingSessionState.trainingSession?.branch ?? state.currentBranch };
    },
    [RESET_TRAINING_STATE]: initial,
    [Type.REQUEST_BRANCHES]: state => ({ ...state, isLoading: true }),
    // Master is put in front here: received [a, b] gives [master, a, b]. The current branch is not
    // touched.
    [Type.RECEIVE_BRANCHES]: (state, action: ActionOf<typeof receiveBranches>) => ({
      ...state,
      initialBranchLoadCompleted: true,
      isLoading: false,
      branches: [MASTER_BRANCH, ...action.branches],
    }),
    // The new branch goes in right behind master, so [master, a] becomes [master, new, a].
    // `toSpliced` returns a copy, which leaves the former state's array as it was.
    [Type.SAVE_NEW_BRANCH_AND_SWITCH]: (state, { newBranch }: ActionWith<{ newBranch: Branch }>) => ({
      ...state,
      branches: state.branches.toSpliced(1, 0, newBranch),
      currentBranch: newBranch,
      pendingBranchSwitch: null,
    }),
    // Also clears the pending switch, since a confirmed one is settled by this. The list stays,
    // and `isSwitching` has its own actions.
    [Type.SWITCH_BRANCH]: (state, { branch }: ActionWith<{ branch: Branch }>) => ({
      ...state,
      currentBranch: branch,
      pendingBranchSwitch: null,
    }),
    // Only parks the branch; the session stays on `currentBranch` for now.
    [Type.SWITCH_BRANCH_WITH_WARNING]: (state, { branch }: ActionOf<typeof switchBranchWithWarning>) => ({
      ...state,
      pendingBranchSwitch: branch,
    }),
    [Type.CANCEL_SWITCH_BRANCH]: state => ({ ...state, pendingBranchSwitch: null }),
    [Type.BRANCH_SWITCH_START]: state => ({ ...state, isSwitching: true }),
    [Type.BRANCH_SWITCH_COMPLETE]: state => ({ ...state, isSwitching: false }),
  },
};
