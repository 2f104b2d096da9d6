import { request } from '../background-requests.ts';
import type { SelectionRepeat } from '../find-configuration/search-result.ts';
import type { SelectionTarget } from '../slices/selections.ts';

export type ConfiguredFind = Pick<
  SelectionTarget,
  'findDescriptor' | 'findOptions' | 'selectorSearchResult' | 'tabSelector'
>;

/** The user has said which of several like elements is meant; the form that asked for an element goes on. */
export const submitRepeatedElementConfiguration = request(
  'B_SUBMIT_REPEATED_ELEMENT_CONFIGURATION',
  (find?: ConfiguredFind) => ({ find }),
);

/** The form goes on with the element as it was picked. */
export const skipRepeatedElementConfiguration = () => submitRepeatedElementConfiguration();

/** Frames, in the page, the elements that fulfil the conditions so far. */
export const highlightRepeatedElements = request(
  'B_HIGHLIGHT_REPEATED_ELEMENTS',
  (repeats: readonly SelectionRepeat[], chosen?: SelectionRepeat) => ({
    elementHighlights: repeats.map((repeat, position) => ({
      index: position + 1,
      role: repeat.index === chosen?.index ? 'chosen' : 'other',
      xpath: repeat.targetSelector.xpath,
    })),
  }),
);
