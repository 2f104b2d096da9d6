import type { FormSamples } from '../forms/form-samples.ts';
import { mobileFlow } from '../mobile-steps/sample-steps.ts';

export default {
  edited: { Landscape: mobileFlow('SetOrientation', { orientation: 'LANDSCAPE' }) },
} satisfies FormSamples;
