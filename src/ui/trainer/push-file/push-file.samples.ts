/*
 * Sample states of the push-file form: an edited step with two files, and the path for creating a
 * new step.
 */
import { getPushFileCreatePath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';
import { mobileFlow } from '../mobile-steps/sample-steps.ts';

/**
 * The second path lies outside the default Download folder, so the sample also covers a path that
 * was changed by hand.
 */
const files = [
  { file: { id: 'f1', name: 'receipt.pdf' }, path: '/sdcard/Download/receipt.pdf' },
  { file: { id: 'f2', name: 'photo.png' }, path: '/sdcard/Pictures/photo.png' },
];

export default {
  edited: { Files: mobileFlow('PushFile', { files }) },
  created: { New: () => [trainerNavigation(getPushFileCreatePath())] },
} satisfies FormSamples;
