import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray } from '../../../model/page/dom/index.ts';
import { RECEIVE_HOVER, REMOVE_HOVER } from '../../../trainer/store/apis/hovers.ts';
import { isCapturingHovers } from '../../../trainer/store/apis/listening.ts';
import { adjustTarget, getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import {
  createRecordEventMessage,
  type RecordMessage,
  sendPending,
  sendRecordMessage,
  timeStampOf,
} from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

const nowhere = -1;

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
    const known = this.indexOf(xPath);
    // Past all elements the pointer is on no way to any.
    if (target === document.body) this.goBackTo(nowhere);
    else if (known !== undefined) this.goBackTo(known);
    if (target === document.body || known !== undefined) return;
    const context = timeStampOf(event);
    const cache = this.getSelectorCache();
    const eventMessage = createRecordEventMessage(target, 'record', 'hover', xPath, context, cache);
    this.store.dispatch({ type: RECEIVE_HOVER, eventMessage: { ...eventMessage, context } });
    // The next event may come before the main process has told of this one.
    const { hoverXpathToIndex: others } = this.store.getState().hover;
    this.store.setHoverXpathToIndexState({ ...others, [xPath]: Object.keys(others).length });
  }

  /**
   * The way so far becomes steps, ahead of what is recorded next. Whoever does something there is there anyway. `needed`:
   * without which the next step would be about something else.
   */
  recordHovers(destinationXPath?: string, needed?: RecordMessage): void {
    if (!this.isCapturing()) {
      if (needed) sendRecordMessage({ ...needed, isNeeded: true });
      return;
    }
    sendPending();
    const destination = this.indexOf(destinationXPath ?? '');
    if (destination !== undefined) this.goBackTo(destination - 1);
    this.store.dispatch({ type: 'B_RECORD_HOVERS' });
  }

  private indexOf(xPath: string): number | undefined {
    const { hoverXpathToIndex } = this.store.getState().hover;
    return Object.hasOwn(hoverXpathToIndex, xPath) ? hoverXpathToIndex[xPath] : undefined;
  }

  private goBackTo(hoverIndex: number): void {
    this.store.dispatch({ type: REMOVE_HOVER, hoverIndex });
  }

  private isCapturing(): boolean {
    return isCapturingHovers(this.store.getState()) && this.isListening();
  }
}
