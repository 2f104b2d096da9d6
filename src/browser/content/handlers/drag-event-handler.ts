import {
  createXPathFromElement,
  createXpathFromPathArray,
  DraggedThing,
  elementsAtPoint,
  hasSelectedSince,
  isDraggable,
  isInputField,
  membersOf,
} from '../../../model/page/dom/index.ts';
import { adjustTarget, getEventPath } from '../adjust-target.ts';
import { describeAsBefore } from '../before-drag.ts';
import { holds } from '../components.ts';
import { DragStops } from '../drag-stops.ts';
import { heldKeysOf, isKeyHeld } from '../held-keys.ts';
import { PageChange } from '../page-change.ts';
import { isLikeMap } from '../press-place.ts';
import { pressedElement } from '../pressed-element.ts';
import {
  createRecordEventMessage,
  leaveOutText,
  type RecordMessage,
  sendRecordMessage,
  timeStampOf,
  withNamesAt,
} from '../records/record-message.ts';
import { sendOnceAnswered } from '../records/send-once-answered.ts';
import { headsAt } from '../records/spoken-places.ts';
import { safely, tellOfFault } from './content-event-handler.ts';
import { PressEventHandler, shortestDragPixels } from './press-event-handler.ts';

interface PointerUpInfo {
  target?: Element;
  xPath?: string;
  /** The browser drags, and the page hears of it in drag events. */
  isHtml5?: boolean;
  /** The page's answer to it tells whether it would take what is dragged. */
  over?: DragEvent;
  /** Of another entry, and not of the place that the dragged one had. */
  isOther?: boolean;
  /** At the last move. */
  scrolled?: string | undefined;
  message?: RecordMessage;
  /** The dragged entry itself lay there by then: it has come back, or its list has made room for it. */
  isOnItself?: boolean;
}

const longestDragEndMs = 100;
const longestAnswerMs = 300;

/** What begins with a press and ends elsewhere. */
export class DragEventHandler extends PressEventHandler {
  pointerUpInfo: PointerUpInfo = {};

  override resetPointerEventInfo(): void {
    super.resetPointerEventInfo();
    this.pointerUpInfo = {};
  }

  /** The element that the browser drags may be around the pressed one. */
  handleDragStartEvent(event: DragEvent): void {
    const dragged = getEventPath(event)[0] as Node;
    const { target } = this.pointerDownInfo;
    if (!event.isTrusted || !this.isListening() || !target) return;
    if (dragged instanceof Text) {
      this.pointerDownInfo.isText = true;
      return;
    }
    // Text of a field, or the browser's own offer to drag links and images away.
    const pressed = this.pointerDownInfo;
    if (dragged.nodeType !== Node.ELEMENT_NODE || !isDraggable(dragged as Element)) {
      this.unlessRefused(event, () => this.resetPointerEventInfo());
      return;
    }
    const { path, target: draggable } = adjustTarget(dragged, getEventPath(event));
    const { entry, ...others } = pressed;
    this.pointerDownInfo = { ...others };
    if (path && draggable && dragged !== target) {
      this.describePress(draggable, createXpathFromPathArray(path), event, entry);
      this.pointerDownInfo.isByPart = true;
    } else this.pointerDownInfo.entry = entry!;
    const goOn = () => {
      if (this.pointerDownInfo.entry !== entry) entry?.forget();
    };
    this.unlessRefused(event, goOn, () => {
      if (this.pointerDownInfo.entry !== entry) this.pointerDownInfo.entry?.forget();
      this.pointerDownInfo = pressed;
    });
    this.pointerDownInfo.entry?.begin(this.pointerDownInfo.press!);
    this.pointerDownInfo.thing = new DraggedThing(this.pointerDownInfo.target!);
    this.pointerDownInfo.stops = new DragStops(this.pointerDownInfo.entry!);
  }

  /** The page may want no drag of the browser, and go on with the pointer: what was pressed counts then. */
  private unlessRefused(event: DragEvent, goOn: () => void, refuse = () => {}): void {
    const { press } = this.pointerDownInfo;
    const judge = () => {
      if (this.pointerDownInfo.press === press) (event.defaultPrevented ? refuse : goOn)();
    };
    setTimeout(safely(judge));
  }

