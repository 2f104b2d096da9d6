import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import type { ContentStore } from '../content-store.ts';
import { PageChange } from '../page-change.ts';
import { sendToMain } from '../send-to-main.ts';
import { ContentEventHandler, safely } from './content-event-handler.ts';

/** Links open in a tab of their own with it. What a page does with it, as closing an entry, no step holds. */
export class MiddleClickHandler extends ContentEventHandler {
  constructor(store: ContentStore) {
    super('auxclick', 'Middle Click Handler', store);
  }

  override handle(event: Event): void {
    const isMiddle = (event as PointerEvent).button === 1;
    const isOnLink = event.composedPath().some(node => node instanceof Element && node.matches('a[href]'));
    if (!isMiddle || isOnLink || !event.isTrusted || !this.isListening()) return;
    const change = new PageChange();
    const tell = safely(() => {
      if (change.end() || event.defaultPrevented)
        sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'middle-click' });
    });
    // The page has heard of it by then.
    setTimeout(tell);
  }
}
