import { ElementFullSelectorCache } from '../../../find/index.ts';
import type { ContentStore } from '../content-store.ts';
import { ContentEventHandler } from './content-event-handler.ts';

export class PdfHandler extends ContentEventHandler {
  constructor(store: ContentStore) {
    super('pointerup', 'PDF Handler', store, new ElementFullSelectorCache());
  }
  override handle(): void {}
}
