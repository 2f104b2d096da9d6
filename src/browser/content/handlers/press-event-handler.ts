import type { ElementFullSelectorCache } from '../../../find/index.ts';
import {
  createXPathFromElement,
  type DraggedThing,
  membersOf,
  type SelectionEnds,
  selectionEnds,
} from '../../../model/page/dom/index.ts';
import type { PressPlace } from '../../../model/page/index.ts';
import { caretBeside } from '../caret-beside.ts';
import type { ContentStore } from '../content-store.ts';
import { CountedField } from '../counted-field.ts';
import { deedPauses } from '../deed-pauses.ts';
import type { DragStops } from '../drag-stops.ts';
import { DraggedEntry } from '../dragged-entry.ts';
import { noteHeldKey } from '../held-keys.ts';
import { HoverOpeners } from '../hover-openers.ts';
import type { PageChange } from '../page-change.ts';
import { PointerWay } from '../pointer-way.ts';
import { placeInBox, tellingPlace } from '../press-place.ts';
import {
  createRecordEventMessage,
  type RecordMessage,
  sendRecordMessage,
  timeStampOf,
  withNamesAt,
  withOpeners,
} from '../records/record-message.ts';
import { edgeUnderPointer, tickIn } from '../records/spoken-parts.ts';
import { headsAt } from '../records/spoken-places.ts';
import { ContentEventHandler } from './content-event-handler.ts';
import type { MouseHoverEventHandler } from './mouse-hover-event-handler.ts';

interface PointerDownInfo {
  target?: Element;
  xPath?: string;
  sourceEventTimeStamp?: number;
  press?: PointerEvent;
  /** Describes the pressed element as it was before the page has heard of the press. */
  message?: RecordMessage;
  /** Of what the pointer had to come to first. */
  entryMessage?: RecordMessage | undefined;
  holdPlace?: PressPlace;
  way?: PointerWay;
  entry?: DraggedEntry;
  counted?: CountedField | undefined;
  /** From the first move on. */
  change?: PageChange;
  thing?: DraggedThing;
  /** Of a drag of the browser. */
  stops?: DragStops;
  /** The last that the page has heard of it. */
  draggedTo?: DragEvent;
  /** Pages may let the dragged element go only by a handle in it. */
  isByPart?: boolean;
  /** The browser drags the selected text. */
  isText?: boolean;
  /** The browser has dragged it into another frame, which tells of the drop. */
  isInOtherFrame?: boolean;
  /** It has gone from the page, or has come to a frame of another server, which no browser lets hear of it. */
  hasLeft?: boolean;
  selection?: SelectionEnds;
  /** How far it has gone since the page has locked the pointer. */
  lockedWay?: [x: number, y: number];
  /** What it may be dropped on, as that was before the drag or when the pointer came there. */
  known?: Map<Element, RecordMessage>;
  /** Such as the space bar, with which drawings are moved. */
  isWithKey?: boolean;
  /** Somebody has pressed Escape meanwhile. */
  isEscaped?: boolean;
}

/** A release elsewhere within this time and distance is a slip of the hand, else it may be a drag. */
export const longestSlipMs = 350;
export const longestSlipPixels = 24;
export const shortestDragPixels = 8;

/** What somebody has pressed, as it was before the page has heard of that. */
export class PressEventHandler extends ContentEventHandler {
  isPointerDown = false;
  pointerDownInfo: PointerDownInfo = {};

  constructor(
    protected readonly mouseHoverEventHandler: MouseHoverEventHandler,
    name: string,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
    private readonly openers = new HoverOpeners(),
  ) {
    super(undefined, name, store, selectorCache);
    for (const type of ['keydown', 'keyup', 'blur'] as const) this.listenTo(type, noteHeldKey);
  }

  storePointerDownInfo(event: PointerEvent, target: Element, xPath: string): void {
    this.resetPointerEventInfo();
    this.isPointerDown = true;
    const { entry, place } = this.openers.entryOf(target) ?? {};
    this.pointerDownInfo = {
      entryMessage: entry && { ...this.describeHover(entry, timeStampOf(event)), ...(place && { place }) },
      press: event,
      way: new PointerWay(event),
      counted: CountedField.of(target),
      sourceEventTimeStamp: timeStampOf(event),
      selection: selectionEnds(),
    };
    this.describePress(target, xPath, event);
  }

