import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXPathFromElement, isFileInput } from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import { chosenFiles } from '../chosen-files.ts';
import type { ContentStore } from '../content-store.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** Files that are given to the page. */
export class FileInputEventHandler extends ContentEventHandler {
  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('change', 'File Input Event Handler', store, selectorCache);
  }

  override handle(event: Event): void {
    const input = getEventPath(event)[0] as HTMLInputElement;
    if (!event.isTrusted || !isFileInput(input) || !input.files?.length || !this.isListening()) return;
    if (this.isOutsideWalkthrough(input)) return;
    const xPath = createXPathFromElement(input);
    const cache = this.getSelectorCache();
    sendRecordMessage({
      ...createRecordEventMessage(input, 'record', 'set-files', xPath, timeStampOf(event), cache),
      files: [...input.files].map(file => ({
        name: file.name,
        size: file.size,
        type: file.type,
        url: chosenFiles.keep(file),
      })),
      multiple: input.multiple,
    });
  }
}
