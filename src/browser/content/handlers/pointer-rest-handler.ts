/*
 * Has the element under the pointer described ahead of a possible press, once the pointer has
 * rested there. Each trusted pointerover restarts a single timer, which leads to an idle callback
 * that does the describing if the pointer is still there. In between, moves, presses and wheel
 * turns go on to the hover openers and the pointer functions, which hear of them at once.
 */
import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { membersOf } from '../../../model/page/dom/index.ts';
import type { ContentStore } from '../content-store.ts';
import type { HoverOpeners } from '../hover-openers.ts';
import { endArrival, passBy, seeArrival } from '../pointer-classes.ts';
import { noteMove, notePress, seeUnderPointer } from '../pointer-followers.ts';
import { pressedElement } from '../pressed-element.ts';
import { describeAtRest } from '../records/element-description.ts';
import { ContentEventHandler, safely } from './content-event-handler.ts';

/** Whoever presses something has the pointer on it for longer. */
const restMs = 40;

/** Reading how an element is found takes longer than a press may: it is done while the pointer rests there. */
export class PointerRestHandler extends ContentEventHandler {
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly openers: HoverOpeners,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super('pointerover', 'Pointer Rest Handler', store, selectorCache);
    // Long lists draw new entries under the pointer.
    this.listenTo('pointermove', event => {
      noteMove(event);
      if (!event.buttons) this.openers.move(event);
    });
    this.listenTo('pointerdown', () => {
      endArrival();
      notePress();
    });
    this.listenTo('wheel', () => this.openers.forget());
  }

  override handle(given: Event): void {
    const event = given as PointerEvent;
    if (!event.isTrusted || !this.isListening()) return;
    // Coming to a new element cancels the wait for the one before: after three elements crossed
    // within 40 ms, only the last still has a timer. This stands before the check for held
    // buttons, so a drag also ends a wait that had begun.
    clearTimeout(this.timer);
    seeUnderPointer(event);
    if (event.buttons) return;
    const { target } = pressedElement(event);
    if (target) {
      this.openers.pass(target, event.composedPath(), event);
      seeArrival(target, event.relatedTarget);
    }
    const describe = safely(() => {
      // The idle callback may come well after the 40 ms, so whether the pointer is still there is
      // asked only now.
      if (!target || !membersOf(target).matches(':hover')) {
        passBy();
        return;
      }
      endArrival();
      describeAtRest(target, this.getSelectorCache());
    });
    this.timer = setTimeout(() => requestIdleCallback(describe), restMs);
  }

  override unregister(): void {
    clearTimeout(this.timer);
    passBy();
    this.openers.end();
    super.unregister();
  }
}
