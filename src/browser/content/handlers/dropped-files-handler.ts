import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { isFileInput, membersOf } from '../../../model/page/dom/index.ts';
import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { sendFiles } from '../records/file-message.ts';
import { sendToMain } from '../send-to-main.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** Files from the desktop. Most places that take them have a field for people who would rather choose them. */
export class DroppedFilesHandler extends ContentEventHandler {
  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('drop', 'Dropped Files Handler', store, selectorCache);
  }

  override handle(event: Event): void {
    const { files } = (event as DragEvent).dataTransfer ?? {};
    if (!event.isTrusted || !files?.length || !this.isListening()) return;
    const path = getEventPath(event).filter(
      node => node instanceof Element || node instanceof Document || node instanceof ShadowRoot,
    );
    // The browser gives it the files, and tells of it.
    if (isFileInput(path[0] as Element)) return;
    const input = fileInputBeside(path);
    if (input) sendFiles(event, input, files, this.getSelectorCache());
    else sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'dropped-files' });
  }
}

/** The nearest one, unless others are as near. */
function fileInputBeside(path: readonly (Element | Document | ShadowRoot)[]): HTMLInputElement | undefined {
  for (const around of path) {
    const inputs = membersOf(around).querySelectorAll<HTMLInputElement>('input[type=file]');
    if (inputs.length) return inputs.length === 1 ? inputs[0] : undefined;
  }
  return undefined;
}
