import { getWaitCreationPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  edited: { 'One and a half seconds': 'wait(1500)' },
  created: { New: () => [trainerNavigation(getWaitCreationPath())] },
} satisfies FormSamples;
