import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXPathFromElement,
  createXpathFromPathArray,
  isFileInput,
  isInputField,
  isPicker,
  membersOf,
} from '../../../model/page/dom/index.ts';
import { type PressPlace, uuidV4 } from '../../../model/page/index.ts';

import { adjustTarget, getEventPath } from '../adjust-target.ts';
import { ClickSequence } from '../click-sequence.ts';
import type { ContentStore } from '../content-store.ts';
import { DraggedEntry } from '../dragged-entry.ts';
import { elementsAtPoint } from '../elements-at-point.ts';
import { isOwnElement } from '../own-elements.ts';
import { placeInBox, tellingPlace } from '../press-place.ts';
import { pressedElement } from '../pressed-element.ts';
import {
  createRecordEventMessage,
  leaveOutText,
  type RecordMessage,
  sendRecordMessage,
  timeStampOf,
} from '../records/record-message.ts';
import { ContentEventHandler, safely } from './content-event-handler.ts';
import type { MouseHoverEventHandler } from './mouse-hover-event-handler.ts';
import { isEmbeddedPdf } from './pdf-handler.ts';

interface PointerDownInfo {
  target?: Element;
  xPath?: string;
  sourceEventTimeStamp?: number;
  /** Describes the pressed element as it was before the page has heard of the press. */
  message?: RecordMessage;
  place?: { x: number; y: number };
  holdPlace?: PressPlace;
  entry?: DraggedEntry;
  selection?: SelectionEnds;
}

/** Compared by its ends: its text changes with what the page moves. */
type SelectionEnds = readonly unknown[];

interface PointerUpInfo {
  target?: Element;
  xPath?: string;
  /** The browser drags, and the page hears of it in drag events. */
  isHtml5?: boolean;
  /** Of another entry, and not of the place that the dragged one had. */
  isOther?: boolean;
  message?: RecordMessage;
}

/** A release elsewhere within this time and distance is a slip of the hand, else it may be a drag. */
const longestSlipMs = 350;
const longestSlipPixels = 24;
const shortestDragPixels = 8;
/** The left and the right one: no step does what the others do, such as going back. */
const recordedButtons = [0, 2];

/** What the browser's own controls do with a press is recorded as what comes of it: the choice, the value, the file. */
const controlsOfTheBrowser = 'select, option, optgroup';

/** Presses and drags. */
export class MouseClickEventHandler extends ContentEventHandler {
  isPointerDown = false;
  pointerDownInfo: PointerDownInfo = {};
  pointerUpInfo: PointerUpInfo = {};
  private readonly clicks = new ClickSequence();
  private hasSeenPress = false;

  private readonly listeners: [keyof WindowEventMap, (event: any) => void][];

  constructor(
    private readonly mouseHoverEventHandler: MouseHoverEventHandler,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super(undefined, 'Mouse Click Event Handler', store, selectorCache);
    this.resetPointerEventInfo();
    const pointer = safely((event: PointerEvent) => this.handlePointerEvent(event));
    const over = safely((event: DragEvent) => this.handleDragOverEvent(event));
    this.listeners = [
      ['pointerdown', pointer],
      ['pointermove', safely((event: PointerEvent) => this.handlePointerMoveEvent(event))],
      ['pointerup', pointer],
      ['click', safely((event: PointerEvent) => this.handleClickEvent(event))],
      ['dragstart', safely((event: DragEvent) => this.handleDragStartEvent(event))],
      ['dragover', over],
      ['drop', over],
      ['dragend', safely((event: DragEvent) => this.handleDragEndEvent(event))],
    ];
  }

  override register(): void {
    for (const [type, listener] of this.listeners) window.addEventListener(type, listener, true);
  }
  override unregister(): void {
    for (const [type, listener] of this.listeners) window.removeEventListener(type, listener, true);
  }

