/*
 * Turns a change in a select element into input records, one for each choice needed to repeat it.
 * A pointerdown notes what was pressed, and the input event that follows uses this to tell pointer
 * from keyboard. For lists with multiple choice, the selection is remembered per element and
 * compared with the next one.
 */
import type { ElementFullSelectorCache } from '../../../find/index.ts';
import { createXpathFromPathArray, isSelect } from '../../../model/page/dom/index.ts';
import { getEventPath } from '../adjust-target.ts';
import type { ContentStore } from '../content-store.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { ContentEventHandler } from './content-event-handler.ts';

/** What is chosen from the browser's own lists. */
export class SelectEventHandler extends ContentEventHandler {
  private readonly chosen = new WeakMap<HTMLSelectElement, ReadonlySet<HTMLOptionElement>>();

  private pressed: EventTarget | undefined;

  constructor(store: ContentStore, selectorCache?: ElementFullSelectorCache) {
    super('input', 'Select Event Handler', store, selectorCache);
    this.listenTo('pointerdown', event => {
      this.pressed = event.isTrusted ? getEventPath(event)[0] : undefined;
    });
  }

  override handle(event: Event): void {
    const path = getEventPath(event);
    const select = path[0] as Element;
    if (!event.isTrusted || !isSelect(select) || !this.isListening()) return;
    // Stands before the walkthrough check, so the remembered selection stays current even when
    // nothing is recorded.
    const choices = this.findChoices(select);
    if (this.isOutsideWalkthrough(select)) return;
    const xPath = createXpathFromPathArray(path);
    const isPressed = this.pressed === select;
    this.pressed = undefined;
    // Three choices from an event at time 1000 get the times 1000, 1001 and 1002.
    choices.forEach((option, at) => {
      // Records are told apart by their time.
      const time = timeStampOf(event) + at;
      sendRecordMessage({
        ...createRecordEventMessage(select, 'record', 'input', xPath, time, this.getSelectorCache()),
        inputValue: option?.value ?? '',
        selectedIndex: option?.index ?? -1,
        selectedText: option?.text,
        ...(isPressed ? { isPressed } : !select.multiple && { isByKey: true }),
      });
    });
  }

  /** What has to be chosen one after the other to come to the same; nothing stands for clearing the list. */
  private findChoices(select: HTMLSelectElement): (HTMLOptionElement | undefined)[] {
    const now = [...select.selectedOptions];
    if (!select.multiple) return [now[0]];
    // At the first change no earlier selection is known, so the options selected by default stand
    // in for it.
    const before =
      this.chosen.get(select) ?? new Set([...select.options].filter(option => option.defaultSelected));
    this.chosen.set(select, new Set(now));
    // From A and B to B and C, A is lost: clear, then B, then C. From A to A and C, only C is
    // recorded.
    const hasLost = [...before].some(option => !option.selected);
    // Each choice is added to those that are there.
    return hasLost ? [undefined, ...now] : now.filter(option => !before.has(option));
  }
}
