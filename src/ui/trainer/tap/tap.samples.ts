import { getTapCreatePath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';
import { mobileFlow, sampleFind } from '../mobile-steps/sample-steps.ts';

const point = { coordinatesWithinElement: { xPercent: 0.333, yPercent: 0.5 } };
const described = {
  findType: 'find_one',
  findTarget: { selector: { android: {}, find_prompt: 'The green button' } },
};

export default {
  edited: {
    Element: mobileFlow('Tap', { type: 'long', ...point, find: sampleFind('Log in') }),
    Looks: mobileFlow('Tap', { type: 'tap', ...point, find: described }),
  },
  created: { New: () => [trainerNavigation(getTapCreatePath())] },
} satisfies FormSamples;
