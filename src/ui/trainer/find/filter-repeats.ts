import { getAncestorSelector, getTargetSelector } from '../../../find/selectors/index.ts';
import {
  compareStrings,
  type ElementSelector,
  getValueFromSelector,
  isSimpleElementSelectorCommonKeys,
} from '../../../model/page/index.ts';
import { safelyGeneratePatternPreview, type TemplateVariables } from '../../../model/page/template/index.ts';
import {
  getOrdinalOption,
  hasAttributeOptionSelected,
  isRepeatedElementAttributeOption,
  type RepeatedElementAttributeOption,
  type RepeatedElementOption,
  type SelectorRole,
} from '../../../trainer/store/find-configuration/options.ts';
import type {
  ChosenSelector,
  SelectionRepeat,
  SelectorSearchResult,
} from '../../../trainer/store/find-configuration/search-result.ts';

/** Of the elements like the picked one, those that fulfil the chosen conditions. */
export interface RepeatFilterResult {
  originalCount: number;
  attributeFilteredCount: number;
  finalFilteredCount: number;
  attributeFilteredRepeats: SelectionRepeat[];
  /** Also with the position counted. */
  finalFilteredRepeats: SelectionRepeat[];
  chosenRepeat: SelectionRepeat | undefined;
  /** From 1, among those with the right attributes; 0 without a chosen one. */
  chosenRepeatPosition: number;
  chosenRepeatAscending: boolean;
  attributeOptionSelected: boolean;
}

type Selector = ElementSelector | undefined;

const selectorOfRole = (selector: ChosenSelector | undefined, role: SelectorRole): Selector =>
  (role === 'target' ? getTargetSelector : getAncestorSelector)(selector as never);

const repeatSelector = (
  { targetSelector, ancestorSelector }: SelectionRepeat,
  role: SelectorRole,
): Selector => (role === 'target' ? targetSelector : ancestorSelector);

const valueOfKey = (selector: Selector, key: string) =>
  selector && getValueFromSelector(selector, key as keyof ElementSelector);

/** Whether one repeat passes one condition. What is not asked for, and what nobody can compare, holds back nothing. */
function repeatMatchesOption(
  option: RepeatedElementAttributeOption,
  role: SelectorRole,
  variables: TemplateVariables | undefined,
  chosenSelector: Selector,
  repeatSelector: Selector,
): boolean {
  const { checked, selectorRole, selectorPropertyKey: key, comparator, value } = option;
  if (!checked || selectorRole !== role || ['repeat_xpaths', 'app_state', 'other_attributes'].includes(key)) {
    return true;
  }
  const expected = safelyGeneratePatternPreview(value || valueOfKey(chosenSelector, key), variables ?? {});
  if (!expected) return true;
  const actual = valueOfKey(repeatSelector, key);
  return compareStrings(expected, actual, comparator);
}

export function filterSelectionRepeats(
  { selectionRepeats, chosenGroupSelectorCandidate }: SelectorSearchResult,
  options: readonly RepeatedElementOption[],
  variables?: TemplateVariables,
): RepeatFilterResult {
  const group = chosenGroupSelectorCandidate?.selector;
  const conditions = options.filter(isRepeatedElementAttributeOption);
  const passes = (repeat: SelectionRepeat) =>
    conditions.every(option => {
      const role = option.selectorRole;
      const [chosen, own] = [selectorOfRole(group, role), repeatSelector(repeat, role)];
      return repeatMatchesOption(option, role, variables, chosen, own);
    });
  const alike = selectionRepeats.filter(passes).sort((a, b) => a.index - b.index);

  const ordinal = getOrdinalOption(options);
  const isPlaced = Boolean(ordinal?.checked);
  const placed = ordinal && alike.at(ordinal.ascending ? ordinal.position - 1 : -ordinal.position);
  const chosenRepeat = isPlaced ? placed : (alike.find(({ chosen }) => chosen) ?? alike[0]);
  const finalFilteredRepeats = isPlaced ? (placed ? [placed] : []) : alike;

  const place = chosenRepeat ? alike.indexOf(chosenRepeat) : -1;
  // The last one of several is easier to name from the end.
  const isLast = alike.length > 1 && place === alike.length - 1;
  const ascending = isPlaced ? ordinal!.ascending : !isLast;
  return {
    originalCount: selectionRepeats.length,
    attributeFilteredCount: alike.length,
    finalFilteredCount: finalFilteredRepeats.length,
    attributeFilteredRepeats: alike,
    finalFilteredRepeats,
    chosenRepeat,
    chosenRepeatPosition: place < 0 ? 0 : ascending ? place + 1 : alike.length - place,
    chosenRepeatAscending: ascending,
    attributeOptionSelected: hasAttributeOptionSelected(options),
  };
}

/** By the selector's uuid: the attributes in which the filtered repeats are all like it. */
export function commonRepeatSelectorKeys(
  selector: ChosenSelector | undefined,
  { attributeFilteredRepeats }: Pick<RepeatFilterResult, 'attributeFilteredRepeats'>,
): Record<string, string[]> {
  const roles: SelectorRole[] = ['target', 'ancestor'];
  return Object.fromEntries(
    roles.flatMap(role => {
      const part = selectorOfRole(selector, role);
      if (!part?.uuid) return [];
      const repeats = attributeFilteredRepeats.filter(repeat => repeat.groupSelectorRole === role);
      const keys = Object.keys(part)
        .filter(isSimpleElementSelectorCommonKeys)
        .filter(key =>
          repeats.every(repeat => valueOfKey(repeatSelector(repeat, role), key) === valueOfKey(part, key)),
        )
        .sort();
      return keys.length ? [[part.uuid, keys]] : [];
    }),
  );
}
