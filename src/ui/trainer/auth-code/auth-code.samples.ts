import { addEnterAuthCodeStep } from '../../../trainer/store/actions/auth-codes.ts';
import { updateTrainingSession } from '../../../trainer/store/slices/training.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const withCodes = updateTrainingSession({ credentials: { type: 'basic_with_totp' } });

export default {
  created: {
    'No codes': () => [addEnterAuthCodeStep(false)],
    'Field to pick': () => [withCodes, addEnterAuthCodeStep(true)],
  },
} satisfies FormSamples;
