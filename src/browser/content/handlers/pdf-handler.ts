import { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray } from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** A PDF that is embedded as a plug-in; in a frame it is a page like others. */
export function isEmbeddedPdf(element: Element): boolean {
  if (!element.matches('embed, object')) return false;
  const { type, src, data } = element as HTMLEmbedElement & HTMLObjectElement;
  return type === 'application/pdf' || /\.pdf(?:$|[?#])/i.test(src ?? data);
}

/**
 * The test browser offers embedded PDFs behind a button that no step could find. The Enter key does the same wherever
 * the button lies.
 */
export class PdfHandler extends ContentEventHandler {
  constructor(store: ContentStore) {
    super('pointerup', 'PDF Handler', store, new ElementFullSelectorCache());
  }

  override handle(event: Event): void {
    const path = getEventPath(event);
    const pdf = path[0] as Element;
    if (!event.isTrusted || !this.isListening()) return;
    if (!isEmbeddedPdf(pdf) || this.isOutsideWalkthrough(pdf)) return;
    const xPath = createXpathFromPathArray(path);
    const cache = this.getSelectorCache();
    const key = { key: 'Enter', altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };
    sendRecordMessage({
      ...createRecordEventMessage(pdf, 'record', 'keypress', xPath, timeStampOf(event), cache),
      keyInfoArray: [key],
    });
  }
}
