import { isSelect, isTextField } from '../../../model/page/dom/index.ts';
import { ContentToMainAction, type NotRecorded } from '../../../trainer/store/apis/content-actions.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { LastingChange } from '../lasting-change.ts';
import { timeStampOf } from '../records/record-message.ts';
import { sendToMain } from '../send-to-main.ts';
import { WheelTurn } from '../wheel-turn.ts';
import { ContentEventHandler, safely } from './content-event-handler.ts';

type Kind = 'press' | 'keys' | 'wheel' | 'paste';

interface Gesture {
  kind: Kind;
  /** In milliseconds since 1970, as steps tell when they were recorded. */
  from: number;
  last: MouseEvent | KeyboardEvent | ClipboardEvent;
  change: LastingChange;
  hasScrolled: boolean;
  /** What it was if it was no step. */
  deed: NotRecorded;
  turn?: WheelTurn;
  /** Nothing is recorded before the button is let go, however long somebody drags. */
  isHeld?: boolean;
  /** Over a drawing, which changes without a change of the document. */
  isOnDrawing?: boolean;
}

/** By then a page has answered. Whoever writes may also stop to think, and it is one step all the same. */
const answerMs: Record<Kind, number> = { press: 400, keys: 1_000, wheel: 300, paste: 400 };
/** Texts and presses that may still become another step are told of by then. */
const longestRecordMs = 600;
/** Two presses of one hand. */
const nextPressMs = 600;
const stillPixels = 8;

const modifiers = ['Alt', 'AltGraph', 'CapsLock', 'Control', 'Meta', 'Shift'];

/**
 * Whatever somebody does that changes the page has to become a step. Asks the main process about all that did: what no
 * frame has recorded meanwhile is said to them.
 */
export class GestureHandler extends ContentEventHandler {
  private gesture: Gesture | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private hasToldOfWheel = false;

  /** `isRecordedLater`: what the browser does with a press there is told by what comes of it. */
  constructor(
    store: ContentStore,
    private readonly isRecordedLater: (pressed: Element) => boolean,
  ) {
    super(undefined, 'Gesture Handler', store);
    this.listenTo('pointerdown', event => this.handlePress(event));
    for (const type of ['pointermove', 'pointerup', 'dragend'] as const)
      this.listenTo(type, event => this.handleMove(event));
    this.listenTo('keydown', event => this.handleKey(event));
    this.listenTo('paste', event => {
      if (this.gesture?.kind !== 'keys' && !isWritingIn(event)) this.begin('paste', event);
    });
    this.listenTo('wheel', event => this.handleWheel(event));
    this.listenTo('scroll', () => {
      if (!this.gesture) return;
      this.gesture.hasScrolled = true;
      // It goes on for a while.
      if (this.gesture.turn) this.awaitAnswer();
    });
    // All is laid out anew.
    this.listenTo('resize', () => this.forget());
  }

  override unregister(): void {
    super.unregister();
    this.forget();
  }

  private forget(): void {
    clearTimeout(this.timer);
    this.gesture?.change.end();
    this.gesture = undefined;
  }

  private begin(kind: Kind, event: Gesture['last'], more: Partial<Gesture> = {}): void {
    const { gesture } = this;
    this.end(timeStampOf(event));
    if (!event.isTrusted || !this.isListening() || this.store.getState().walkthrough.isInProgress) return;
    const change = new LastingChange(gesture?.change);
    const from = timeStampOf(event);
    this.gesture = { kind, from, last: event, change, hasScrolled: false, deed: 'gesture', ...more };
    this.awaitAnswer();
  }

  private goOn(event: Gesture['last']): void {
    this.gesture!.last = event;
    this.awaitAnswer();
  }

  private awaitAnswer(): void {
    clearTimeout(this.timer);
    if (this.gesture!.isHeld) return;
    this.timer = setTimeout(
      safely(() => this.end()),
      answerMs[this.gesture!.kind],
    );
  }

  private handlePress(event: PointerEvent): void {
    const { gesture } = this;
    const [target] = getEventPath(event);
    const isSame = gesture?.kind === 'press' && !isFar(gesture.last as MouseEvent, event);
    if (isSame && event.timeStamp - gesture.last.timeStamp < nextPressMs) {
      gesture.isHeld = true;
      this.goOn(event);
      return;
    }
    const isMiddle = event.button === 1;
    const isWatched = target instanceof Element && !this.isRecordedLater(target);
    // Links open in a tab of their own with it.
    if (!isWatched || (isMiddle && target.closest('a[href]'))) this.end();
    else this.begin('press', event, { isHeld: true, ...(isMiddle && { deed: 'middle-click' }) });
  }

  private handleMove(event: PointerEvent | DragEvent): void {
    const { gesture } = this;
    if (gesture?.kind === 'press') {
      const [target] = getEventPath(event);
      const isDrawn =
        gesture.last.type === 'pointerdown' && target instanceof Element && target.matches('canvas');
      // The left button is recorded there, whatever it does.
      if (gesture.isHeld && isDrawn && isFar(gesture.last as MouseEvent, event)) gesture.isOnDrawing = true;
      // The browser keeps the release from whoever it drags for, and another frame may have heard of it.
      if (!gesture.isHeld || event.buttons) return;
      gesture.isHeld = false;
      this.goOn(event);
    } else if (gesture?.kind === 'wheel' && isFar(gesture.last as MouseEvent, event)) {
      // What lights up from now on does so for the pointer.
      this.end();
    }
  }

  private handleKey(event: KeyboardEvent): void {
    if (modifiers.includes(event.key) || isWritingIn(event) || this.gesture?.isHeld) return;
    if (this.gesture?.kind === 'keys') this.goOn(event);
    else this.begin('keys', event);
  }

  private handleWheel(event: WheelEvent): void {
    if (this.gesture?.kind === 'wheel') this.goOn(event);
    else if (!this.hasToldOfWheel && !event.buttons)
      this.begin('wheel', event, { deed: 'wheel', turn: new WheelTurn(event) });
  }

  /** `to`: what is recorded from then on is about something else. */
  private end(to = performance.timeOrigin + performance.now()): void {
    const { gesture } = this;
    clearTimeout(this.timer);
    this.gesture = undefined;
    if (!gesture || !hasEffect(gesture)) return;
    const { deed, from, kind } = gesture;
    if (kind === 'wheel') this.hasToldOfWheel = true;
    const tell = () => sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed, from, to });
    if (kind === 'wheel') tell();
    else setTimeout(tell, longestRecordMs);
  }
}

/** That is recorded by what a field holds then, and the caret may go anywhere in it. */
function isWritingIn(event: Event): boolean {
  const target = getEventPath(event)[0] as HTMLElement;
  return isTextField(target) || isSelect(target) || target.isContentEditable;
}

function hasEffect({ change, turn, hasScrolled, isOnDrawing }: Gesture): boolean {
  const hasChanged = change.end();
  if (turn) return turn.hasEffect(hasScrolled, hasChanged);
  return isOnDrawing || (hasChanged && !hasScrolled);
}

const isFar = (one: MouseEvent, other: MouseEvent): boolean =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) >= stillPixels;
