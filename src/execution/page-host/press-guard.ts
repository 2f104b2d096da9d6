import { describe, receivesEvents } from './readiness.ts';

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

/** Comes after all of the page's own listeners: a page with a menu of its own has shown it. */
const keepClosed = (event: Event): void => event.preventDefault();

/**
 * Between the look at an element and the press of the button the page may move something else under the pointer. Such a
 * press is kept from the page and can be made again.
 */
export class PressGuard {
  private element: Element | undefined;
  private missed: string | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  watch(element: Element, keepsMenuClosed = false): void {
    this.end();
    if (keepsMenuClosed) addEventListener('contextmenu', keepClosed);
    this.element = element;
    this.missed = undefined;
    for (const type of pressEvents) addEventListener(type, this.judge, { capture: true });
    this.timer = setTimeout(() => this.end(), longestWatchMs);
  }

  end(): string | undefined {
    clearTimeout(this.timer);
    removeEventListener('contextmenu', keepClosed);
    for (const type of pressEvents) removeEventListener(type, this.judge, { capture: true });
    this.element = undefined;
    return this.missed;
  }

  private judge = (event: Event): void => {
    if (!event.isTrusted || !this.element) return;
    if (event.type === 'pointerdown') {
      const hit = event.composedPath()[0] as Element;
      // A page that reacts to the pointer before may have put another element in its place.
      this.missed =
        this.element.isConnected && !receivesEvents(this.element, hit) ? describe(hit) : undefined;
    }
    if (this.missed === undefined) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
}
