import { ContentToMainAction } from '../../../trainer/store/apis/content-actions.ts';
import type { ContentStore } from '../content-store.ts';
import { sendToMain } from '../send-to-main.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** The browser asks where a file is to be saved, or for a folder. No step answers that. */
export class FileWindowHandler extends ContentEventHandler {
  constructor(store: ContentStore) {
    super('vorn-file-window', 'File Window Handler', store);
  }

  override handle(): void {
    if (this.isListening()) sendToMain({ action: ContentToMainAction.NOT_RECORDED, deed: 'file-window' });
  }
}
