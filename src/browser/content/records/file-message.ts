import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXPathFromElement } from '../../../model/page/dom/index.ts';
import { chosenFiles } from '../chosen-files.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from './record-message.ts';

/** Files that somebody has given to the page, as a choice in the field. */
export function sendFiles(
  event: Event,
  input: HTMLInputElement,
  files: FileList,
  cache: ElementFullSelectorCache,
): void {
  const xPath = createXPathFromElement(input);
  sendRecordMessage({
    ...createRecordEventMessage(input, 'record', 'set-files', xPath, timeStampOf(event), cache),
    files: [...files].map(file => ({
      name: file.name,
      size: file.size,
      type: file.type,
      url: chosenFiles.keep(file),
    })),
    multiple: input.multiple,
  });
}
