import { ElementFullSelectorCache, isConfigured } from '../../find/index.ts';
import { createXPathFromElement, isSelect } from '../../model/page/dom/index.ts';
import type { SelectionTarget } from '../../trainer/store/slices/selections.ts';
import { renderFoundElementOverlay } from './overlay/found-element.ts';
import { selectOption } from './overlay/select-option.ts';
import { getElementMatchingSelectionTarget } from './overlay/selection-target.ts';
import { simulateClickAndHold, simulateRelease } from './overlay/simulate-release.ts';
import { createRecordEventMessage, sendRecordMessage } from './records/record-message.ts';

type SelectionOf = Parameters<typeof selectOption>;

interface Metadata {
  inputData?: unknown;
  selectOptionType?: SelectionOf[1];
  selectionSelector?: SelectionOf[2];
  variables?: SelectionOf[3];
}

export interface Interaction {
  actionType: string;
  metadata?: Metadata;
  target?: SelectionTarget;
}

/** By step type: what the trainer does in the page on the user's behalf. */
const interactions: Record<
  string,
  (element: HTMLElement, metadata: Metadata, target: SelectionTarget) => unknown
> = {
  enter_text: (element, { inputData }, target) => enterText(element, String(inputData ?? ''), target),
  select: (element, { selectOptionType = 'exact', selectionSelector = {}, variables }) =>
    isSelect(element) && selectOption(element, selectOptionType, selectionSelector, variables),
  click_hold: element => simulateClickAndHold(element),
  release: element => simulateRelease(element),
};

export function interactWithTarget({ actionType, metadata = {}, target = {} }: Interaction): void {
  const [element] = [getElementMatchingSelectionTarget(target)].flat();
  const interact = Object.hasOwn(interactions, actionType) ? interactions[actionType] : undefined;
  if (!element || !interact) {
    console.warn(
      `vorn could not carry out "${actionType}": ${element ? 'unknown here' : 'no such element'}.`,
    );
    return;
  }
  renderFoundElementOverlay(element);
  interact(element as HTMLElement, metadata, target);
}

/** Writing it makes the step, as if the user had written it. */
function enterText(element: HTMLElement, inputValue: string, target: SelectionTarget): void {
  const { variable, findDescriptor, findOptions } = target;
  const xPath = createXPathFromElement(element);
  const now = performance.timeOrigin + performance.now();
  const cache = new ElementFullSelectorCache();
  const message = createRecordEventMessage(element, 'record', 'input', xPath, now, cache);
  write(element, inputValue);
  // Whoever has been asked which of several fields is meant has said how it is found.
  const answer = isConfigured(findDescriptor) && { findDescriptor, findOptions };
  sendRecordMessage({ ...message, inputValue, variable, ...answer });
}

function write(element: HTMLElement, text: string): void {
  element.focus();
  if (element.isContentEditable) {
    getSelection()?.selectAllChildren(element);
    document.execCommand('insertText', false, text);
    return;
  }
  // Past the setters that frameworks lay over their fields, so that these notice the change.
  const prototype = Object.getPrototypeOf(element);
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(element, text);
  element.dispatchEvent(new Event('input', { bubbles: true, composed: true }));
  element.dispatchEvent(new Event('change', { bubbles: true }));
}
