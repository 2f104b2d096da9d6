import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXPathFromElement } from '../../../model/page/dom/index.ts';
import type { PressPlace } from '../../../model/page/index.ts';
import type { ContentStore } from '../content-store.ts';
import { heldKeysOf } from '../held-keys.ts';
import { isOwnElement } from '../own-elements.ts';
import { placeInBox } from '../press-place.ts';
import {
  createRecordEventMessage,
  type RecordMessage,
  sendAtOnce,
  timeStampOf,
} from '../records/record-message.ts';
import type { MouseHoverEventHandler } from './mouse-hover-event-handler.ts';
import { PendingEventHandler } from './pending-event-handler.ts';

/** Pages wait a moment before they close what somebody has left. */
const closingMs = 400;
const shortestDragPixels = 8;

/**
 * A press on the bare page, beside everything in it. People close menus with it and leave fields; it is a step when the
 * page changes, and else nothing that anybody would miss.
 */
export class PressBesideHandler extends PendingEventHandler {
  private press: { start: PointerEvent; message: RecordMessage; release?: PressPlace } | undefined;
  private hasChanged = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly observer = new MutationObserver(changes => this.note(changes));

  constructor(
    private readonly hovers: MouseHoverEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super('pointerdown', 'Press Beside Handler', store, selectorCache);
    this.listenTo('pointerup', event => this.handleRelease(event));
    // The browser closes its own popovers without a change of the document.
    this.listenTo('toggle', () => {
      this.hasChanged = true;
    });
  }

  override handle(given: Event): void {
    this.flush();
    const event = given as PointerEvent;
    if (!event.isTrusted || event.button !== 0 || !isOnBarePage(event)) return;
    if (!this.isListening() || this.isOutsideWalkthrough(document.body)) return;
    const xPath = createXPathFromElement(document.body);
    this.hovers.recordHovers(xPath);
    const cache = this.getSelectorCache();
    const time = timeStampOf(event);
    const message = createRecordEventMessage(document.body, 'record', 'click', xPath, time, cache);
    this.press = { start: event, message: { ...message, ...heldKeysOf(event), place: placeOnPage(event) } };
    this.hasChanged = false;
    this.observer.observe(document, { attributes: true, childList: true, subtree: true });
  }

  private handleRelease(event: PointerEvent): void {
    const { press } = this;
    if (!press || !event.isTrusted) return;
    const { clientX, clientY } = press.start;
    const isDrag = Math.hypot(event.clientX - clientX, event.clientY - clientY) >= shortestDragPixels;
    if (isDrag) press.release = placeOnPage(event);
    this.timer = setTimeout(() => this.flush(), closingMs);
  }

  protected override flush(): void {
    const { press } = this;
    if (!press) return;
    clearTimeout(this.timer);
    this.note(this.observer.takeRecords());
    this.observer.disconnect();
    this.press = undefined;
    if (!this.hasChanged) return;
    const { message, release } = press;
    if (!release) {
      sendAtOnce(message);
      return;
    }
    // As a frame is drawn around several things, beginning where there is none.
    sendAtOnce({ ...message, listener: 'click_hold', isHtml5: false });
    sendAtOnce({ ...message, listener: 'release', isHtml5: false, place: release });
  }

  private note(changes: MutationRecord[]): void {
    this.hasChanged ||= changes.some(({ target }) => !(target instanceof Element && isOwnElement(target)));
  }
}

const placeOnPage = (event: MouseEvent): PressPlace =>
  placeInBox(document.body.getBoundingClientRect(), event);

/** The bars by which the page is scrolled lie on it, too. */
function isOnBarePage({ target, clientX, clientY }: MouseEvent): boolean {
  const { documentElement: page, body } = document;
  return target === page && body !== null && clientX < page.clientWidth && clientY < page.clientHeight;
}
