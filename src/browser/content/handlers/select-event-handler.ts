import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray, isSelect } from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** What is chosen from the browser's own lists. */
export class SelectEventHandler extends ContentEventHandler {
  private readonly chosen = new WeakMap<HTMLSelectElement, ReadonlySet<HTMLOptionElement>>();

  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('input', 'Select Event Handler', store, selectorCache);
  }

  override handle(event: Event): void {
    const path = getEventPath(event);
    const select = path[0] as Element;
    if (!event.isTrusted || !isSelect(select) || !this.isListening()) return;
    const option = this.findChosen(select);
    if (this.isOutsideWalkthrough(select) || (!option && select.selectedOptions.length)) return;
    const xPath = createXpathFromPathArray(path);
    const cache = this.getSelectorCache();
    sendRecordMessage({
      ...createRecordEventMessage(select, 'record', 'input', xPath, timeStampOf(event), cache),
      inputValue: option?.value ?? '',
      selectedIndex: option?.index ?? -1,
      selectedText: option?.text,
    });
  }

  /** Of a list that takes several, the option that was added; nothing when one was taken away. */
  private findChosen(select: HTMLSelectElement): HTMLOptionElement | undefined {
    if (!select.multiple) return select.selectedOptions[0];
    const before =
      this.chosen.get(select) ?? new Set([...select.options].filter(option => option.defaultSelected));
    const now = [...select.selectedOptions];
    this.chosen.set(select, new Set(now));
    return now.find(option => !before.has(option));
  }
}
