import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray, membersOf } from '../../../model/page/dom/index.ts';
import type { PressPlace } from '../../../model/page/index.ts';
import { adjustTarget, getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { PageBefore } from '../page-before.ts';
import { placeInBox } from '../press-place.ts';
import {
  createRecordEventMessage,
  type RecordMessage,
  sendRecordMessage,
  timeStampOf,
} from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/**
 * What is pressed in one frame and let go in another, as a handle that floats over the sheet of a page builder: that one
 * hears only of the press, and this one only of the rest.
 */
export class ReleaseFromFrameHandler extends ContentEventHandler {
  private isFromHere = false;
  private before: PageBefore | undefined;
  private over: { target: Element; message: RecordMessage; place: PressPlace } | undefined;

  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('pointerup', 'Release From Frame Handler', store, selectorCache);
    this.listenTo('pointerdown', () => {
      this.isFromHere = true;
      this.forget();
    });
    this.listenTo('pointermove', event => {
      if (!event.buttons) this.isFromHere = false;
      else if (!this.isFromHere && this.isListening()) this.come(event);
    });
  }

  override unregister(): void {
    super.unregister();
    this.forget();
  }

  private forget(): void {
    this.before?.forget();
    this.before = undefined;
    this.over = undefined;
  }

  /** Pages make room for what is dragged: what counts is what lies there without it. */
  private come(event: PointerEvent): void {
    const { path, target } = adjustTarget(event.target, getEventPath(event));
    if (!path || !target || this.isOutsideWalkthrough(target)) return;
    this.before ??= new PageBefore(target);
    const { before } = this;
    if (!before.has(target)) return;
    const place = placeInBox(membersOf(target).getBoundingClientRect(), event);
    if (this.over?.target === target) {
      this.over.place = place;
      return;
    }
    const xPath = createXpathFromPathArray(path);
    const [time, cache] = [timeStampOf(event), this.getSelectorCache()];
    const describe = () => createRecordEventMessage(target, 'record', 'release', xPath, time, cache);
    this.over = { target, message: before.readWithoutAdded(target, [], describe), place };
  }

  override handle(given: Event): void {
    const event = given as PointerEvent;
    const { isFromHere } = this;
    this.isFromHere = false;
    if (isFromHere || !event.isTrusted || !this.isListening()) return;
    this.come(event);
    const { message, place } = this.over ?? {};
    this.forget();
    if (!message) return;
    const released = {
      isHtml5: false,
      isFromOtherFrame: true,
      screen: { x: event.screenX, y: event.screenY },
    };
    sendRecordMessage({ ...message, sourceEventTimeStamp: timeStampOf(event), place, ...released });
  }
}