  handlePointerEvent(event: PointerEvent): void {
    const isPress = event.type === 'pointerdown';
    if (isPress) this.hasSeenPress = true;
    if (!event.isTrusted) return;
    if (isPress) this.resetPointerEventInfo();
    if (!recordedButtons.includes(event.button) || !this.isListening()) return;
    const { path, target } = pressedElement(event);
    const counts = path && target && !this.shouldIgnoreClickOn(target) && !this.isOutsideWalkthrough(target);
    const xPath = counts ? createXpathFromPathArray(path) : undefined;
    if (!isPress) this.handleRelease(event, xPath);
    else if (xPath && !opensOwnTab(event, target!)) this.storePointerDownInfo(event, target!, xPath);
  }

  /** A menu that closes with the press leaves the pointer over something else, or over nothing that counts. */
  private handleRelease(event: PointerEvent, xPath: string | undefined): void {
    const { target, xPath: pressed, sourceEventTimeStamp = 0 } = this.pointerDownInfo;
    if (!target) return;
    if (xPath && this.isValidPointerClickAndDrag(event)) {
      this.handleDragEndEvent(event);
      return;
    }
    if (this.isSelectionInEditor(event)) {
      this.recordSelection(event);
      return;
    }
    const tookLong = timeStampOf(event) - sourceEventTimeStamp >= longestSlipMs;
    // What turns into something else at the press, as a cell into its editor, has been clicked all the same.
    if (xPath !== pressed && tookLong && this.hasMovedFar(event)) return;
    this.recordClickStep(event);
    this.resetPointerEventInfo();
  }

  /** Of the pressed element, whatever the pointer is over by now. */
  recordClickStep(event: MouseEvent): void {
    const { target, xPath, sourceEventTimeStamp, message } = this.pointerDownInfo;
    const missing = Object.entries({ target, xpath: xPath, sourceEventTimeStamp }).find(
      ([, value]) => !value,
    );
    if (missing || !message) {
      throw new Error(`No ${missing?.[0] ?? 'message'} from pointer down event to use in event creation`);
    }
    this.mouseHoverEventHandler.recordHovers(xPath);
    if (event.button === 2) {
      this.clicks.end();
      sendRecordMessage({ ...message, listener: 'right-click' });
      return;
    }
    const isWithKey = [event.shiftKey, event.ctrlKey, event.metaKey, event.altKey].includes(true);
    this.clicks.add(isWithKey ? { ...message, isWithKey } : message, target!);
  }

  /** Follows each press at once; it is all that there is of a press that came before the recorder. */
  handleClickEvent(event: PointerEvent): void {
    if (!event.isTrusted || event.detail === 0) return;
    this.clicks.sendSecond(event.detail % 2 === 0);
    if (this.hasSeenPress || !this.isListening()) return;
    this.hasSeenPress = true;
    const { path, target } = pressedElement(event);
    if (!path || !target || this.shouldIgnoreClickOn(target) || this.isOutsideWalkthrough(target)) return;
    this.storePointerDownInfo(event, target, createXpathFromPathArray(path));
    this.recordClickStep(event);
    this.resetPointerEventInfo();
  }

  /** The element that the browser drags may be around the pressed one. */
  handleDragStartEvent(event: DragEvent): void {
    const dragged = getEventPath(event)[0] as Node;
    const { target } = this.pointerDownInfo;
    if (!event.isTrusted || !this.isListening() || !target) return;
    // Selected text, or the browser's own offer to drag links and images away.
    const isElement = dragged.nodeType === Node.ELEMENT_NODE;
    if (!isElement || membersOf(dragged as HTMLElement).getAttribute('draggable') !== 'true') {
      this.resetPointerEventInfo();
      return;
    }
    if (dragged === target) return;
    const { path, target: draggable } = adjustTarget(dragged, getEventPath(event));
    if (path && draggable) this.describePress(draggable, createXpathFromPathArray(path), event);
  }

