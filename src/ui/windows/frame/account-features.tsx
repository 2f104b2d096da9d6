/*
 * Hands the features of a workspace's account down through a React context, so that components
 * inside can ask for one by its id. The features are worked out from the billing state in the
 * store. Where that state has no account yet, one is requested for the workspace and dispatched to
 * the store.
 */
import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { getEffectiveAccountFeatures } from '../../../trainer/store/account-features.ts';
import { receiveAccount } from '../../../trainer/store/requests/workspace-data.ts';
import type { WorkspaceAccount } from '../../../trainer/store/slices/billing.ts';
import { useGetApiWrapper, useWrappedApiCall } from '../../shell/api-wrapper.ts';
import { useAppDispatch, useAppSelector } from '../../shell/use-store.ts';

/** Flows of their own inside an API test, and shared ones. */
export const API_TEST_FLOWS = 'api_test_flows';

/**
 * Outside a provider the list is empty, so `useAccountFeature` answers false for each id.
 */
const AccountFeatures = createContext<readonly { id?: string }[]>([]);
AccountFeatures.displayName = 'AccountFeatures';

interface AccountFeaturesProviderProps {
  workspaceId: string | undefined;
  children: ReactNode;
}

/** Tells everything inside what the workspace's account may use. */
export function AccountFeaturesProvider({ workspaceId, children }: AccountFeaturesProviderProps) {
  const billing = useAppSelector(state => state.billing);
  // Hooks must run on each render, so the condition sits in the argument: once the store has an
  // account, the hook is called without an id.
  useAccount(billing.account?.id ? undefined : workspaceId);
  return <AccountFeatures value={getEffectiveAccountFeatures(billing)}>{children}</AccountFeatures>;
}

export const useAccountFeature = (featureId: string): boolean =>
  useContext(AccountFeatures).some(({ id }) => id === featureId);

/** Until somebody has trained a test, the store has no account. */
function useAccount(workspaceId: string | undefined): void {
  const dispatch = useAppDispatch();
  const getApi = useGetApiWrapper();
  const query = useWrappedApiCall(async () => (await getApi()).organizations.getAccountByWorkspaceId);
  const { value: account } = query(workspaceId);
  useEffect(() => {
    if (account) dispatch(receiveAccount(account as WorkspaceAccount));
  }, [dispatch, account]);
}
