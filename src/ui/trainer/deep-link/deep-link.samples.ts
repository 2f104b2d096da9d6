/*
 * Sample states for the deep link form: one existing step with both fields filled, and an empty
 * form reached through its create path.
 */
import { getDeepLinkCreatePath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';
import { mobileFlow } from '../mobile-steps/sample-steps.ts';

export default {
  edited: {
    Link: mobileFlow('OpenLink', { url: 'invoices://invoice/12', packageName: 'com.example.invoices' }),
  },
  created: { New: () => [trainerNavigation(getDeepLinkCreatePath())] },
} satisfies FormSamples;
