import type { Page } from '../../execution/contract.ts';
import { createWalkthroughStateUpdateMessage } from '../../trainer/store/apis/reducer-updates.ts';
import { getState } from '../../trainer/store/store.ts';
import { razarevoTrainingContext } from '../pages/current-context.ts';

const documentMs = 30_000;

/** Before its guide agent says anything, our script in the page has to know of the tour: it passes the messages on. */
export async function preparePage(page: Page): Promise<void> {
  const { frameContextTracker: tracker } = razarevoTrainingContext();
  const frame = page.mainFrame();
  await tracker.waitUntilReady(frame, documentMs);
  await tracker.waitUntilInitialized(frame);
  await tracker.executeCodeInFrame(
    frame,
    (_engine, message) => window.__vorn!.CoreTrainerApis.trainerEventChannel.emitEvent(message),
    createWalkthroughStateUpdateMessage(getState().walkthrough),
  );
}
