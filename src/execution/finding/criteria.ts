/*
 * Adds the intended property preferences of a step's element in brackets to the phrase for it,
 * each as a comparison.
 */
import { listOf } from '../../find/selectors/index.ts';
import {
  type FindElementDescriptor,
  getValueFromSelector,
  type Phrase,
  type PropertyPreferences,
  quoted,
  say,
} from '../../model/page/index.ts';
import {
  comparisonPhrase,
  ADDITIONAL_DETAIL_SELECTORS_HUMANIZED as labels,
} from '../../model/steps/index.ts';

/** What somebody has said of the element that a step means, behind the words for the element. */
export function withCriteria(element: Phrase, find: Pick<FindElementDescriptor, 'findTarget'>): Phrase {
  const { selector, configuration } = find.findTarget;
  const wanted = Object.entries<PropertyPreferences[string]>(configuration?.propertyPreferences ?? {}).filter(
    ([, preference]) => preference.intended,
  );
  // Nothing intended means no brackets at all.
  if (!selector || !wanted.length) return element;
  const criteria = wanted.map(([name, preference]) => {
    // A preference that is only marked as intended stands for equality with the recorded value, so
    // a recorded text "Save" is compared with "Save". An empty string counts as a given value.
    const { comparator = 'equals', value = getValueFromSelector(selector, name) } = preference;
    return comparisonPhrase(
      name === 'text' ? say`text` : (labels[name] ?? name),
      comparator,
      quoted(String(value)),
    );
  });
  return say`${element} (${listOf(criteria)})`;
}
