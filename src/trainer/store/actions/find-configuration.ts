import type { BackgroundRequest } from '../action.ts';
import type { SelectionRepeat } from '../find-configuration/offered-options.ts';
import type { SelectionTarget } from '../slices/selections.ts';

export const B_SUBMIT_REPEATED_ELEMENT_CONFIGURATION = 'B_SUBMIT_REPEATED_ELEMENT_CONFIGURATION';
export const B_HIGHLIGHT_REPEATED_ELEMENTS = 'B_HIGHLIGHT_REPEATED_ELEMENTS';

export type ConfiguredFind = Pick<
  SelectionTarget,
  'findDescriptor' | 'findOptions' | 'selectorSearchResult' | 'tabSelector'
>;

/** The user has said which of several like elements is meant; the form that asked for an element goes on. */
export const submitRepeatedElementConfiguration = (find: ConfiguredFind): BackgroundRequest => ({
  type: B_SUBMIT_REPEATED_ELEMENT_CONFIGURATION,
  find,
});

/** The form goes on with the element as it was picked. */
export const skipRepeatedElementConfiguration = (): BackgroundRequest => ({
  type: B_SUBMIT_REPEATED_ELEMENT_CONFIGURATION,
});

/** Frames, in the page, the elements that fulfil the conditions so far. */
export const highlightRepeatedElements = (
  repeats: readonly SelectionRepeat[],
  chosen?: SelectionRepeat,
): BackgroundRequest => ({
  type: B_HIGHLIGHT_REPEATED_ELEMENTS,
  elementHighlights: repeats.map((repeat, position) => ({
    index: position + 1,
    role: repeat.index === chosen?.index ? 'chosen' : 'other',
    xpath: repeat.targetSelector.xpath,
  })),
});
