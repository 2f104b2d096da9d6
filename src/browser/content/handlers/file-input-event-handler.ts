import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { isFileInput } from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { sendFiles } from '../records/file-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** Files that are given to the page. */
export class FileInputEventHandler extends ContentEventHandler {
  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    // A component keeps the change to itself.
    super('input', 'File Input Event Handler', store, selectorCache);
  }

  override handle(event: Event): void {
    const input = getEventPath(event)[0] as HTMLInputElement;
    if (!event.isTrusted || !isFileInput(input) || !input.files?.length || !this.isListening()) return;
    if (this.isOutsideWalkthrough(input)) return;
    sendFiles(event, input, input.files, this.getSelectorCache());
  }
}