  /** While a button is held the pointer may be on its way to where the element is to be dropped. */
  handlePointerMoveEvent(event: PointerEvent): void {
    const { stops, draggedTo } = this.pointerDownInfo;
    // Where the page has drawn the dragged element anew, the browser may tell of no end.
    if (stops && draggedTo && event.buttons === 0) this.handleDragEndEvent(draggedTo);
    // It also tells of moves when only the page has moved.
    if (!this.isPointerDown || event.buttons === 0) return;
    if (!this.isListening() || this.isInWalkthrough()) return;
    this.placeLocked(event);
    const { way, entry } = this.pointerDownInfo;
    const isFar = this.hasMovedFar(event);
    way?.add(event, isFar);
    // The page has not heard of the first move yet, and moves nothing before.
    entry?.begin(this.pointerDownInfo.press!);
    this.pointerDownInfo.change ??= new PageChange();
    this.pointerDownInfo.thing ??= new DraggedThing(this.pointerDownInfo.target!);
    this.pointerDownInfo.known ??= this.describeGround(event);
    if (!isFar) return;
    this.pointerDownInfo.isWithKey ??= isKeyHeld();
    const { target, isOther = false } = this.pointerUpInfo;
    const found = entry?.targetAt(event.clientX, event.clientY);
    if (target) this.pointerUpInfo.scrolled = entry?.scrolledAround(target);
    // Lists make room: under the pointer is then only the place for the entry, where another one was.
    if (!found || found.element === target || (isOther && !found.isOther)) return;
    const scrolled = entry?.scrolledAround(found.element);
    this.pointerUpInfo = { target: found.element, isOther: found.isOther, scrolled };
  }

  /** Before the drag: the label of a slider may say how far that is pulled. */
  private describeGround(event: MouseEvent): Map<Element, RecordMessage> {
    const { entry, press } = this.pointerDownInfo;
    const ground = (press && entry?.groundAt(press)) ?? [];
    return new Map(ground.map(element => [element, this.describeRelease(event, element)]));
  }

  handleDragLeaveEvent(event: DragEvent): void {
    const { relatedTarget, clientX, clientY } = event;
    const isPlaceTold = relatedTarget !== null || clientX !== 0 || clientY !== 0;
    this.pointerDownInfo.hasLeft = !isPlaceTold;
    this.pointerDownInfo.isInOtherFrame =
      isPlaceTold && (isOverFrame(event, relatedTarget as Element | null) || this.isPlaceOfOtherFrame(event));
  }

  /** The place may be one in the frame of another server that the drag has come to: here it is far from the way. */
  private isPlaceOfOtherFrame({ relatedTarget, clientX, clientY }: DragEvent): boolean {
    const { draggedTo: last = this.pointerDownInfo.press } = this.pointerDownInfo;
    if (relatedTarget || !last) return false;
    return Math.hypot(clientX - last.clientX, clientY - last.clientY) > shortestDragPixels;
  }

  handleDragOverEvent(event: DragEvent): void {
    Object.assign(this.pointerDownInfo, { hasLeft: false, isInOtherFrame: false, draggedTo: event });
    if (this.pointerDownInfo.isText) {
      if (event.type === 'drop') this.recordDroppedText(event);
      return;
    }
    const { target: source, stops } = this.pointerDownInfo;
    if (!source || !this.isListening() || this.isInWalkthrough()) return;
    const { path, target: hit } = adjustTarget(event.target, getEventPath(event));
    const target = hit && this.pointerDownInfo.entry?.belowMark(hit, event);
    if (!path || !target) return;
    if (holds(source, target) || this.pointerDownInfo.entry?.isDrawnAnew(target)) {
      this.pointerUpInfo.isOnItself = true;
      if (event.type === 'drop') this.drop(event);
      return;
    }
    this.pointerUpInfo.isOnItself = false;
    this.pointerDownInfo.entry?.see(target);
    if (target !== this.pointerUpInfo.target) {
      const xPath = target === hit ? createXpathFromPathArray(path) : createXPathFromElement(target);
      this.pointerUpInfo = { target, xPath, isHtml5: true };
      // Lists may sort themselves under the pointer, or draw all their rows anew.
      const early = this.describeRelease(event);
      this.pointerDownInfo.known = (this.pointerDownInfo.known ?? new Map()).set(target, early);
      if (!holds(target, source)) stops?.come(target, early);
    }
    if (event.type === 'dragover') this.pointerUpInfo.over = event;
    // The page is about to change with what was dropped.
    if (event.type === 'drop') this.drop(event);
  }

  private aimAt(target: Element): void {
    if (target === this.pointerUpInfo.target) return;
    const { over, isOnItself } = this.pointerUpInfo;
    this.pointerUpInfo = { target, isHtml5: true, ...(over && { over }), ...(isOnItself && { isOnItself }) };
  }

  private drop(event: DragEvent): void {
    const { entry, thing, target: source } = this.pointerDownInfo;
    const { isOnItself } = this.pointerUpInfo;
    const hit = isOnItself ? source : this.pointerUpInfo.target;
    const had = hit && entry?.laidAt(event, hit);
    if (had && had === source) this.pointerUpInfo.isOnItself = true;
    else if (had) this.aimAt(had);
    const { target } = this.pointerUpInfo;
    if (target) {
      this.pointerUpInfo.message = this.describeRelease(event);
      thing?.aimAt(target);
    }
    // Where the page draws the dragged element anew, the browser does not tell of the drag's end.
    const { press } = this.pointerDownInfo;
    setTimeout(() => {
      if (this.pointerDownInfo.press === press) this.handleDragEndEvent(event);
    }, longestDragEndMs);
  }

