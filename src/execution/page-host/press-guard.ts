import { nextFrame } from '../../model/page/dom/index.ts';
import type { Phrase } from '../../model/page/index.ts';
import type { Point } from './contract.ts';
import { takesKeyboardFromField } from './keyboard.ts';
import { comesWithPointer, elementAt, isMadeByPage, receivesEvents } from './points.ts';
import { describe } from './readiness.ts';

const pressEvents = [
  'pointerdown',
  'mousedown',
  'pointerup',
  'mouseup',
  'click',
  'dblclick',
  'auxclick',
  'contextmenu',
] as const;

/** A step that was broken off must not keep a person's own clicks from the page. */
const longestWatchMs = 2_000;

/** As long as a hand needs to let go of the button. */
const longestHoldMs = 80;

/** One to draw the press, one for what the page does after that. */
const framesOfPress = 2;

/** Comes after all of the page's own listeners: a page with a menu of its own has shown it, or sends the event on to it. */
const keepClosed = (event: Event): void => {
  if (event.isTrusted) event.preventDefault();
};

const isOfSameDrawing = (one: Element, other: Element): boolean =>
  one instanceof SVGElement && one.closest('g') !== null && one.closest('g') === other.closest('g');

/**
 * Between the look at an element and the press of the button the page may move something else under the pointer. Such a
 * press is kept from the page and can be made again.
 */
export class PressGuard {
  private element: Element | undefined;
  /** The element of the last press, also once nobody watches it any more. */
  pressed: Element | undefined;
  watchedAt = 0;
  private missed: Phrase | undefined;
  private pressedAt: Point | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private aim: Point | undefined;
  private isFelt = false;
  private isAtPlace = false;
  private leavesField = false;
  /** What was under the pointer where it came from, and not here. */
  private left: readonly Element[] = [];

  /** `isAtPlace`: a certain one of the element is to be pressed. */
  watch(element: Element, aim: Point, { keepsMenuClosed = false, isAtPlace = false } = {}): void {
    this.end();
    this.isAtPlace = isAtPlace;
    this.leavesField = takesKeyboardFromField(element);
    this.aim = aim;
    this.isFelt = false;
    if (keepsMenuClosed) addEventListener('contextmenu', keepClosed);
    this.element = element;
    this.pressed = element;
    this.watchedAt = performance.now();
    this.missed = undefined;
    this.pressedAt = undefined;
    for (const type of pressEvents) addEventListener(type, this.judge, { capture: true });
    this.left = [];
    addEventListener('pointermove', this.leave, { capture: true, once: true });
    this.timer = setTimeout(() => this.end(), longestWatchMs);
  }

  async letPassBy(): Promise<void> {
    const { element, pressedAt } = this;
    if (!element || !pressedAt) return;
    const until = performance.now() + longestHoldMs;
    const isCovered = () => element.isConnected && !receivesEvents(element, elementAt(pressedAt));
    const frames = isMadeByPage(element) || this.leavesField ? framesOfPress : 0;
    for (let frame = 0; frame < frames; frame++) await nextFrame();
    while (isCovered() && performance.now() < until) await nextFrame();
  }

  /** Nothing of the press has come to the page, as when a window of the browser lies over it. */
  get isUnfelt(): boolean {
    if (!this.element || !this.aim || this.isFelt) return false;
    const hit = elementAt(this.aim);
    // Other documents feel it by themselves, and what a page has made may hide one.
    return hit !== undefined && !hit.matches('iframe, frame, object, embed') && !hit.localName.includes('-');
  }

  end(): Phrase | undefined {
    clearTimeout(this.timer);
    removeEventListener('contextmenu', keepClosed);
    removeEventListener('pointermove', this.leave, { capture: true });
    for (const type of pressEvents) removeEventListener(type, this.judge, { capture: true });
    this.element = undefined;
    return this.missed;
  }

  /** The page has not heard of the move yet. */
  private leave = ({ clientX, clientY, movementX, movementY }: PointerEvent): void => {
    const here = document.elementsFromPoint(clientX, clientY);
    const there = document.elementsFromPoint(clientX - movementX, clientY - movementY);
    this.left = there.filter(element => !here.includes(element));
  };

  private judge = (event: Event): void => {
    if (!event.isTrusted || !this.element) return;
    this.isFelt = true;
    // The first press may have put something under the pointer that the second of a double click is meant to reach.
    if (event.type === 'pointerdown' && !this.pressedAt) {
      const hit = event.composedPath()[0] as Element;
      const { clientX: x, clientY: y } = event as PointerEvent;
      this.pressedAt = { x, y };
      // A page that reacts to the pointer before may have put another element in its place, or have it carry something.
      const isReached =
        receivesEvents(this.element, hit) ||
        this.left.some(each => each === hit || isOfSameDrawing(each, hit)) ||
        (this.isAtPlace && comesWithPointer(hit, { x, y }));
      this.missed = this.element.isConnected && !isReached ? describe(hit) : undefined;
    }
    if (this.missed === undefined) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
}
