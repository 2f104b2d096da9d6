/*
 * Gives the scroll form's samples: one edited step for each of the three kinds of scroll, and the
 * navigation to a new one.
 */
import { getScrollCreatePath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';
import { mobileFlow, sampleFind } from '../mobile-steps/sample-steps.ts';

/**
 * The finger goes up by 0.6 of the height and sideways by just 0.005, which moves the content on,
 * hence the direction down.
 */
const coordinates = { from: { xPercent: 0.5, yPercent: 0.8 }, to: { xPercent: 0.505, yPercent: 0.2 } };

export default {
  edited: {
    Screen: mobileFlow('Scroll', {
      scrollType: 'scroll_device_screen',
      scrollDirection: 'down',
      coordinates,
    }),
    'To an element': mobileFlow('Scroll', {
      scrollType: 'scroll_to_element',
      scrollDirection: 'down',
      targetElementDescriptor: sampleFind('Old Mill Theatre'),
      maxScrollAttempts: 5,
    }),
    'In an element': mobileFlow('Scroll', {
      scrollType: 'scroll_within_element',
      scrollDirection: 'left',
      find: sampleFind('Pictures'),
    }),
  },
  created: { New: () => [trainerNavigation(getScrollCreatePath())] },
} satisfies FormSamples;