  /** What fields hold afterwards is recorded as their new text. */
  private recordDroppedText(event: DragEvent): void {
    const { target } = adjustTarget(event.target, getEventPath(event));
    const ends = [this.pointerDownInfo.target, target] as HTMLElement[];
    if (!target || !this.isListening() || !ends.some(end => end?.isContentEditable)) return;
    this.pointerUpInfo = { target };
    this.recordDragAndDropStep(event);
  }

  handleDragEndEvent(event: MouseEvent): void {
    if (this.pointerDownInfo.isText) this.resetPointerEventInfo();
    const { target: source } = this.pointerDownInfo;
    const isRecorded = source && this.isListening() && !this.isInWalkthrough();
    const { isInOtherFrame, hasLeft } = this.pointerDownInfo;
    if (isRecorded && (isInOtherFrame || (hasLeft && isOverFrame(event)))) {
      this.recordHold(true, { isToOtherFrame: true });
    } else if (isRecorded && this.isBrokenOff(event)) {
      // A page may have an answer to that, too. What it draws does not tell.
      const isDrawn = [source, this.pointerUpInfo.target!].some(isDrawing);
      if (isDrawn && this.pointerDownInfo.isEscaped) tellOfFault('A drag in a drawing was broken off.');
      else void this.pointerDownInfo.thing?.outcome(longestAnswerMs).then(tellOfOutcome);
    } else if (isRecorded) {
      const entry = this.pointerDownInfo.entry!;
      const { target, scrolled, isHtml5, isOther } = this.pointerUpInfo;
      // Lists scroll on under a pointer that rests near their edge.
      const hasLeft = target && (!membersOf(target).isConnected || scrolled !== entry.scrolledAround(target));
      const isAlong = !isHtml5 && target && entry.takesAlong(target, event.clientX, event.clientY);
      const isElsewhere = !isHtml5 && hasLeft;
      if (!target || isElsewhere || isAlong) {
        const found = entry.targetAt(event.clientX, event.clientY);
        if (!isOther || isAlong || found.isOther) this.pointerUpInfo = { target: found.element };
      }
      this.recordDragAndDropStep(event);
    }
    this.resetPointerEventInfo();
  }

  /** With Escape, or beside the window, people take back what they have begun: unless the page has moved it by then. */
  private isBrokenOff({ type }: MouseEvent): boolean {
    const { thing, isEscaped } = this.pointerDownInfo;
    const { target, over, message, isOnItself } = this.pointerUpInfo;
    // Whoever lets go before the page has heard of the last place drops nothing there.
    const isWanted = over?.defaultPrevented !== false;
    const isNotDropped = type === 'dragend' && isWanted && (!message || isOnItself);
    if (!thing || !target || !(isEscaped || isNotDropped)) return false;
    thing.aimAt(target);
    return thing.changed === undefined;
  }

  /** Whether that is what Escape is for now. */
  breakOff(): boolean {
    const isDrag = this.isPointerDown && this.pointerUpInfo.target !== undefined;
    if (isDrag) this.pointerDownInfo.isEscaped = true;
    return isDrag;
  }

  private recordDragAndDropStep(event: MouseEvent): void {
    const { isHtml5 = false } = this.pointerUpInfo;
    const described = this.pointerUpInfo.message ?? this.describeRelease(event);
    const release = withNamesAt(described, headsAt(this.pointerUpInfo.target!, event));
    const {
      target: source,
      way,
      entry,
      press,
      message,
      change,
      selection,
      thing,
      stops,
    } = this.pointerDownInfo;
    if (!message || !source) return;
    this.recordHold(isHtml5);
    for (const opened of stops?.end() ?? [])
      sendRecordMessage({ ...opened, listener: 'hover', isNeeded: true });
    const isWithKey = Object.keys(heldKeysOf(event)).length > 0 || this.pointerDownInfo.isWithKey;
    const hasMoved = isHtml5
      ? this.pointerUpInfo.message !== undefined
      : press && entry?.hasFollowed(event.clientX - press.clientX, event.clientY - press.clientY);
    const isOnItself = !isHtml5 && isSameGround(source, this.pointerUpInfo.target!);
    // What is drawn, turned or pushed along is nothing but the way.
    const isWay = !isHtml5 && !hasMoved && (isOnItself || way?.isRound());
    const released = {
      ...release,
      isHtml5,
      ...(isWay && way?.end(event)),
      ...(isOnItself && way?.pace(event)),
      // A photo that goes along leaves the pointer on what lies below it.
      ...(!isHtml5 && !isOnItself && isLikeMap(source) && way?.rest(event)),
      ...((hasMoved || isHtml5) && { hasMoved }),
      ...(isWithKey && { isWithKey }),
    };
    // A drawing changes without a change of the document, and selected text stays where it is.
    const isTelling = thing && (hasMoved || isHtml5 || !(isDrawing(source) || hasSelectedSince(selection)));
    if (!isTelling) {
      sendRecordMessage(released);
      return;
    }
    if (!isHtml5) thing.aimAt(this.pointerUpInfo.target!);
    delete this.pointerDownInfo.change;
    const wayThatCounts = () => {
      if (isHtml5) return undefined;
      return thing.hasOtherList ? way?.onwards() : thing.hasGoneOn ? way?.pace(event) : undefined;
    };
    sendOnceAnswered(released, thing, hasMoved || isHtml5 ? undefined : change, wayThatCounts);
  }

