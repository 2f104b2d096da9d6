import { ElementFullSelectorCache } from '../../../find/index.ts';
import { membersOf } from '../../../model/page/dom/index.ts';
import { shouldListenForTrainedStep } from '../../../trainer/store/apis/listening.ts';
import { WALKTHROUGH_TARGET_ATTRIBUTE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import type { ActiveWalkthroughContext } from '../../../trainer/store/slices/walkthrough.ts';
import type { ContentStore } from '../content-store.ts';

/** A fault of ours must not reach the page, which may watch over its own faults. */
export const safely =
  <Given extends unknown[]>(listener: (...given: Given) => void) =>
  (...given: Given): void => {
    try {
      listener(...given);
    } catch (error) {
      console.warn('vorn could not record what was done in this page.', error);
    }
  };

/** Listens to the page without ever keeping an event from it. */
export class ContentEventHandler {
  private readonly listener = safely((event: Event) => this.handle(event));

  constructor(
    readonly eventType: keyof WindowEventMap | undefined,
    readonly name: string,
    protected readonly store: ContentStore,
    protected selectorCache?: ElementFullSelectorCache,
  ) {}

  register(): void {
    if (this.eventType) window.addEventListener(this.eventType, this.listener, true);
  }
  unregister(): void {
    if (this.eventType) window.removeEventListener(this.eventType, this.listener, true);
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
