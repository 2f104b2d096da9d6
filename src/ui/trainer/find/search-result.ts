import {
  getAncestorSelector,
  getFoundElementSelectors,
  getTargetSelector,
  hasAncestor,
  isRepeatedElementDetected,
} from '../../../find/selectors/index.ts';
import {
  type ElementSelector,
  type FindDescriptor,
  type FindOptions,
  type TabSelector,
  uuidV4,
} from '../../../model/page/index.ts';
import type { SelectionRepeat } from '../../../trainer/store/find-configuration/offered-options.ts';
import type { SelectorRole } from '../../../trainer/store/find-configuration/options.ts';

export type { SelectionRepeat } from '../../../trainer/store/find-configuration/offered-options.ts';

/** One element, or the pair of it and the container around it. */
export type ChosenSelector = ElementSelector | ElementSelector[];

/** What the test browser says of an element that was picked there. */
export interface SelectorSearchResult {
  chosenElementSelectorCandidate?: { selector?: ChosenSelector | undefined };
  /** Of all elements that are like the picked one. */
  chosenGroupSelectorCandidate?: { selector?: ChosenSelector | undefined };
  selectionRepeats: SelectionRepeat[];
  /** There are several, and the user says which one is meant. */
  promptSelectionIntent?: boolean;
  didTimeout?: boolean;
  timeTakenMillis?: number;
  otherElementSelectorCandidates?: unknown[];
  targetType?: 'element' | 'tab';
  /** Made from a saved step, not from a pick. */
  reconstructed?: boolean;
  /** A saved configuration may still be given a position. */
  deferred?: boolean;
}

/** A search that takes longer is cut off. */
const SEARCH_TIMEOUT_MS = 500;

const hintsOf = (findOptions: FindOptions | undefined) => findOptions?.trainingHints ?? {};

function repeatOf(selector: ChosenSelector | undefined, groupSelectorRole: SelectorRole): SelectionRepeat {
  return {
    index: 0,
    chosen: true,
    targetSelector: getTargetSelector(selector as never) ?? ({} as ElementSelector),
    ancestorSelector: getAncestorSelector(selector as never),
    availableAttrProps: {},
    groupSelectorRole,
  };
}

/** A step that was saved earlier has no search result any more; its configuration works on one like it. */
export function reconstructElementSearchResult(
  findDescriptor: FindDescriptor,
  findOptions?: FindOptions,
): SelectorSearchResult {
  const { selectorEvalMillis = 0, repeatedElementDetected } = hintsOf(findOptions);
  const selector = getFoundElementSelectors(findDescriptor) as ChosenSelector | undefined;
  return {
    chosenElementSelectorCandidate: { selector },
    chosenGroupSelectorCandidate: { selector },
    didTimeout: selectorEvalMillis > SEARCH_TIMEOUT_MS,
    promptSelectionIntent: isRepeatedElementDetected(findOptions),
    selectionRepeats: [repeatOf(selector, repeatedElementDetected?.[0] ?? 'target')],
    otherElementSelectorCandidates: [],
    reconstructed: true,
    targetType: 'element',
    timeTakenMillis: selectorEvalMillis,
  };
}

export function reconstructTabSearchResult(
  { uuid, url = '', title = '' }: TabSelector,
  findOptions?: FindOptions,
): SelectorSearchResult {
  const selector = { uuid: uuid ?? uuidV4(), url, title } as unknown as ElementSelector;
  const { selectorEvalMillis = 0 } = hintsOf(findOptions);
  return {
    chosenElementSelectorCandidate: { selector },
    chosenGroupSelectorCandidate: { selector },
    didTimeout: selectorEvalMillis > SEARCH_TIMEOUT_MS,
    promptSelectionIntent: isRepeatedElementDetected(findOptions),
    selectionRepeats: [],
    otherElementSelectorCandidates: [],
    reconstructed: true,
    targetType: 'tab',
    timeTakenMillis: selectorEvalMillis,
  };
}

/**
 * Where nobody has to be asked which element is meant, the descriptor says all there is to know.
 * For forms that hosts add.
 */
export function reconstructSearchResultFromDescriptor(
  result: SelectorSearchResult,
  findDescriptor: FindDescriptor,
): SelectorSearchResult {
  if (result.promptSelectionIntent) return result;
  const selector = getFoundElementSelectors(findDescriptor) as ChosenSelector | undefined;
  return {
    ...reconstructElementSearchResult(findDescriptor),
    didTimeout: result.didTimeout ?? false,
    promptSelectionIntent: false,
    timeTakenMillis: result.timeTakenMillis ?? 0,
    selectionRepeats: [repeatOf(selector, hasAncestor(findDescriptor) ? 'ancestor' : 'target')],
  };
}
