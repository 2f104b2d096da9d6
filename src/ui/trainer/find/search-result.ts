/*
 * Builds search results for elements and tabs without searching the page, from what a saved step
 * still holds. They have the same form as those of a real search, so code that works on results
 * need not tell them apart, though `reconstructed` marks them. The found selector stands in for
 * the chosen element and its group alike, and an element gets a single repeat. The time and the
 * sign of repeated elements come from the training hints in the find options.
 */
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
import type { SelectorRole } from '../../../trainer/store/find-configuration/options.ts';
import type {
  ChosenSelector,
  SelectionRepeat,
  SelectorSearchResult,
} from '../../../trainer/store/find-configuration/search-result.ts';

/** A search that takes longer is cut off. */
const SEARCH_TIMEOUT_MS = 500;

const hintsOf = (findOptions: FindOptions | undefined) => findOptions?.trainingHints ?? {};

/**
 * The only repeat is also the chosen one. A missing target selector becomes an empty object, so
 * readers can access its fields without a check.
 */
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
  // Without hints the time is 0, which never counts as a timeout, and the role of the repeat falls
  // back to 'target'.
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
  // A tab saved without a uuid gets a new one on each call, so two results for the same tab can
  // differ in it. Keep the result where the identity matters.
  const selector = { uuid: uuid ?? uuidV4(), url, title } as unknown as ElementSelector;
  const { selectorEvalMillis = 0 } = hintsOf(findOptions);
  // Tabs have no repeats, so filtering starts from an empty list.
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
  // The very same object goes back, with its real repeats, since the user's choice among them
  // still counts.
  if (result.promptSelectionIntent) return result;
  const selector = getFoundElementSelectors(findDescriptor) as ChosenSelector | undefined;
  // The rebuilt result comes first and is then overwritten: it is made without find options, so
  // its time would be 0 and its role 'target'. Time and timeout are taken from the given result,
  // and the role follows from whether the descriptor has an ancestor.
  return {
    ...reconstructElementSearchResult(findDescriptor),
    didTimeout: result.didTimeout ?? false,
    promptSelectionIntent: false,
    timeTakenMillis: result.timeTakenMillis ?? 0,
    selectionRepeats: [repeatOf(selector, hasAncestor(findDescriptor) ? 'ancestor' : 'target')],
  };
}
