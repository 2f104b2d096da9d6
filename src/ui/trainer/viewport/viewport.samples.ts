import { getViewportCreationPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  edited: {
    'Width and height': 'set_viewport({ size : { width : 1280, height : 720 } })',
    'Only a width': 'set_viewport({ size : { width : 390 } })',
    'Only a height': 'set_viewport({ size : { height : 844 } })',
  },
  created: { New: () => [trainerNavigation(getViewportCreationPath())] },
} satisfies FormSamples;
