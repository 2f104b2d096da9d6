/*
 * Holds the state behind the form that configures a find. Data runs one way: the picked target
 * gives the offered conditions, these give the form's values, and the watched values filter the
 * repeats, which are highlighted in the page during a live edit. The caller gets the form, the
 * values derived from it, and `readFind`, which builds the find from the current choices. The
 * memos keep each stage stable, because a new target runs through the whole chain down to the
 * form.
 */
import { useEffect, useMemo } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { shallowEqual } from 'react-redux';
import {
  type ConfiguredFind,
  highlightRepeatedElements,
} from '../../../trainer/store/actions/find-configuration.ts';
import {
  FIELD__IS_AUTO_HEAL_AUTHORIZED,
  FIELD__REPEATED_ELEMENT_OPTIONS,
  FIELD__WAIT_UNTIL_TIMEOUT_SECONDS,
  FindConfigurationEditMode,
  FindConfigurationElementMode,
} from '../../../trainer/store/find-configuration/options.ts';
import type { SelectorSearchResult } from '../../../trainer/store/find-configuration/search-result.ts';
import { getVariableCollections, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { buildFindFromSelection, waitAndHeal } from './build-find.ts';
import { confidenceOfCount } from './confidence-bar.tsx';
import {
  configureTab,
  type FindConfigurationValues,
  keptOptions,
  toInitialValues,
} from './configured-values.ts';
import { filterSelectionRepeats } from './filter-repeats.ts';
import { buildRepeatedElementOptions } from './offered-options.ts';
import { reconstructElementSearchResult } from './search-result.ts';

/**
 * One shared object, because a literal inside the hook would be new on each render and make the
 * filter run again.
 */
const NOTHING_FOUND: SelectorSearchResult = { selectionRepeats: [] };

/** Devices look for no elements like the picked one. */
function withSearchResult(target: SelectionTarget): SelectionTarget {
  // A target that has a result, or has no descriptor to build one from, is returned as it is.
  const { findDescriptor, findOptions, selectorSearchResult } = target;
  return selectorSearchResult || !findDescriptor
    ? target
    : {
        ...target,
        selectorSearchResult: reconstructElementSearchResult(findDescriptor, findOptions),
      };
}

const mapFindConfigurationState = (state: RootState) => ({
  picked: state.selections.target,
  isMobile: isMobileTrainingSession(state),
  variables: getVariableCollections(state).usableVariablesAsMap,
});

interface Wanted {
  editMode: FindConfigurationEditMode;
  isWaiting: boolean;
  _customPositionEnabled: boolean | undefined;
}

/** The picked element with what can be required of it, and the find that comes of what the user has chosen. */
export function useFindConfiguration({ editMode, isWaiting, _customPositionEnabled }: Wanted) {
  const dispatch = useAppDispatch();
  // The mapping returns a new object each time; shallowEqual compares its three values, so the
  // hook renders again only when one of them has changed.
  const { picked: given, isMobile, variables } = useAppSelector(mapFindConfigurationState, shallowEqual);
  // Memoized on the target from the store, since a rebuilt result is a new object and would
  // otherwise set off the later stages on each render.
  const target = useMemo(() => withSearchResult(given), [given]);
  const result: SelectorSearchResult = target.selectorSearchResult ?? NOTHING_FOUND;
  const [core, all] = useMemo(
    () => buildRepeatedElementOptions(target, _customPositionEnabled),
    [target, _customPositionEnabled],
  );
  const values = useMemo(() => toInitialValues(target, core, all), [target, core, all]);
  // With `values`, react-hook-form takes over new values when they change, so a newly picked
  // target replaces what the user has entered.
  const form = useForm<FindConfigurationValues>({ values });
  const options = useWatch({ control: form.control, name: FIELD__REPEATED_ELEMENT_OPTIONS });
  const [seconds, heals] = useWatch({
    control: form.control,
    name: [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS, FIELD__IS_AUTO_HEAL_AUTHORIZED],
  });
  const filter = useMemo(
    () => filterSelectionRepeats(result, options, variables),
    [result, options, variables],
  );

  const isLive = editMode === FindConfigurationEditMode.LIVE_EDIT;
  const isTab = result.targetType === 'tab';
  const mode = result.promptSelectionIntent
    ? FindConfigurationElementMode.REPEATED
    : FindConfigurationElementMode.SINGLE;
  // Only a live edit has repeats in the page to count and highlight; a single element needs
  // neither.
  const isCounted = isLive && mode === FindConfigurationElementMode.REPEATED;
  // The filter changes with each changed condition, so the highlight in the page follows the
  // checkboxes.
  useEffect(() => {
    if (isCounted) dispatch(highlightRepeatedElements(filter.finalFilteredRepeats, filter.chosenRepeat));
  }, [isCounted, filter, dispatch]);

  const picked = result.chosenElementSelectorCandidate?.selector;
  // A step that already has `waitUntil` keeps waiting even if the caller did not ask for it.
  const waitsAnyway = isWaiting || Boolean(target.findOptions?.waitUntil);
  // Reads the values of the render it was made in, so call the one from the latest render.
  const readFind = (): ConfiguredFind => {
    const autoHeal = { timeoutSeconds: Number(seconds), isAutoHealAuthorized: heals };
    // The form's waiting and healing options come last and win over kept ones of the same name.
    // Without waiting, false is spread, which adds nothing.
    const kept = { ...keptOptions(target), ...(waitsAnyway && waitAndHeal(autoHeal)) };
    // Tabs must be tested before `picked`: a rebuilt tab result has a chosen selector too and
    // would otherwise be built as an element's find.
    if (isTab) return configureTab(target, options, autoHeal.timeoutSeconds);
    // An element of a page inside an app has no conditions of its own.
    if (!picked) return { findDescriptor: target.findDescriptor, findOptions: kept };
    // The confidence is counted anew only in a live edit. Otherwise the saved level stays, as a
    // rebuilt result has just one repeat and its count would say nothing about the page.
    return buildFindFromSelection(
      result,
      options,
      isLive
        ? confidenceOfCount(filter.originalCount, filter.finalFilteredCount)
        : target.findOptions?.trainingHints?.confidenceLevel,
      filter,
      target.findOptions?.trainingHints?.shadowParentsFindingConfidence,
      autoHeal,
      kept,
    );
  };
  return {
    form,
    target,
    picked,
    options,
    all,
    filter,
    seconds,
    heals,
    mode,
    isMobile,
    isLive,
    isTab,
    isCounted,
    waitsAnyway,
    readFind,
  };
}
