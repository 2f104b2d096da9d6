/*
 * Opens the generated steps form as a new one, by navigating to its creation path.
 */
import { getFormCreationPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  created: { New: () => [trainerNavigation(getFormCreationPath('generated-steps'))] },
} satisfies FormSamples;