  private describeRelease(event: MouseEvent, target = this.pointerUpInfo.target!): RecordMessage {
    const { message: hold, target: source, entry } = this.pointerDownInfo;
    const known = this.pointerDownInfo.known?.get(target);
    if (known && entry)
      return { ...known, sourceEventTimeStamp: timeStampOf(event), place: entry.placeIn(target, event) };
    // By now it may look like something that is being dragged, or be no part of the page.
    if (hold && entry && target === source) {
      return { ...hold, listener: 'release', place: entry.placeIn(source, event) };
    }
    const xPath = this.pointerUpInfo.xPath ?? createXPathFromElement(target);
    const describe = () =>
      createRecordEventMessage(
        target,
        'record',
        'release',
        xPath,
        timeStampOf(event),
        this.getSelectorCache(),
        {
          classesAtRest: entry?.classBefore(target),
        },
      );
    if (!entry) return describe();
    const isIn = entry.isIn(target);
    const message = entry.readAsBefore(target, () => {
      const message = describe();
      if (isIn) leaveOutText(message, target);
      return message;
    });
    return { ...describeAsBefore(entry, target, message), place: entry.placeIn(target, event) };
  }

  /** Text that was selected with the mouse: what follows may be about just that. */
  protected isSelection(event: PointerEvent): boolean {
    const { target, selection } = this.pointerDownInfo;
    if (event.button !== 0 || !target || isInputField(target)) return false;
    const pixels = (target as HTMLElement).isContentEditable
      ? shortestDragPixels
      : this.slipPixels(timeStampOf(event));
    return this.hasMovedFar(event, pixels) && hasSelectedSince(selection);
  }

  protected recordSelection(event: PointerEvent): void {
    const start = this.pointerDownInfo.target as HTMLElement;
    const { target: end = start } = pressedElement(event);
    const isOut = start.isContentEditable && !(end as HTMLElement).isContentEditable;
    this.pointerUpInfo = { target: isOut ? start : end };
    this.recordDragAndDropStep(event);
    this.resetPointerEventInfo();
  }

  /** A drag that the page carries out by itself, from pointer events. */
  isValidPointerClickAndDrag(event: PointerEvent): boolean {
    const { target, selection, entry, press } = this.pointerDownInfo;
    if (event.type !== 'pointerup' || event.button !== 0 || !target) return false;
    if (!this.hasMovedFar(event, this.slipPixels(timeStampOf(event))) && !this.hasComeBack(event))
      return false;
    // Text is selected there in the same way, but the field stays where it is.
    if (isInputField(target) || (target as HTMLElement).isContentEditable) {
      const [x, y] = [event.clientX - press!.clientX, event.clientY - press!.clientY];
      return entry?.hasFollowed(x, y) === true || entry?.isResized() === true;
    }
    return entry?.hasMoved() === true || !hasSelectedSince(selection);
  }

  private isInWalkthrough(): boolean {
    return this.store.getState().walkthrough.isInProgress;
  }
}

const tellOfOutcome = (outcome: unknown) => {
  if (outcome) tellOfFault('A drag that was broken off has changed the page.');
};

const isOverFrame = ({ clientX, clientY }: DragEvent | MouseEvent, over?: Element | null): boolean => {
  const element = over ?? elementsAtPoint(clientX, clientY)[0];
  return element ? membersOf(element).matches('iframe, frame') : window !== parent;
};

/** Viewers lay what is written, drawn and marked on a sheet over each other. */
function isSameGround(source: Element, target: Element): boolean {
  if (source === target) return true;
  const [one, other] = [source, target].map(each => membersOf(each).getBoundingClientRect());
  const isSame = (side: 'x' | 'y' | 'width' | 'height') => Math.abs(one![side] - other![side]) < 1;
  return isLikeMap(source) && isSame('x') && isSame('y') && isSame('width') && isSame('height');
}

/** What is drawn changes without a change of the document. */
const isDrawing = (element: Element): boolean => membersOf(element).matches('canvas, iframe');
