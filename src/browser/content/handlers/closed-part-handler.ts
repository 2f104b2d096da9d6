import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { sendToMain } from '../send-to-main.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** Components that come closed with the page show nobody what is chosen in them. What is written there are keys. */
export class ClosedFieldHandler extends ContentEventHandler {
  constructor(store: ContentStore) {
    super('input', 'Closed Field Handler', store);
  }

  override handle(event: Event): void {
    const field = getEventPath(event)[0] as HTMLElement;
    const isSeen = event instanceof InputEvent || field.matches('input, select, textarea');
    if (!isSeen && event.isTrusted && this.isListening())
      sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'fault' });
  }
}
