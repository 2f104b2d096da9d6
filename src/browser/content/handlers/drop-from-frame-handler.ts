import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray, membersOf } from '../../../model/page/dom/index.ts';
import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import { adjustTarget, getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { placeInBox } from '../press-place.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { sendToMain } from '../send-to-main.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** What is dragged out of another frame, as from the palette of a page builder. That frame tells of the drag itself. */
export class DropFromFrameHandler extends ContentEventHandler {
  private isFromHere = false;
  /** When something has come from elsewhere that nobody has dropped here since. */
  private enteredAt: number | undefined;

  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('drop', 'Drop From Frame Handler', store, selectorCache);
    this.listenTo('dragstart', () => {
      this.isFromHere = true;
    });
    this.listenTo('dragend', () => {
      this.isFromHere = false;
    });
    this.listenTo('dragenter', event => {
      const isOfDesktop = event.dataTransfer?.types.includes('Files');
      if (!this.isFromHere && !isOfDesktop) this.enteredAt ??= timeStampOf(event);
    });
    this.listenTo('pointermove', () => this.tellOfRefusal());
  }

  /** The drag is over: unless it was recorded elsewhere, it has ended where this frame takes nothing. */
  private tellOfRefusal(): void {
    const sourceEventTimeStamp = this.enteredAt;
    this.enteredAt = undefined;
    if (!sourceEventTimeStamp || !this.isListening()) return;
    const action = ContentToMainAction.RECORD;
    sendToMain({ action, listener: 'drag-refused', isFromOtherFrame: true, sourceEventTimeStamp });
  }

  override handle(given: Event): void {
    const event = given as DragEvent;
    this.enteredAt = undefined;
    if (this.isFromHere || !event.isTrusted || !this.isListening() || event.dataTransfer?.files.length)
      return;
    const { path, target } = adjustTarget(event.target, getEventPath(event));
    if (!path || !target || this.isOutsideWalkthrough(target)) return;
    const xPath = createXpathFromPathArray(path);
    const cache = this.getSelectorCache();
    const message = createRecordEventMessage(target, 'record', 'release', xPath, timeStampOf(event), cache);
    const place = placeInBox(membersOf(target).getBoundingClientRect(), event);
    sendRecordMessage({ ...message, isHtml5: true, place, hasMoved: true, isFromOtherFrame: true });
  }
}
