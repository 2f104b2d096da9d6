import {
  ElementSelectorStore,
  type FoundElementSelectors,
  getAncestorSelector,
  getFullElementSelector,
  getTargetSelector,
} from '../../find/selectors/index.ts';
import {
  buildFindDescriptor,
  createAndRegisterSelector,
  type FlowItem,
  type ItemWith,
  StepType,
} from '../../model/steps/index.ts';
import type { EventContext } from '../host/recorder.ts';
import { trainingContext } from '../host/training-context.ts';
import { segmentEventPayload } from '../store/action.ts';
import {
  deactivateSelectionMessage,
  INTERACT_WITH_CONTENT,
  queryOverlayMessage,
} from '../store/apis/content-actions.ts';
import type { SelectorSearchResult } from '../store/find-configuration/search-result.ts';
import { getFlowSteps } from '../store/selectors.ts';
import {
  promptSelectionIntent,
  type SelectionTarget,
  setSelectionTarget,
} from '../store/slices/selections.ts';
import { dispatch, getState } from '../store/store.ts';

/** A picked element, as its page tells of it. */
export type PickMessage = ItemWith<
  Pick<SelectionTarget, 'availableAttrProps' | 'availableCssProps' | 'selectorSearchResult'> & {
    selectionType?: string;
    skipAssertionForm?: boolean;
    overlappingElementsIndex?: number;
  }
>;

/**
 * What a picked element offers to the forms. Its selectors get the identity that the recording knows them by, or
 * one that the recording takes over once a step is made of them.
 */
function constructTargetFromEventMessage(
  message: PickMessage,
  contextInfo: EventContext | undefined,
): SelectionTarget {
  const { selectors } = getFlowSteps(getState()).flowSelectors;
  const store = Object.assign(new ElementSelectorStore(), { selectors: { ...selectors } });
  const { elementSelectors, selectorPrototype, shadowParents, shadowParentsFindingConfidence } = message;
  return {
    availableAttrProps: message.availableAttrProps,
    availableCssProps: message.availableCssProps,
    contextInfo,
    findDescriptor: buildFindDescriptor(
      store,
      elementSelectors,
      selectorPrototype,
      shadowParents,
      shadowParentsFindingConfidence,
    ),
    listener: message.listener,
    selectionType: message.selectionType,
    selectorSearchResult: withRegisteredSelectors(message.selectorSearchResult, store),
    ...(shadowParentsFindingConfidence && {
      findOptions: { trainingHints: { shadowParentsFindingConfidence } },
    }),
    shadowParents,
  };
}

/** Whatever the user may still choose as the element that was meant can become a step's selector. */
function withRegisteredSelectors(
  searchResult: SelectorSearchResult | undefined,
  store: ElementSelectorStore,
): SelectorSearchResult | undefined {
  if (!searchResult?.promptSelectionIntent) return searchResult;
  const register = (selector: FoundElementSelectors) => createAndRegisterSelector(store, selector);
  const registered = (candidate: SelectorSearchResult['chosenElementSelectorCandidate']) =>
    candidate?.selector ? { ...candidate, selector: register(candidate.selector) } : candidate;
  return {
    ...searchResult,
    chosenElementSelectorCandidate: registered(searchResult.chosenElementSelectorCandidate),
    chosenGroupSelectorCandidate: registered(searchResult.chosenGroupSelectorCandidate),
    selectionRepeats: searchResult.selectionRepeats?.map(repeat => {
      const full = register(getFullElementSelector(repeat.targetSelector, repeat.ancestorSelector));
      return {
        ...repeat,
        targetSelector: getTargetSelector(full)!,
        ancestorSelector: getAncestorSelector(full),
      };
    }),
  };
}

const shouldPromptForIntent = (message: PickMessage): boolean =>
  Boolean(message.selectorSearchResult?.promptSelectionIntent);

/** The user has picked an element: its form opens, or the question which of several like it was meant. */
export function handleRecordSelection(message: PickMessage, contextInfo: EventContext | undefined): void {
  const target = constructTargetFromEventMessage(message, contextInfo);
  if (shouldPromptForIntent(message)) {
    dispatch(promptSelectionIntent(target));
    void trainingContext.sendMessageToAllFramesOfActiveTabs(queryOverlayMessage(target));
    return;
  }
  const isOverlapping = message.overlappingElementsIndex !== undefined;
  const meta = isOverlapping ? segmentEventPayload('Overlapping Element Selected') : undefined;
  dispatch(setSelectionTarget(target, message.skipAssertionForm, meta));
  void trainingContext.sendMessageToAllFramesOfActiveTabs(deactivateSelectionMessage());
}

/** Acts on the picked element in its page. */
async function interactInContentPaneWithSelectionTarget(
  actionType: string,
  metadata: object,
  target: SelectionTarget = getState().selections.target,
): Promise<void> {
  if (trainingContext.getCurrentTab() === null) return;
  const message = { action: INTERACT_WITH_CONTENT, actionType, metadata, target };
  const { contextInfo } = target;
  if (contextInfo?.tabId != null) {
    await trainingContext.sendMessageToTabAndFrame(message, contextInfo.tabId, contextInfo.frameId);
  } else await trainingContext.sendMessageToRootFrameOfCurrentTab(message);
}

/** The variable whose value is on the way into a field; the page will tell of it. */
let inserted: FlowItem['variable'];

export function insertTextInContentPane(text: string, target?: SelectionTarget): Promise<void> {
  inserted = target?.variable as FlowItem['variable'];
  return interactInContentPaneWithSelectionTarget(StepType.ENTER_TEXT, { inputData: text }, target);
}

/** Nothing for a variable that only the page speaks of: it would be given its value at the next replay. */
export function takeInsertedVariable(told: FlowItem['variable']): FlowItem['variable'] {
  if (!told || inserted?.name !== told.name) return undefined;
  const variable = inserted;
  inserted = undefined;
  return variable;
}