  /** While a button is held the pointer may be on its way to where the element is to be dropped. */
  handlePointerMoveEvent(event: PointerEvent): void {
    // The browser also tells of moves when only the page has moved.
    if (!this.isPointerDown || event.buttons === 0) return;
    if (!this.isListening() || this.isInWalkthrough() || !this.hasMovedFar(event)) return;
    const { target, isOther = false } = this.pointerUpInfo;
    const found = this.pointerDownInfo.entry?.targetAt(event.clientX, event.clientY);
    // Lists make room: under the pointer is then only the place for the entry, where another one was.
    if (!found || found.element === target || (isOther && !found.isOther)) return;
    this.storePointerUpInfo(found.element, undefined, false);
    this.pointerUpInfo.isOther = found.isOther;
  }

  handleDragOverEvent(event: DragEvent): void {
    if (!this.pointerDownInfo.target || !this.isListening() || this.isInWalkthrough()) return;
    const { path, target } = adjustTarget(event.target, getEventPath(event));
    if (!path || !target || membersOf(this.pointerDownInfo.target).contains(target)) return;
    this.pointerDownInfo.entry?.see(target);
    if (target !== this.pointerUpInfo.target) {
      this.storePointerUpInfo(target, createXpathFromPathArray(path), true);
    }
    // The page is about to change with what was dropped.
    if (event.type === 'drop') this.pointerUpInfo.message = this.describeRelease(event);
  }

  handleDragEndEvent(event: MouseEvent): void {
    const { target: source } = this.pointerDownInfo;
    if (source && this.isListening() && !this.isInWalkthrough()) {
      const { target, xPath, isHtml5 = false } = this.pointerUpInfo;
      const destination = target ?? this.findPotentialDropTargetByEventCoordinates(event, source) ?? source;
      if (!target) this.storePointerUpInfo(destination, xPath, isHtml5);
      this.recordDragAndDropStep(event, isHtml5);
    }
    this.resetPointerEventInfo();
  }

  private recordDragAndDropStep(event: MouseEvent, isHtml5: boolean): void {
    const release = this.pointerUpInfo.message ?? this.describeRelease(event);
    const { message: hold, holdPlace } = this.pointerDownInfo;
    if (!hold) return;
    this.mouseHoverEventHandler.recordHovers(hold.xPath ?? undefined);
    sendRecordMessage({ ...hold, listener: 'click_hold', isHtml5, ...(!isHtml5 && { place: holdPlace }) });
    sendRecordMessage({ ...release, isHtml5 });
  }

  /** Text that was selected with the mouse in an editor: what follows may be about just that. */
  private isSelectionInEditor(event: PointerEvent): boolean {
    const { target, selection } = this.pointerDownInfo;
    if (event.button !== 0 || !(target as HTMLElement).isContentEditable || !this.hasMovedFar(event)) {
      return false;
    }
    return isSelecting(selection);
  }

  private recordSelection(event: PointerEvent): void {
    const { target: end = this.pointerDownInfo.target! } = pressedElement(event);
    const isInEditor = (end as HTMLElement).isContentEditable;
    this.storePointerUpInfo(isInEditor ? end : this.pointerDownInfo.target!, undefined, false);
    this.recordDragAndDropStep(event, false);
    this.resetPointerEventInfo();
  }

  private describeRelease(event: MouseEvent): RecordMessage {
    const target = this.pointerUpInfo.target!;
    const { message: hold, target: source, entry } = this.pointerDownInfo;
    // By now it may look like something that is being dragged, or be no part of the page.
    if (hold && entry && target === source) {
      return { ...hold, listener: 'release', place: entry.placeIn(source, event) };
    }
    const xPath = this.pointerUpInfo.xPath ?? createXPathFromElement(target);
    const cache = this.getSelectorCache();
    const message = createRecordEventMessage(target, 'record', 'release', xPath, timeStampOf(event), cache);
    if (!entry) return message;
    if (entry.isIn(target)) leaveOutText(message);
    return { ...describeAsBefore(entry, target, message), place: entry.placeIn(target, event) };
  }

  storePointerDownInfo(event: PointerEvent, target: Element, xPath: string): void {
    this.resetPointerEventInfo();
    this.isPointerDown = true;
    this.pointerDownInfo = {
      sourceEventTimeStamp: timeStampOf(event),
      place: { x: event.clientX, y: event.clientY },
      selection: selectionEnds(),
    };
    this.describePress(target, xPath, event);
  }

