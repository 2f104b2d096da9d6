/*
 * Turns a picked element and its search result into two lists of conditions, a short one to begin
 * with and a full one. Conditions saved in the step, from its find or its tab, are then laid over
 * both lists in the same way, so the two never disagree about a saved condition. Without a target
 * or a search result both lists are empty.
 */
import { constructRepeatedElementOptions } from '../../../trainer/store/find-configuration/offered-options.ts';
import {
  getOrdinalOption,
  isRepeatedElementAttributeOption,
  type RepeatedElementOption,
} from '../../../trainer/store/find-configuration/options.ts';
import {
  reconstructOptionsFromTab,
  reconstructRepeatedElementOptions,
} from '../../../trainer/store/find-configuration/saved-options.ts';
import type { SelectorSearchResult } from '../../../trainer/store/find-configuration/search-result.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';

type Options = RepeatedElementOption[];

/** The conditions to begin with, and all that there are; those that the step has already are checked. */
export function buildRepeatedElementOptions(
  target: SelectionTarget | undefined,
  customPositionEnabled?: boolean,
): [core: Options, all: Options] {
  const result: SelectorSearchResult | undefined = target?.selectorSearchResult;
  if (!target || !result) return [[], []];
  const { findDescriptor, findOptions, tabSelector } = target;
  // The two runs differ only in the `full` flag: false gives the core list at index 0, true the
  // whole list at index 1. Later steps map over both and must keep this order.
  let lists = [false, true].map(full =>
    constructRepeatedElementOptions(result as never, result.selectionRepeats, full, customPositionEnabled),
  );
  if (findDescriptor) {
    const saved = reconstructRepeatedElementOptions(findDescriptor, findOptions);
    lists = lists.map(list => withSaved(list, saved));
    // With a saved text condition only, and a result that is not deferred, the place is dropped
    // from both lists. A saved place keeps it.
    const offersPosition =
      result.deferred || getOrdinalOption(saved) || (!saved.length && !result.reconstructed);
    if (!offersPosition) lists = lists.map(list => list.filter(isRepeatedElementAttributeOption));
  }
  if (tabSelector) {
    const saved = reconstructOptionsFromTab(tabSelector);
    lists = lists.map(list => withSaved(list, saved));
  }
  return [lists[0]!, lists[1]!];
}

/** A condition whose attribute the element has lost is still one, until the user takes it away. */
function withSaved(list: Options, saved: Options): Options {
  const byKey = new Map(saved.map(option => [option.key, option]));
  // A saved option takes the seat of the offered one with its key, so the order stays. Offered
  // [text, class] with saved [class, id] gives [text, saved class, saved id].
  const offered = list.map(option => byKey.get(option.key) ?? option);
  return [...offered, ...saved.filter(({ key }) => !list.some(option => option.key === key))];
}
