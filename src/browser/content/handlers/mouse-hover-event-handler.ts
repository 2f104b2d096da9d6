import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray } from '../../../model/page/dom/index.ts';
import { RECEIVE_HOVER, REMOVE_HOVER } from '../../../trainer/store/apis/hovers.ts';
import { isCapturingHovers } from '../../../trainer/store/apis/listening.ts';
import { adjustTarget, getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { createRecordEventMessage, sendPending, timeStampOf } from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** The way that the pointer takes over the page, for menus that open under it. */
export class MouseHoverEventHandler extends ContentEventHandler {
  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('mouseover', 'Mouse Hover Event Handler', store, selectorCache);
  }

  override handle(event: Event): void {
    if (!this.isCapturing()) return;
    const { path, target } = adjustTarget(event.target, getEventPath(event));
    if (!path || !target || this.isOutsideWalkthrough(target)) return;
    const xPath = createXpathFromPathArray(path);
    const { hoverXpathToIndex } = this.store.getState().hover;
    if (Object.hasOwn(hoverXpathToIndex, xPath)) {
      this.store.dispatch({ type: REMOVE_HOVER, hoverIndex: hoverXpathToIndex[xPath] });
      return;
    }
    const context = timeStampOf(event);
    const cache = this.getSelectorCache();
    const eventMessage = createRecordEventMessage(target, 'record', 'hover', xPath, context, cache);
    this.store.dispatch({ type: RECEIVE_HOVER, eventMessage: { ...eventMessage, context } });
  }

  /** The way so far becomes steps, ahead of what is recorded next. */
  recordHovers(): void {
    if (!this.isCapturing()) return;
    sendPending();
    this.store.dispatch({ type: 'B_RECORD_HOVERS' });
  }

  private isCapturing(): boolean {
    return isCapturingHovers(this.store.getState()) && this.isListening();
  }
}