  private describePress(target: Element, xPath: string, event: MouseEvent): void {
    const { sourceEventTimeStamp = 0 } = this.pointerDownInfo;
    const cache = this.getSelectorCache();
    const place = tellingPlace(target, event);
    const base = createRecordEventMessage(target, 'record', 'click', xPath, sourceEventTimeStamp, cache);
    const message = place ? { ...base, place } : base;
    this.pointerDownInfo.entry?.forget();
    const holdPlace = placeInBox(target.getBoundingClientRect(), event);
    const entry = new DraggedEntry(target);
    Object.assign(this.pointerDownInfo, { target, xPath, message, entry, holdPlace });
  }

  storePointerUpInfo(target: Element, xPath: string | undefined, isHtml5: boolean): void {
    this.pointerUpInfo = { target, isHtml5, ...(xPath !== undefined && { xPath }) };
  }

  resetPointerEventInfo(): void {
    this.isPointerDown = false;
    this.pointerDownInfo.entry?.forget();
    this.pointerDownInfo = {};
    this.pointerUpInfo = {};
  }

  /** A drag that the page carries out by itself, from pointer events. */
  isValidPointerClickAndDrag(event: PointerEvent): boolean {
    const { target, sourceEventTimeStamp = 0, selection, entry } = this.pointerDownInfo;
    if (event.type !== 'pointerup' || event.button !== 0 || !target) return false;
    const tookLong = timeStampOf(event) - sourceEventTimeStamp >= longestSlipMs;
    if (!this.hasMovedFar(event, tookLong ? shortestDragPixels : longestSlipPixels)) return false;
    if (isInputField(target) || (target as HTMLElement).isContentEditable) return false;
    return entry?.hasMoved() === true || !isSelecting(selection);
  }

  private hasMovedFar({ clientX, clientY }: MouseEvent, pixels = shortestDragPixels): boolean {
    const { x, y } = this.pointerDownInfo.place ?? { x: clientX, y: clientY };
    return Math.hypot(clientX - x, clientY - y) >= pixels;
  }

  /** What lies under the pointer, apart from the dragged element itself. */
  findPotentialDropTargetByEventCoordinates(
    { clientX, clientY }: MouseEvent,
    sourceElement: Element | undefined,
  ): Element | undefined {
    return elementsAtPoint(clientX, clientY).find(
      element => !(sourceElement && membersOf(sourceElement).contains(element)),
    );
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

  private isInWalkthrough(): boolean {
    return this.store.getState().walkthrough.isInProgress;
  }
}

function selectionEnds(): SelectionEnds {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection() ?? {};
  return [anchorNode, anchorOffset, focusNode, focusOffset];
}

const isSelecting = (before: SelectionEnds = []): boolean =>
  getSelection()?.isCollapsed === false && selectionEnds().some((end, at) => end !== before[at]);

/** The browser opens a tab that is no part of the test, and leaves the page as it is: a click step would leave it. */
const opensOwnTab = ({ button, ctrlKey, metaKey, shiftKey }: PointerEvent, target: Element): boolean =>
  membersOf(target).closest('a[href]') !== null && button === 0 && (ctrlKey || metaKey || shiftKey);

/** The replay finds the page as it was before the drag. */
function describeAsBefore(entry: DraggedEntry, target: Element, message: RecordMessage): RecordMessage {
  const before = (path: string) => entry.pathBefore(target, path);
  const { xPath, elementSelectors } = message;
  const [selector, ...ancestors] = [elementSelectors ?? []].flat();
  const { xpath, relative_xpath } = selector ?? {};
  if (!xPath || !xpath || before(xpath) === xpath) return message;
  const own = {
    ...selector,
    uuid: uuidV4(),
    xpath: before(xpath),
    ...(relative_xpath && { relative_xpath: before(relative_xpath) }),
  };
  return { ...message, xPath: before(xPath), elementSelectors: ancestors.length ? [own, ...ancestors] : own };
}
