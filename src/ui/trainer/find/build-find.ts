import { createSelectorUsingAncestor, toFindOneDescriptor } from '../../../find/selectors/index.ts';
import {
  ConfidenceLevel,
  type ElementSelector,
  type FindConfiguration,
  type FindDescriptor,
  type FindOptions,
  isSimpleElementSelectorCommonKeys,
} from '../../../model/page/index.ts';
import {
  type AutoHealOptions,
  hasAncestorAttributeOptionSelected,
  hasOptionsSelected,
  hasOrdinalOptionSelected,
  type RepeatedElementOption,
  type SelectorRole,
  toOrdinalPreference,
  toPropertyPreferences,
} from '../../../trainer/store/find-configuration/options.ts';
import type {
  ChosenSelector,
  SelectorSearchResult,
} from '../../../trainer/store/find-configuration/search-result.ts';
import { commonRepeatSelectorKeys, type RepeatFilterResult } from './filter-repeats.ts';

interface BuiltFind {
  findDescriptor: FindDescriptor;
  findOptions?: FindOptions;
  selectorSearchResult: SelectorSearchResult;
}

/** The find of the element that the user has picked and described. */
export function buildFindFromSelection(
  searchResult: SelectorSearchResult,
  options: readonly RepeatedElementOption[],
  confidenceLevel: ConfidenceLevel | undefined,
  filterResult: RepeatFilterResult,
  shadowParentsFindingConfidence?: ConfidenceLevel,
  autoHealOptions?: AutoHealOptions,
  /** What the find had before and the form does not ask about. */
  kept: FindOptions = {},
): BuiltFind {
  const selector = chooseSelector(searchResult, options, filterResult);
  const common = hasOrdinalOptionSelected(options)
    ? commonRepeatSelectorKeys(selector, filterResult)
    : undefined;
  const findDescriptor = toFindOneDescriptor(selector as never);
  const configure = (descriptor: FindDescriptor, role: SelectorRole) => {
    const configuration = configurationOf(role, options, descriptor.selector, common);
    if (configuration) descriptor.configuration = configuration;
  };
  configure(findDescriptor, 'target');
  for (const ancestor of findDescriptor.auxiliaryDescriptors ?? []) configure(ancestor, 'ancestor');

  const trainingHints = buildTrainingHints(searchResult, confidenceLevel, shadowParentsFindingConfidence);
  const findOptions: FindOptions = {
    ...kept,
    // Without conditions the element is found by its looks, for which these say nothing.
    ...(autoHealOptions && hasOptionsSelected(options) && waitAndHeal(autoHealOptions)),
    ...(trainingHints && { trainingHints }),
  };
  return {
    findDescriptor,
    ...(Object.keys(findOptions).length > 0 && { findOptions }),
    selectorSearchResult: searchResult,
  };
}

export const waitAndHeal = ({ timeoutSeconds, isAutoHealAuthorized }: AutoHealOptions): FindOptions => ({
  waitUntil: { timeoutSeconds },
  autoHealOptions: { isAutoHealAuthorized },
});

function chooseSelector(
  { chosenElementSelectorCandidate, chosenGroupSelectorCandidate }: SelectorSearchResult,
  options: readonly RepeatedElementOption[],
  { chosenRepeat }: RepeatFilterResult,
): ChosenSelector | undefined {
  const picked = chosenElementSelectorCandidate?.selector;
  if (!hasOptionsSelected(options)) return picked;
  if (chosenRepeat && !chosenRepeat.chosen) {
    const { targetSelector, ancestorSelector } = chosenRepeat;
    return ancestorSelector ? createSelectorUsingAncestor(targetSelector, ancestorSelector) : targetSelector;
  }
  const isAboutGroup = hasOrdinalOptionSelected(options) || hasAncestorAttributeOptionSelected(options);
  return isAboutGroup ? chosenGroupSelectorCandidate?.selector : picked;
}

/** What the repeats do not have in common says nothing about the one at a position. */
function configurationOf(
  role: SelectorRole,
  options: readonly RepeatedElementOption[],
  selector: ElementSelector,
  common: Record<string, string[]> | undefined,
): FindConfiguration | undefined {
  const shared = common?.[selector?.uuid ?? ''];
  const cleared = shared
    ? Object.keys(selector).filter(key => isSimpleElementSelectorCommonKeys(key) && !shared.includes(key))
    : [];
  const propertyPreferences = toPropertyPreferences(role, options, cleared);
  const ordinalPreference = toOrdinalPreference(role, options);
  if (!propertyPreferences && !ordinalPreference) return undefined;
  return {
    ...(propertyPreferences && { propertyPreferences }),
    ...(ordinalPreference && { ordinalPreference }),
  };
}

type TrainingHints = NonNullable<FindOptions['trainingHints']>;

/** What a later look at the step needs to know of the pick; nothing where there is nothing to say. */
function buildTrainingHints(
  { timeTakenMillis, promptSelectionIntent, selectionRepeats }: SelectorSearchResult,
  confidenceLevel: ConfidenceLevel | undefined,
  shadowParentsFindingConfidence: ConfidenceLevel | undefined,
): TrainingHints | undefined {
  const role = (selectionRepeats.find(({ chosen }) => chosen) ?? selectionRepeats[0])?.groupSelectorRole;
  const hints: TrainingHints = {
    ...(timeTakenMillis && { selectorEvalMillis: timeTakenMillis }),
    ...(shadowParentsFindingConfidence && { shadowParentsFindingConfidence }),
    ...(confidenceLevel && confidenceLevel !== ConfidenceLevel.HIGH && { confidenceLevel }),
    ...(promptSelectionIntent && { repeatedElementDetected: [role ?? 'target'] }),
  };
  return Object.keys(hints).length > 0 ? hints : undefined;
}
