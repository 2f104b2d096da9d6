/*
 * Checks that testing a prompt stores the found box as shares of the screenshot, and that the box
 * goes once the timer has run while the outcome stays. The service client is mocked; the store is
 * a real one.
 */
import { PNG } from 'pngjs';
import { expect, test, vi } from 'vitest';
import { createTrainerStore } from '../../../trainer/store/create-store.ts';
import { testFindPromptForVisualSelection } from './find-prompts.ts';

const findElementImage = vi.fn();
vi.mock('../../../shell/http/service-client.ts', () => ({
  getCurrentApiClient: () => ({ api: { visualFinds: { findElementImage } } }),
}));

test('the place that the service finds is marked on the screen for a while', async () => {
  vi.useFakeTimers();
  const screenshot = PNG.sync.write(new PNG({ width: 100, height: 200 })).toString('base64');
  const store = createTrainerStore([]);
  const result = () => store.getState().training.visualSelection.testResult;
  findElementImage.mockResolvedValueOnce({
    found: true,
    bounding_box: { x: 20, y: 50, width: 10, height: 40 },
  });
  await store.dispatch(testFindPromptForVisualSelection(screenshot, 'Basket') as never);
  // The screenshot is 100 by 200 pixels, so x 20 becomes 0.2 and y 50 becomes 0.25.
  expect(result()).toEqual({
    findPrompt: 'Basket',
    found: true,
    area: { xPercent: 0.2, yPercent: 0.25, widthPercent: 0.1, heightPercent: 0.2 },
  });
  vi.runAllTimers();
  expect(result()).toEqual({ findPrompt: 'Basket', found: true });
  vi.useRealTimers();
});
