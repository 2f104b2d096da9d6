import { addEnterAuthCodeStep } from '../../../trainer/store/actions/auth-codes.ts';
import { setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { updateTrainingSession } from '../../../trainer/store/slices/training.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const withCodes = updateTrainingSession({ credentials: { type: 'basic_with_totp' } });
const heading = { type: 'find_one', selector: { selector_type: 'element', tag_name: 'h1', uuid: 'h1' } };

export default {
  created: {
    'No codes': () => [addEnterAuthCodeStep(false)],
    'Field to pick': () => [withCodes, addEnterAuthCodeStep(true)],
    'No text field': () => [
      withCodes,
      addEnterAuthCodeStep(true),
      setSelectionTarget({ findDescriptor: heading }),
    ],
  },
} satisfies FormSamples;
