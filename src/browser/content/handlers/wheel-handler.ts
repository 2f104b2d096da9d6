import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import type { ContentStore } from '../content-store.ts';
import { sendToMain } from '../send-to-main.ts';
import { ContentEventHandler, safely } from './content-event-handler.ts';

/** A page that moves its content itself does it by then, or at least begins to. */
const scrollingMs = 300;

/**
 * Scrolling needs no step: whatever is pressed next is scrolled to. Maps and drawings zoom with the wheel, and no step
 * holds that.
 */
export class WheelHandler extends ContentEventHandler {
  private hasTold = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(store: ContentStore) {
    super('wheel', 'Wheel Handler', store);
    this.listenTo('scroll', () => this.forget());
  }

  override unregister(): void {
    super.unregister();
    this.forget();
  }

  private forget(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  override handle(event: Event): void {
    if (this.hasTold || this.timer || !event.isTrusted || !this.isListening()) return;
    this.timer = setTimeout(
      safely(() => this.tell(event)),
      scrollingMs,
    );
  }

  private tell({ defaultPrevented }: Event): void {
    this.timer = undefined;
    // Otherwise the browser had nothing to scroll there.
    if (!defaultPrevented) return;
    this.hasTold = true;
    sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'wheel' });
  }
}
