import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import { shouldListenForTrainedStep } from '../../../trainer/store/apis/listening.ts';
import type { ContentStore } from '../content-store.ts';
import { sendPending } from '../records/record-message.ts';
import { sendToMain } from '../send-to-main.ts';
import { safely } from './content-event-handler.ts';

/** The browser's own Back and Forward. What the page does with its history follows from other steps. */
export class HistoryHandler {
  private readonly listener = safely((event: NavigateEvent) => this.handle(event));

  constructor(private readonly store: ContentStore) {}

  register(): void {
    navigation.addEventListener('navigate', this.listener);
  }
  unregister(): void {
    navigation.removeEventListener('navigate', this.listener);
  }

  private handle({ navigationType, userInitiated, destination, timeStamp }: NavigateEvent): void {
    const state = this.store.getState();
    const isByBrowser = navigationType === 'traverse' && userInitiated;
    if (!isByBrowser || !shouldListenForTrainedStep(state) || state.walkthrough.isInProgress) return;
    sendPending();
    const pages = destination.index - (navigation.currentEntry?.index ?? 0);
    // A step goes one page far, and in the whole window.
    if (Math.abs(pages) !== 1 || window !== window.parent) {
      sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'history' });
      return;
    }
    sendToMain({
      action: ContentToMainAction.RECORD,
      listener: 'navigation',
      type: pages < 0 ? 'back' : 'forward',
      sourceEventTimeStamp: performance.timeOrigin + timeStamp,
    });
  }
}
