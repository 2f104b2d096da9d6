import type { Flow } from '../../../model/steps/index.ts';
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import { RECEIVE_ACCOUNT } from '../../../trainer/store/slices/billing.ts';

/**
 * Beside each form stands a file `*.samples.ts` that exports these: the gallery shows them, and the checks of all
 * forms open them in both languages.
 */
export interface FormSamples {
  /** Lines of script, or flows. Each comes out of its form as it went in, when it is saved without a change. */
  edited?: Readonly<Record<string, string | Flow>>;
  /** What opens the form of a new step, and what the page or the user does then. */
  created?: Readonly<Record<string, () => readonly (StoreAction | Thunk<unknown>)[]>>;
}

const files = import.meta.glob<FormSamples>('../**/*.samples.ts', { eager: true, import: 'default' });

/** By the name of the form. */
export const formSamples: Readonly<Record<string, FormSamples>> = Object.fromEntries(
  Object.entries(files).map(([path, samples]) => [/([^/]+)\.samples\.ts$/.exec(path)![1]!, samples]),
);

/** Samples are shown in a workspace that may do everything. */
export const fullAccount: StoreAction = {
  type: RECEIVE_ACCOUNT,
  account: {
    effective_features: [
      'mailbox',
      'accessibility_checks',
      'pdf_steps',
      'ai_assertion_steps',
      'generative_ai',
    ].map(id => ({ id })),
  },
};
