import { ElementFullSelectorCache } from '../../../find/index.ts';
import { membersOf } from '../../../model/page/dom/index.ts';
import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import { shouldListenForTrainedStep } from '../../../trainer/store/apis/listening.ts';
import { WALKTHROUGH_TARGET_ATTRIBUTE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import type { ActiveWalkthroughContext } from '../../../trainer/store/slices/walkthrough.ts';
import type { ContentStore } from '../content-store.ts';
import { sendToMain } from '../send-to-main.ts';

const tellAgainMs = 5_000;
let toldAt = Number.NEGATIVE_INFINITY;

/** Whoever works in the page would else take it for recorded. */
export function tellOfFault(error: unknown): void {
  console.warn('vorn could not record what was done in this page.', error);
  // The pointer may bring it up with each move.
  if (performance.now() - toldAt < tellAgainMs) return;
  toldAt = performance.now();
  sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'fault' });
}

/** A fault of ours must not reach the page, which may watch over its own faults. */
export const safely =
  <Given extends unknown[]>(listener: (...given: Given) => void) =>
  (...given: Given): void => {
    try {
      listener(...given);
    } catch (error) {
      tellOfFault(error);
    }
  };

const ofHands =
  /^(?:auxclick|beforeinput|click|composition|contextmenu|dblclick|drag|drop|key|mouse|paste|pointer|wheel)/;

/** Pages, and the browser where it fills in a form, also send events that tell of no key and no place. */
const isBare = (event: Event): boolean =>
  ofHands.test(event.type) && Object.getPrototypeOf(event) === Event.prototype;

/** Heard in each component that an event passes, it would count several times. */
const isAtItsEnd = (event: Event): boolean =>
  event.currentTarget === window || event.composedPath().at(-1) === event.currentTarget;

/** Listens to the page without ever keeping an event from it. */
export class ContentEventHandler {
  private readonly listeners: [type: keyof WindowEventMap, listener: EventListener][] = [];
  private listening = new AbortController();

  constructor(
    readonly eventType: keyof WindowEventMap | undefined,
    readonly name: string,
    protected readonly store: ContentStore,
    protected selectorCache?: ElementFullSelectorCache,
  ) {
    if (eventType) this.listenTo(eventType, event => this.handle(event));
  }

  /** For as long as it is registered, in this order. */
  protected listenTo<Type extends keyof WindowEventMap>(
    type: Type,
    listener: (event: WindowEventMap[Type]) => void,
  ): void {
    const hear = safely(listener);
    this.listeners.push([
      type,
      event => !isBare(event) && isAtItsEnd(event) && hear(event as WindowEventMap[Type]),
    ]);
  }

  /** Once, however often it is called: overlays are drawn anew with it. */
  register(): void {
    this.listening.abort();
    this.listening = new AbortController();
    this.listenIn(window);
  }
  unregister(): void {
    this.listening.abort();
  }

  /** Until it is unregistered. */
  listenIn(place: Window | ShadowRoot): void {
    const { signal } = this.listening;
    for (const [type, listener] of this.listeners)
      place.addEventListener(type, listener, { capture: true, signal });
  }

  handle(_event: Event): void {
    throw new Error(
      'Derived classes must implement a handle(event) function or else override register() and unregister() functions',
    );
  }

  getSelectorCache(): ElementFullSelectorCache {
    this.selectorCache ??= new ElementFullSelectorCache();
    return this.selectorCache;
  }

  /** Events of the page become steps now. */
  protected isListening(): boolean {
    return shouldListenForTrainedStep(this.store.getState());
  }

  /** A guided tour lets the user touch only what its present step is about. */
  protected isOutsideWalkthrough(target: Element): boolean {
    const { isInProgress, activeContext } = this.store.getState().walkthrough;
    if (!isInProgress) return false;
    const inTrainer: `${ActiveWalkthroughContext}` = 'TRAINER';
    return activeContext === inTrainer || !membersOf(target).hasAttribute(WALKTHROUGH_TARGET_ATTRIBUTE);
  }
}
