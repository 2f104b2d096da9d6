import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXPathFromElement, isIdle, membersOf } from '../../../model/page/dom/index.ts';
import type { PressPlace } from '../../../model/page/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { heldKeysOf } from '../held-keys.ts';
import { PageChange } from '../page-change.ts';
import { PressEffect } from '../press-effect.ts';
import { placeInBox } from '../press-place.ts';
import { pressedElement } from '../pressed-element.ts';
import {
  createRecordEventMessage,
  type RecordMessage,
  sendAtOnce,
  timeStampOf,
} from '../records/record-message.ts';
import { isOnScrollBar } from '../scroll-bars.ts';
import type { MouseHoverEventHandler } from './mouse-hover-event-handler.ts';
import { PendingEventHandler } from './pending-event-handler.ts';
import { shortestDragPixels } from './press-event-handler.ts';

/** Pages wait a moment before they close what somebody has left. */
const closingMs = 400;

/** On something that nobody presses: it becomes a click there, unless it only closes something else. */
interface PressOnText {
  start: PointerEvent;
  place: PressPlace;
  effect: PressEffect;
  recordClick?: () => void;
}

/**
 * A press on the bare page, beside everything in it. People close menus with it and leave fields; it is a step when the
 * page changes, and else nothing that anybody would miss.
 */
export class PressBesideHandler extends PendingEventHandler {
  private press:
    | { start: PointerEvent; message: RecordMessage; change: PageChange; release?: PressPlace }
    | undefined;
  private onText: PressOnText | undefined;
  private hasToggled = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly hovers: MouseHoverEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super('pointerdown', 'Press Beside Handler', store, selectorCache);
    this.listenTo('pointerup', event => this.handleRelease(event));
    for (const type of ['change', 'blur'] as const)
      this.listenTo(type, event => this.onText?.effect.leaveField(getEventPath(event)[0]));
    // The browser drags selected text, links and images away.
    this.listenTo('pointercancel', () => this.endPressOnText());
    this.listenTo('beforeunload', () => this.endPressOnText(true));
    // The browser closes its own popovers without a change of the document.
    this.listenTo('toggle', () => {
      this.hasToggled = true;
    });
  }

  override handle(given: Event): void {
    this.flush();
    this.endPressOnText();
    const event = given as PointerEvent;
    if (!event.isTrusted || event.button !== 0) return;
    if (!this.isListening() || this.isOutsideWalkthrough(document.body)) return;
    if (!isOnBarePage(event)) {
      this.watchPressOnText(event);
      return;
    }
    this.hovers.recordHovers(createXPathFromElement(document.body));
    const message = this.describe(event, placeOnPage(event));
    this.press = { start: event, message, change: new PageChange() };
    this.hasToggled = false;
  }

  private describe(event: PointerEvent, place: PressPlace): RecordMessage {
    const { body } = document;
    const [xPath, cache] = [createXPathFromElement(body), this.getSelectorCache()];
    const message = createRecordEventMessage(body, 'record', 'click', xPath, timeStampOf(event), cache);
    return { ...message, ...heldKeysOf(event), place };
  }

  private watchPressOnText(event: PointerEvent): void {
    const { target } = pressedElement(event);
    if (isOnScrollBar(event) || !target || Object.keys(heldKeysOf(event)).length || !isIdle(target)) return;
    this.onText = { start: event, place: placeOnPage(event), effect: new PressEffect(target) };
    this.onText.effect.tell();
  }

  /** Records the click as soon as it is known for one, and else a press beside everything. */
  recordUnlessBeside(recordClick: () => void): void {
    const { onText } = this;
    if (!onText) {
      recordClick();
      return;
    }
    onText.recordClick = recordClick;
    this.timer = setTimeout(() => {
      if (onText.effect.hasReaction()) this.flush();
      else this.timer = setTimeout(() => this.flush(), closingMs);
    });
  }

  private endPressOnText(isLeaving = false): void {
    const { onText } = this;
    if (!onText) return;
    clearTimeout(this.timer);
    this.onText = undefined;
    const { effect, recordClick, start, place } = onText;
    // A drag, or a text that was selected, is no click.
    const isBeside = recordClick && !isLeaving && effect.isBeside();
    effect.end();
    if (isBeside) sendAtOnce(this.describe(start, place));
    else recordClick?.();
  }

  private handleRelease(event: PointerEvent): void {
    const { press, onText } = this;
    onText?.effect.tell();
    // Nobody asks for the effect of what is no click by then.
    setTimeout(() => this.onText === onText && !onText?.recordClick && this.endPressOnText());
    if (!press || !event.isTrusted) return;
    const { clientX, clientY } = press.start;
    const isDrag = Math.hypot(event.clientX - clientX, event.clientY - clientY) >= shortestDragPixels;
    if (isDrag) press.release = placeOnPage(event);
    this.timer = setTimeout(() => this.flush(), closingMs);
  }

  override unregister(): void {
    super.unregister();
    this.endPressOnText();
  }

  protected override flush(): void {
    if (this.onText?.recordClick) this.endPressOnText();
    const { press } = this;
    if (!press) return;
    clearTimeout(this.timer);
    this.press = undefined;
    const { message, release, change } = press;
    if (!change.end() && !this.hasToggled && !isEditor(document.body)) return;
    if (!release) {
      sendAtOnce(message);
      return;
    }
    // As a frame is drawn around several things, beginning where there is none.
    sendAtOnce({ ...message, listener: 'click_hold', isHtml5: false });
    sendAtOnce({ ...message, listener: 'release', isHtml5: false, place: release });
  }
}

/** Below its last line lies the bare page, and a press there brings the caret. */
const isEditor = (body: HTMLElement): boolean => membersOf(body).isContentEditable;

const placeOnPage = (event: MouseEvent): PressPlace =>
  placeInBox(document.body.getBoundingClientRect(), event);

/** The bars by which the page is scrolled lie on it, too. */
function isOnBarePage({ target, clientX, clientY }: MouseEvent): boolean {
  const { documentElement: page, body } = document;
  return target === page && body !== null && clientX < page.clientWidth && clientY < page.clientHeight;
}
