/*
 * Keeps the workspace account, which each RECEIVE_ACCOUNT replaces as a whole, without merging.
 */
import type { ActionOf } from '../action.ts';
import type { receiveAccount } from '../requests/workspace-data.ts';
import type { Slice } from '../slice.ts';

export interface AccountFeature {
  id?: string;
  [field: string]: unknown;
}

/** The workspace account, as the service gives it. */
export interface WorkspaceAccount {
  id?: string;
  name?: string;
  effective_features?: AccountFeature[];
  [field: string]: unknown;
}

export interface BillingState {
  account: WorkspaceAccount;
}

export const RECEIVE_ACCOUNT = 'RECEIVE_ACCOUNT';

export const billing: Slice<BillingState> = {
  // The empty feature list lets readers go through it before an account has come; a received
  // account may lack the list.
  initial: () => ({ account: { effective_features: [] } }),
  cases: {
    [RECEIVE_ACCOUNT]: (state, { account }: ActionOf<typeof receiveAccount>) => ({ ...state, account }),
  },
};
