import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXPathFromElement,
  createXpathFromPathArray,
  isFileInput,
  isPicker,
  membersOf,
} from '../../../model/page/dom/index.ts';
import { ContentToMainAction, type ReleaseElsewhere } from '../../../trainer/store/apis/content-actions.ts';
import { ClickSequence } from '../click-sequence.ts';
import type { ContentStore } from '../content-store.ts';
import { heldKeysOf } from '../held-keys.ts';
import type { HoverOpeners } from '../hover-openers.ts';
import { isDrawnText } from '../key-reader.ts';
import { isOwnElement } from '../own-elements.ts';
import { pressedElement } from '../pressed-element.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { isOnScrollBar } from '../scroll-bars.ts';
import { sendToMain } from '../send-to-main.ts';
import { safely } from './content-event-handler.ts';
import { DragEventHandler } from './drag-event-handler.ts';
import type { MouseHoverEventHandler } from './mouse-hover-event-handler.ts';
import { isEmbeddedPdf } from './pdf-handler.ts';
import type { PressBesideHandler } from './press-beside-handler.ts';
import { longestSlipMs, longestSlipPixels } from './press-event-handler.ts';

/** The left and the right one: no step does what the others do, such as going back. */
const recordedButtons = [0, 2];

/** What the browser's own controls do with a press is recorded as what comes of it: the choice, the value, the file. */
const controlsOfTheBrowser = 'select, option, optgroup';

/** Of another frame. */
const longestAnswerMs = 300;

/** Presses, and the drags that they become. */
export class MouseClickEventHandler extends DragEventHandler {
  private readonly clicks = new ClickSequence();
  private hasSeenPress = false;
  /** Of a link that opens in a tab of its own, unless the page keeps it from that and does something else. */
  private recordUnlessTab: (() => void) | undefined;

  constructor(
    mouseHoverEventHandler: MouseHoverEventHandler,
    private readonly pressesBeside: PressBesideHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
    openers?: HoverOpeners,
  ) {
    super(mouseHoverEventHandler, 'Mouse Click Event Handler', store, selectorCache, openers);
    this.resetPointerEventInfo();
    this.listenTo('pointerdown', event => this.handlePointerEvent(event));
    this.listenTo('mousedown', ({ detail }) => this.clicks.setCount(detail));
    this.listenTo('pointermove', event => this.handlePointerMoveEvent(event));
    this.listenTo('pointerup', event => this.handlePointerEvent(event));
    this.listenTo('click', event => this.handleClickEvent(event));
    this.listenTo('dragstart', event => this.handleDragStartEvent(event));
    // Lists make room as soon as the entry comes to another.
    for (const type of ['dragenter', 'dragover', 'drop'] as const)
      this.listenTo(type, event => this.handleDragOverEvent(event));
    this.listenTo('dragleave', event => this.handleDragLeaveEvent(event));
    this.listenTo('dragend', event => this.handleDragEndEvent(event));
    this.listenTo('beforeunload', () => this.handleLeave());
  }

  handlePointerEvent(event: PointerEvent): void {
    const isPress = event.type === 'pointerdown';
    if (isPress) {
      this.hasSeenPress = true;
      this.clicks.setCount(0);
    }
    if (!event.isTrusted) return;
    if (isPress) this.resetPointerEventInfo();
    if (!recordedButtons.includes(event.button) || !this.isListening()) return;
    if (isPress && isOnScrollBar(event)) return;
    const { path, target } = pressedElement(event);
    const counts = path && target && !this.shouldIgnoreClickOn(target) && !this.isOutsideWalkthrough(target);
    const xPath = counts ? createXpathFromPathArray(path) : undefined;
    if (!isPress) this.handleRelease(event, xPath);
    else if (xPath) this.storePointerDownInfo(event, target!, xPath);
  }

  /** A menu that closes with the press leaves the pointer over something else, or over nothing that counts. */
  private handleRelease(event: PointerEvent, xPath: string | undefined): void {
    const { target, xPath: pressed, sourceEventTimeStamp = 0 } = this.pointerDownInfo;
    if (!target) return;
    this.placeLocked(event);
    if (this.isLetGoOutside(event)) {
      this.tellOfReleaseOutside(event);
      return;
    }
    if (this.isValidPointerClickAndDrag(event)) {
      if (this.hasComeBack(event)) this.pointerUpInfo = { target };
      this.handleDragEndEvent(event);
      return;
    }
    if (this.isSelection(event)) {
      this.recordSelection(event);
      return;
    }
    const tookLong = timeStampOf(event) - sourceEventTimeStamp >= longestSlipMs;
    // What turns into something else at the press, as a cell into its editor, has been clicked all the same.
    // Many drawings are moved with the right button, and no step holds that.
    const isPulled = event.button === 2 && this.hasMovedFar(event, longestSlipPixels);
    const isClick = !isPulled && (xPath === pressed || !tookLong || !this.hasMovedFar(event));
    if (isClick) this.recordClickStep(event);
    this.resetPointerEventInfo();
  }

  /** Out of the frame that keeps the pointer, and nothing in it has gone along, as the handle of a slider does. */
  private isLetGoOutside(event: PointerEvent): boolean {
    const { clientX: x, clientY: y } = event;
    const isOutside = x < 0 || y < 0 || x >= innerWidth || y >= innerHeight;
    if (window === parent || !isOutside || document.pointerLockElement) return false;
    return this.isValidPointerClickAndDrag(event) && this.pointerDownInfo.entry?.hasMoved() === false;
  }

