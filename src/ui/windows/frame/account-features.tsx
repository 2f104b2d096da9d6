import { createContext, type ReactNode, useContext } from 'react';
import { getEffectiveAccountFeatures } from '../../../trainer/store/account-features.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';

/** Flows of their own inside an API test, and shared ones. */
export const API_TEST_FLOWS = 'api_test_flows';

const AccountFeatures = createContext<readonly { id?: string }[]>([]);
AccountFeatures.displayName = 'AccountFeatures';

/** Tells everything inside what the workspace's account may use. */
export function AccountFeaturesProvider({ children }: { children: ReactNode }) {
  const features = getEffectiveAccountFeatures(useAppSelector(({ billing }) => billing));
  return <AccountFeatures value={features}>{children}</AccountFeatures>;
}

export const useAccountFeature = (featureId: string): boolean =>
  useContext(AccountFeatures).some(({ id }) => id === featureId);
