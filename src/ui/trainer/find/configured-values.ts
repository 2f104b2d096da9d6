import { isAutoHealAuthorized, type TabSelector } from '../../../model/page/index.ts';
import type { ConfiguredFind } from '../../../trainer/store/actions/find-configuration.ts';
import {
  DEFAULT_IS_AUTO_HEAL_AUTHORIZED,
  DEFAULT_WAIT_UNTIL_TIMEOUT_SECONDS,
  FIELD__IS_AUTO_HEAL_AUTHORIZED,
  FIELD__REPEATED_ELEMENT_OPTIONS,
  FIELD__WAIT_UNTIL_TIMEOUT_SECONDS,
  type RepeatedElementOption,
  toPropertyPreferences,
} from '../../../trainer/store/find-configuration/options.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';

/** What the find configuration form edits. */
export interface FindConfigurationValues {
  [FIELD__REPEATED_ELEMENT_OPTIONS]: RepeatedElementOption[];
  [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]: number;
  [FIELD__IS_AUTO_HEAL_AUTHORIZED]: boolean;
}

/** What the target says already. All conditions are shown at once only if one of the less common is in use. */
export function toInitialValues(
  target: SelectionTarget,
  core: RepeatedElementOption[],
  all: RepeatedElementOption[],
): FindConfigurationValues {
  const { findOptions = {} } = target;
  const { waitUntil } = findOptions;
  const isRare = all.some(option => option.checked && !core.some(({ key }) => key === option.key));
  return {
    [FIELD__REPEATED_ELEMENT_OPTIONS]: isRare || !core.length ? all : core,
    [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]: waitUntil?.timeoutSeconds ?? DEFAULT_WAIT_UNTIL_TIMEOUT_SECONDS,
    // A find with conditions heals unless it was told not to; one that gets them now has to be told.
    [FIELD__IS_AUTO_HEAL_AUTHORIZED]: waitUntil
      ? isAutoHealAuthorized({ findOptions })
      : DEFAULT_IS_AUTO_HEAL_AUTHORIZED,
  };
}

/** Every condition, those that the user has touched as they are now. */
export const withAll = (
  all: RepeatedElementOption[],
  shown: RepeatedElementOption[],
): RepeatedElementOption[] => all.map(option => shown.find(({ key }) => key === option.key) ?? option);

/** What the form does not ask about. */
export function keptOptions({ findOptions = {} }: SelectionTarget) {
  const { waitUntil: _wait, autoHealOptions: _heal, trainingHints: _hints, ...kept } = findOptions;
  return kept;
}

export function configureTab(
  { tabSelector, findOptions, selectorSearchResult }: SelectionTarget,
  options: readonly RepeatedElementOption[],
  timeoutSeconds: number,
): ConfiguredFind {
  const { configuration: _, ...tab } = (tabSelector ?? {}) as TabSelector & { configuration?: object };
  const propertyPreferences = toPropertyPreferences('target', options);
  return {
    selectorSearchResult,
    tabSelector: { ...tab, ...(propertyPreferences && { configuration: { propertyPreferences } }) },
    findOptions: { ...findOptions, ...(propertyPreferences && { waitUntil: { timeoutSeconds } }) },
  };
}
