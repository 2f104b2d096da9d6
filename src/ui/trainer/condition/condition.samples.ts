import {
  getConditionalElseIfCreationPath,
  getConditionalIfCreationPath,
  trainerNavigation,
} from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  created: {
    IF: () => [trainerNavigation(getConditionalIfCreationPath())],
    'ELSE IF': () => [trainerNavigation(getConditionalElseIfCreationPath())],
  },
} satisfies FormSamples;
