import { beforeEachRecord } from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** Keeps back what is not complete yet. It has to stand before what is done next. */
export abstract class PendingEventHandler extends ContentEventHandler {
  private forget: (() => void) | undefined;

  protected abstract flush(): void;

  override register(): void {
    super.register();
    this.forget = beforeEachRecord(() => this.flush());
  }
  override unregister(): void {
    this.flush();
    super.unregister();
    this.forget?.();
  }
}
