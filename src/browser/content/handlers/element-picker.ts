import type { ElementFullSelectorCache, SelectorSearchResult } from '../../../find/index.ts';
import {
  createXPathFromElement,
  getAttributePropertyMap,
  getCssPropertyMap,
  membersOf,
} from '../../../model/page/dom/index.ts';
import { WALKTHROUGH_TARGET_ATTRIBUTE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import type { ContentStore } from '../content-store.ts';
import { elementAfterMove, focusedElement, isMove } from '../element-steps.ts';
import { hideNotice } from '../overlay/notice.ts';
import {
  hideSelectionHighlight,
  highlightSelection,
  positionSelectionHighlight,
} from '../overlay/selection-overlay.ts';
import { getSelectionRepeats } from '../overlay/selection-repeats.ts';
import { repeatingRole, searchSelector, withValueNames } from '../records/element-description.ts';
import { createRecordEventMessage, sendRecordMessage, timeStampOf } from '../records/record-message.ts';
import { tellOfFault } from './content-event-handler.ts';
import { OverlayHandler } from './overlay-handler.ts';

export interface ElementSelection {
  /** What the element is for. */
  mode: string;
  text?: string;
  subtext?: string;
}

/** An assertion can be saved with what the form would propose, by holding this key. */
const isInHurry = (event: UIEvent & { shiftKey: boolean }, mode: string): boolean =>
  mode === 'assert' && event.shiftKey;

/** What must not reach the page while an element is picked: its menus would close before they are picked from. */
const kept = [
  'pointerdown',
  'pointerup',
  'mousedown',
  'mouseup',
  'click',
  'dblclick',
  'contextmenu',
] as const;

/**
 * Lets the user point at the element that a form asks for. With the keyboard Tab and the arrows lead to it, and Enter
 * picks it.
 */
export class ElementPicker extends OverlayHandler {
  /** Elements lie on each other: the right button goes one further down. */
  private overlapIndex = 0;
  private top: Element | undefined;
  /** Where the keyboard is. */
  private reached: Element | undefined;

  constructor(
    private readonly selection: ElementSelection,
    store: ContentStore,
    selectorCache?: ElementFullSelectorCache,
  ) {
    super(selection.text, store, selectorCache, 'Element Picker', false, selection.subtext);
    this.listenTo('pointermove', event => this.highlight(event));
    this.listenTo('pointerout', ({ relatedTarget }) => {
      if (!relatedTarget) hideSelectionHighlight();
    });
    for (const type of kept) this.listenTo(type, event => this.keepFromPage(event));
    this.listenTo('keydown', event => this.handleKey(event));
    this.listenTo('focusin', () => this.reach(focusedElement()));
  }

  override register(): void {
    super.register();
    hideNotice();
  }

  private highlight(event: MouseEvent): void {
    this.checkAndApplyIframeHandling(event);
    // The frame under the pointer marks its own elements.
    if (this.shouldIgnoreClicks()) {
      hideSelectionHighlight();
      return;
    }
    const top = positionSelectionHighlight(event, this.isForWalkthrough());
    if (top !== this.top) this.overlapIndex = 0;
    this.top = top;
    if (this.overlapIndex) positionSelectionHighlight(event, this.isForWalkthrough(), this.overlapIndex);
  }

  private isForWalkthrough(): boolean {
    return this.store.getState().walkthrough.isInProgress;
  }

  private keepFromPage(event: MouseEvent): void {
    if (!event.isTrusted || this.shouldIgnoreClicks()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.type === 'contextmenu') {
      this.overlapIndex++;
      positionSelectionHighlight(event, this.isForWalkthrough(), this.overlapIndex);
    } else if (event.type === 'click') {
      this.pick(event, positionSelectionHighlight(event, this.isForWalkthrough(), this.overlapIndex));
    }
  }

  private handleKey(event: KeyboardEvent): void {
    const isPick = event.key === 'Enter' || event.key === ' ';
    if (!event.isTrusted || !(isPick || isMove(event.key))) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    const start = this.isForWalkthrough()
      ? (document.querySelector(`[${WALKTHROUGH_TARGET_ATTRIBUTE}]`) ?? focusedElement())
      : this.reached?.isConnected
        ? this.reached
        : focusedElement();
    if (isPick) this.pick(event, highlightSelection(start, this.isForWalkthrough()));
    else this.reach(elementAfterMove(start, event.key));
  }

  private reach(element: Element): void {
    this.reached = element;
    element.scrollIntoView({ block: 'nearest', behavior: 'instant' });
    highlightSelection(element, this.isForWalkthrough());
  }

  private pick(event: MouseEvent | KeyboardEvent, element: Element | undefined): void {
    if (!element) return;
    this.tell(event, element).catch(tellOfFault);
  }

  private async tell(event: MouseEvent | KeyboardEvent, element: Element): Promise<void> {
    const search = searchSelector(element);
    const xPath = createXPathFromElement(element);
    const cache = this.getSelectorCache();
    const message = createRecordEventMessage(
      element,
      'record',
      'mouse-select',
      xPath,
      timeStampOf(event),
      cache,
      { latestSearch: search },
    );
    const overlappingElementsIndex = this.overlapIndex || undefined;
    sendRecordMessage({
      ...message,
      elementSelectors: withValueNames(element, message.elementSelectors!),
      selectionType: 'element',
      availableAttrProps: withoutPassword(element, getAttributePropertyMap(element)),
      availableCssProps: getCssPropertyMap(element),
      selectorSearchResult: await describeSearch(element, search),
      skipAssertionForm: isInHurry(event, this.selection.mode),
      ...(overlappingElementsIndex && { overlappingElementsIndex }),
    });
  }
}

function withoutPassword(element: Element, values: Record<string, string>): Record<string, string> {
  if (!membersOf(element).matches('input[type=password]')) return values;
  const { value: _, ...shown } = values;
  return shown;
}

/** Without the elements themselves, which cannot leave the page. */
async function describeSearch(element: Element, search: SelectorSearchResult) {
  const { chosenElementSelectorCandidate: own, chosenGroupSelectorCandidate: group } = search;
  const root = membersOf(element).getRootNode();
  const selectionRepeats = group
    ? await getSelectionRepeats(group.selector, root instanceof ShadowRoot ? root : undefined)
    : [];
  const spoken = ({ selector }: typeof own) => ({ selector: withValueNames(element, selector) });
  return {
    chosenElementSelectorCandidate: spoken(own),
    ...(group && { chosenGroupSelectorCandidate: spoken(group) }),
    selectionRepeats,
    promptSelectionIntent: repeatingRole(search) !== undefined && selectionRepeats.length > 1,
    didTimeout: search.didTimeout,
    timeTakenMillis: search.timeTakenMillis,
    otherElementSelectorCandidates: [],
    targetType: 'element',
  };
}
