import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXPathFromElement,
  createXpathFromPathArray,
  elementsAtPoint,
  membersOf,
} from '../../../model/page/dom/index.ts';
import type { PressPlace } from '../../../model/page/index.ts';
import type { ReleaseElsewhere } from '../../../trainer/store/apis/content-actions.ts';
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
  /** Of the window's corner on the screen, known once the pointer has been there. */
  private corner: { x: number; y: number } | undefined;
  private over: { target: Element; message: RecordMessage; place: PressPlace } | undefined;

  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('pointerup', 'Release From Frame Handler', store, selectorCache);
    this.listenTo('pointerdown', () => {
      this.isFromHere = true;
      this.forget();
    });
    // Also of a frame in it.
    this.listenTo('pointerover', ({ screenX, screenY, clientX, clientY }) => {
      this.corner = { x: screenX - clientX, y: screenY - clientY };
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
    const screen = { x: event.screenX, y: event.screenY };
    this.tell({ ...message, sourceEventTimeStamp: timeStampOf(event) }, place, screen);
  }

  /** Of what was pressed in a frame that has kept the pointer: the page may have answered it by now. */
  take({ screen, at }: ReleaseElsewhere): void {
    const { corner } = this;
    if (!corner || !this.isListening()) return;
    const place = { clientX: screen.x - corner.x, clientY: screen.y - corner.y };
    const [target] = elementsAtPoint(place.clientX, place.clientY);
    if (!target || membersOf(target).matches('iframe, frame, html')) return;
    const [xPath, cache] = [createXPathFromElement(target), this.getSelectorCache()];
    const message = createRecordEventMessage(target, 'record', 'release', xPath, at, cache);
    this.tell(message, placeInBox(membersOf(target).getBoundingClientRect(), place), screen);
  }

  private tell(
    message: RecordMessage,
    place: PressPlace | undefined,
    screen: ReleaseElsewhere['screen'],
  ): void {
    sendRecordMessage({ ...message, place, isHtml5: false, isFromOtherFrame: true, screen });
  }
}
