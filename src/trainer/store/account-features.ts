import type { AccountFeature, BillingState } from './slices/billing.ts';

/** What the workspace's account may use. */
export const getEffectiveAccountFeatures = ({ account }: BillingState): AccountFeature[] =>
  account?.effective_features ?? [];

export const isFeaturePresentInAccount = (billing: BillingState, featureId: string): boolean =>
  getEffectiveAccountFeatures(billing).some(feature => feature.id === featureId);
