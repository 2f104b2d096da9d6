/*
 * Tells which of the features that a step or control needs are absent from the workspace's
 * account, and words this for the user. The ids from getMissingFeatureIds go into one of the two
 * messages, which share the same way of listing names.
 */
import { MAILBOX, PDF_STEPS, type StepFeature } from '../../model/steps/index.ts';
import type { AccountFeature, BillingState } from './slices/billing.ts';

export const ACCESSIBILITY_CHECKS: StepFeature = { id: 'accessibility_checks' };
export const AI_ASSERTION_STEPS: StepFeature = { id: 'ai_assertion_steps' };
export const GENERATIVE_AI: StepFeature = { id: 'generative_ai' };

/**
 * Wording for the middle of a sentence, by feature id. An id without an entry still gets a
 * readable name in listed.
 */
const names: Readonly<Record<string, string>> = {
  [MAILBOX.id]: 'mailboxes',
  [PDF_STEPS.id]: 'PDF steps',
  [ACCESSIBILITY_CHECKS.id]: 'accessibility checks',
  [AI_ASSERTION_STEPS.id]: 'AI assertions',
  [GENERATIVE_AI.id]: 'generative AI',
};

/** What the workspace's account may use. */
export const getEffectiveAccountFeatures = ({ account }: BillingState): AccountFeature[] =>
  account?.effective_features ?? [];

export const isFeaturePresentInAccount = (billing: BillingState, featureId: string): boolean =>
  getEffectiveAccountFeatures(billing).some(feature => feature.id === featureId);

/**
 * Keeps the order of the needed ids, which is also their order in the message. Before the account
 * has arrived, every needed id counts as missing.
 */
export const getMissingFeatureIds = (billing: BillingState, needed: readonly string[]): string[] =>
  needed.filter(featureId => !isFeaturePresentInAccount(billing, featureId));

/** Why a control that needs the features is disabled. */
export const contactSupportMessage = (missingFeatureIds: readonly string[]): string =>
  `Your workspace does not include ${listed(missingFeatureIds)}. Contact support to get more.`;

/** Why the test cannot run. */
export const journeyRunDisabledMessage = (missingFeatureIds: readonly string[]): string =>
  `This test has steps that need ${listed(missingFeatureIds)}, which your workspace does not include. Contact support to run it.`;

/**
 * Two ids, 'ai_assertion_steps' and 'generative_ai', give "AI assertions and generative AI". An id
 * that names does not know has its underscores replaced: 'some_feature' becomes "some feature".
 */
const listed = (featureIds: readonly string[]): string =>
  new Intl.ListFormat('en').format(featureIds.map(id => names[id] ?? id.replaceAll('_', ' ')));
