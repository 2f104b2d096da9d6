import type { Slice } from '../slice.ts';

export interface Branch {
  name: string;
  [field: string]: unknown;
}

export const MASTER_BRANCH: Branch = { name: 'master' };

export interface BranchesState {
  initialBranchLoadCompleted: boolean;
  isLoading: boolean;
  currentBranch: Branch;
  /** Master comes first. */
  branches: Branch[];
  /** Waits for the user's confirmation. */
  pendingBranchSwitch: Branch | null;
}

export const branches: Slice<BranchesState> = {
  initial: () => ({
    initialBranchLoadCompleted: false,
    isLoading: false,
    currentBranch: MASTER_BRANCH,
    branches: [MASTER_BRANCH],
    pendingBranchSwitch: null,
  }),
  cases: {},
};