  private describeHover(element: Element, timeStamp: number): RecordMessage {
    const xPath = createXPathFromElement(element);
    const cache = this.getSelectorCache();
    return createRecordEventMessage(element, 'record', 'hover', xPath, timeStamp, cache);
  }

  /** `before`: since when the page may have changed the element's looks. */
  protected describePress(target: Element, xPath: string, event: MouseEvent, before?: DraggedEntry): void {
    const { sourceEventTimeStamp = 0 } = this.pointerDownInfo;
    const cache = this.getSelectorCache();
    const place = tellingPlace(target, event);
    const describe = () =>
      createRecordEventMessage(target, 'record', 'click', xPath, sourceEventTimeStamp, cache);
    const described = before ? before.readAsBefore(target, describe) : describe();
    const opened = withOpeners(described, target, this.openers.openersOf(target), cache);
    const isItself = event.composedPath()[0] === target;
    const base = isItself
      ? withNamesAt(opened, place && headsAt(target, event))
      : withNamesAt(opened, (place && tickIn(target, event)) ?? edgeUnderPointer(event));
    this.openers.press();
    const caret = caretBeside(target);
    const message = { ...base, ...deedPauses.before(), ...(place && { place }), ...(caret && { caret }) };
    this.pointerDownInfo.entry?.forget();
    const holdPlace = placeInBox(membersOf(target).getBoundingClientRect(), event);
    const entry = new DraggedEntry(target);
    Object.assign(this.pointerDownInfo, { target, xPath, message, entry, holdPlace });
  }

  resetPointerEventInfo(): void {
    this.isPointerDown = false;
    this.pointerDownInfo.entry?.forget();
    this.pointerDownInfo.change?.end();
    this.pointerDownInfo.stops?.end();
    this.pointerDownInfo = {};
  }

  protected recordHold(isHtml5: boolean, more: object = {}): void {
    const { message: hold, holdPlace: place, way, entryMessage, isByPart } = this.pointerDownInfo;
    this.mouseHoverEventHandler.recordHovers(hold!.xPath ?? undefined, entryMessage);
    const how = isHtml5 ? isByPart && { place } : { place, ...way?.begin() };
    sendRecordMessage({ ...hold!, listener: 'click_hold', isHtml5, ...how, ...more });
  }

  /** A page that has locked the pointer, as for a number that is pulled, hears only how far it goes. */
  protected placeLocked(event: PointerEvent): void {
    const { press, lockedWay: [x, y] = [0, 0] } = this.pointerDownInfo;
    if (!press || !(document.pointerLockElement || x || y)) return;
    const way: [number, number] = [x + event.movementX, y + event.movementY];
    this.pointerDownInfo.lockedWay = way;
    // The page has an event object of its own.
    Object.defineProperties(event, {
      clientX: { value: press.clientX + way[0] },
      clientY: { value: press.clientY + way[1] },
    });
  }

  /** Whoever is quick may slip further. */
  protected slipPixels(at: number): number {
    const tookLong = at - (this.pointerDownInfo.sourceEventTimeStamp ?? 0) >= longestSlipMs;
    return tookLong ? shortestDragPixels : longestSlipPixels;
  }

  /** With the pointer back where it set out from, as of a column that stays in its place after all. */
  protected hasComeBack(event: PointerEvent): boolean {
    const { way } = this.pointerDownInfo;
    return (
      way?.hasBeenAway(longestSlipPixels) === true &&
      !this.hasMovedFar(event, this.slipPixels(timeStampOf(event)))
    );
  }

  protected hasMovedFar({ clientX, clientY }: MouseEvent, pixels = shortestDragPixels): boolean {
    const { clientX: x, clientY: y } = this.pointerDownInfo.press ?? { clientX, clientY };
    return Math.hypot(clientX - x, clientY - y) >= pixels;
  }
}