  /** The frame where that was says what is there. Beside the page there is none. */
  private tellOfReleaseOutside(event: PointerEvent): void {
    const { press } = this.pointerDownInfo;
    const screen = { x: event.screenX, y: event.screenY };
    const release = { listener: 'released-outside', screen, sourceEventTimeStamp: timeStampOf(event) };
    sendToMain({ action: ContentToMainAction.RECORD, ...release });
    const endHere = safely(() => {
      if (this.pointerDownInfo.press === press) this.handleDragEndEvent(event);
    });
    setTimeout(endHere, longestAnswerMs);
  }

  /** In a frame that the pointer has gone to, or that has come up under it: what was pressed may have closed with the press. */
  endElsewhere({ screen, at }: ReleaseElsewhere): void {
    const { press, target } = this.pointerDownInfo;
    if (!press || !target || !this.isListening()) return;
    const way = Math.hypot(screen.x - press.screenX, screen.y - press.screenY);
    if (way < this.slipPixels(at)) this.recordClickStep(press);
    else if (press.button === 0) this.recordHold(false, { isToOtherFrame: true });
    this.resetPointerEventInfo();
  }

  /** Some pages lead on as soon as something is pressed. The release is for the next one. */
  private handleLeave(): void {
    const { press } = this.pointerDownInfo;
    if (press && !this.pointerUpInfo.target) this.recordClickStep(press);
    this.clicks.sendSecond();
    this.resetPointerEventInfo();
  }

  /** Of the pressed element, whatever the pointer is over by now. */
  recordClickStep(event: MouseEvent): void {
    const { target, xPath, sourceEventTimeStamp, message, holdPlace, way, entryMessage } =
      this.pointerDownInfo;
    const missing = Object.entries({ target, xpath: xPath, sourceEventTimeStamp }).find(
      ([, value]) => !value,
    );
    if (missing || !message) {
      throw new Error(`No ${missing?.[0] ?? 'message'} from pointer down event to use in event creation`);
    }
    this.mouseHoverEventHandler.recordHovers(xPath, entryMessage);
    const drawnPlace = isDrawnText(target!) && { place: holdPlace };
    const pressed = { ...drawnPlace, ...message, ...heldKeysOf(event) };
    if (event.button === 2) {
      this.clicks.end();
      sendRecordMessage({ ...pressed, listener: 'right-click' });
      return;
    }
    const held = { ...pressed, ...way?.heldUntil(event) };
    if ('heldMs' in held && this.recordCounted(event)) return;
    const record = () => this.clicks.add(held, target!, holdPlace);
    if (opensOwnTab(event, target!)) this.recordUnlessTab = record;
    else if (this.clicks.continuesWith(held, target!)) record();
    else this.pressesBeside.recordUnlessBeside(record);
  }

  private recordCounted(event: MouseEvent): boolean {
    const { field, value: inputValue } = this.pointerDownInfo.counted ?? {};
    if (!field || !inputValue) return false;
    const [xPath, cache] = [createXPathFromElement(field), this.getSelectorCache()];
    const message = createRecordEventMessage(field, 'record', 'input', xPath, timeStampOf(event), cache);
    sendRecordMessage({ ...message, inputValue });
    // The page takes over what somebody has written once they leave the field.
    sendRecordMessage({ ...message, listener: 'keypress', keyInfoArray: [{ key: 'Tab' }] });
    return true;
  }

  /** Follows each press at once; it is all that there is of a press that came before the recorder. */
  handleClickEvent(event: PointerEvent): void {
    if (!event.isTrusted || event.detail === 0) return;
    const { recordUnlessTab } = this;
    this.recordUnlessTab = undefined;
    // The page has heard of it by then.
    if (recordUnlessTab) setTimeout(safely(() => event.defaultPrevented && recordUnlessTab()));
    this.clicks.sendSecond(event.detail);
    if (this.hasSeenPress || !this.isListening()) return;
    this.hasSeenPress = true;
    const { path, target } = pressedElement(event);
    if (!path || !target || this.shouldIgnoreClickOn(target) || this.isOutsideWalkthrough(target)) return;
    this.storePointerDownInfo(event, target, createXpathFromPathArray(path));
    this.recordClickStep(event);
    this.resetPointerEventInfo();
  }

  shouldIgnoreClickOn(element: Element): boolean {
    const control = membersOf(element).closest('label')?.control;
    const isOfBrowser = (each: Element) =>
      isFileInput(each) || isPicker(each) || membersOf(each).matches(controlsOfTheBrowser);
    return (
      isOwnElement(element) ||
      isEmbeddedPdf(element) ||
      isOfBrowser(element) ||
      (control && isFileInput(control)) === true ||
      membersOf(element).matches(':disabled')
    );
  }
}

/** The browser opens a tab that is no part of the test, and leaves the page as it is: a click step would leave it. */
const opensOwnTab = ({ button, ctrlKey, metaKey, shiftKey }: MouseEvent, target: Element): boolean =>
  membersOf(target).closest('a[href]') !== null && button === 0 && (ctrlKey || metaKey || shiftKey);
