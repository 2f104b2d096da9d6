/*
 * Checks the path from a picked element to the find that is saved, with five buttons as the
 * example. The conditions first narrow the repeats in filterSelectionRepeats, and its result is
 * then passed to buildFindFromSelection together with the same selection and the same conditions.
 * Two further tests cover elements within rows and the time limit of a rebuilt search result. The
 * fixtures are shared, so changing a text or the picked index shifts the expected places in
 * several cases.
 */
import { expect, test } from 'vitest';
import {
  type ElementSelector,
  getAncestorDescriptor,
  PropertyComparator,
} from '../../../model/page/index.ts';
import type { RepeatedElementOption } from '../../../trainer/store/find-configuration/options.ts';
import type { SelectorSearchResult } from '../../../trainer/store/find-configuration/search-result.ts';
import { buildFindFromSelection } from './build-find.ts';
import { filterSelectionRepeats } from './filter-repeats.ts';
import { reconstructElementSearchResult } from './search-result.ts';

/**
 * `more` is spread last, so it can replace the uuid 'group', by which the tests tell which
 * selector a find was built from.
 */
const selector = (text: string, more = {}): ElementSelector =>
  ({
    selector_type: 'element',
    tag_name: 'button',
    text,
    class_name: 'buy',
    uuid: 'group',
    ...more,
  }) as never;

/** Five buttons, of which the third one was picked. */
const texts = ['Buy', 'Buy 2', 'Buy', 'Sell', 'Buy'];
/**
 * The chosen, the group and each repeated selector have uuids of their own, though the first two
 * share text and class.
 */
const picked: SelectorSearchResult = {
  chosenElementSelectorCandidate: { selector: selector('Buy', { uuid: 'picked', id: 'third' }) },
  chosenGroupSelectorCandidate: { selector: selector('Buy') },
  promptSelectionIntent: true,
  selectionRepeats: texts.map((text, index) => ({
    index,
    chosen: index === 2,
    groupSelectorRole: 'target',
    targetSelector: selector(text, { uuid: `repeat-${index}` }),
  })),
};

/**
 * `selectorPropertyValue` stays 'Buy' while `value` varies, so the cases show that `value` is what
 * gets compared.
 */
const hasText = (
  value: string,
  comparator: PropertyComparator = PropertyComparator.EQUALS,
): RepeatedElementOption => ({
  checked: true,
  key: 'text',
  selectorRole: 'target',
  selectorPropertyKey: 'text',
  selectorPropertyName: 'Text',
  selectorPropertyValue: 'Buy',
  comparator,
  value,
});
const at = (position: number, ascending = true): RepeatedElementOption => ({
  checked: true,
  key: 'position',
  selectorRole: 'target',
  position,
  ascending,
});

// Indexes count from 0, places from 1. 'Buy' equals the texts at 0, 2 and 4, where the picked
// index 2 comes second; with "contains", 1 joins in and it comes third. A place does not lower
// `attributeFilteredCount`: 5 without a text, 3 with 'Buy'. Only one button reads 'Sell', so its
// second place is empty and the position is 0.
test.each<[string, RepeatedElementOption[], number[], object]>([
  ['nothing', [], [0, 1, 2, 3, 4], { chosenRepeatPosition: 3, chosenRepeatAscending: true }],
  ['a text', [hasText('Buy')], [0, 2, 4], { chosenRepeatPosition: 2 }],
  [
    'part of a text',
    [hasText('Buy', PropertyComparator.CONTAINS)],
    [0, 1, 2, 4],
    { chosenRepeatPosition: 3 },
  ],
  ['a place', [at(2)], [1], { attributeFilteredCount: 5 }],
  ['a place among those with the text', [hasText('Buy'), at(1, false)], [4], { attributeFilteredCount: 3 }],
  ['a place that does not exist', [hasText('Sell'), at(2)], [], { chosenRepeatPosition: 0 }],
])('asked for %s', (_, options, expected, result) => {
  const filter = filterSelectionRepeats(picked, options);
  expect(filter.finalFilteredRepeats.map(({ index }) => index)).toEqual(expected);
  expect(filter).toMatchObject(result);
});

/** All have the class, not all the text. */
const placedAt = (position: number) => ({
  ordinalPreference: { position, ascending: true },
  propertyPreferences: { text: { intended: false } },
});
const byText = { propertyPreferences: { text: { comparator: 'equals', intended: true, value: 'Buy' } } };

// Without a place the picked element's own selector is kept. Place 3 is the picked button, and the
// group's selector is expected; place 1 is another button, so the find takes that repeat's
// selector, 'repeat-0'.
test.each<[string, RepeatedElementOption[], string, object | undefined]>([
  ['nothing', [], 'picked', undefined],
  ['a text', [hasText('Buy')], 'picked', byText],
  ['a place', [at(3)], 'group', placedAt(3)],
  ['another one than the picked one', [at(1)], 'repeat-0', placedAt(1)],
])('the find of %s', (_, options, uuid, configuration) => {
  const { findDescriptor, findOptions } = buildFindFromSelection(
    picked,
    options,
    undefined,
    filterSelectionRepeats(picked, options),
  );
  expect(findDescriptor.selector?.uuid).toBe(uuid);
  expect(findDescriptor.configuration).toEqual(configuration);
  expect(findOptions).toEqual({ trainingHints: { repeatedElementDetected: ['target'] } });
});

test('the find of an element in a row knows its way from the row', () => {
  // Row index 0 becomes `li[1]`, as XPath counts from 1. The row's path is the beginning of the
  // button's path, which the relative path depends on.
  const inRow = (index: number) => ({
    index,
    chosen: index === 0,
    groupSelectorRole: 'ancestor' as const,
    targetSelector: selector('Buy', { xpath: `//html[1]/ul[1]/li[${index + 1}]/button[1]` }),
    ancestorSelector: selector('Row', { xpath: `//html[1]/ul[1]/li[${index + 1}]`, uuid: `row-${index}` }),
  });
  const rows = { ...picked, selectionRepeats: [inRow(0), inRow(1)] };
  // The role 'ancestor' applies the place to the rows and not to the buttons: the last of two rows
  // is 'row-1', although the picked button is in the first.
  const last: RepeatedElementOption[] = [{ ...at(1, false), selectorRole: 'ancestor' } as never];
  const filter = filterSelectionRepeats(rows, last);
  const { findDescriptor } = buildFindFromSelection(rows, last, undefined, filter);
  // `//html[1]/ul[1]/li[2]/button[1]` without its row `//html[1]/ul[1]/li[2]` leaves
  // `./button[1]`.
  expect(findDescriptor.selector.relative_xpath).toBe('./button[1]');
  expect(getAncestorDescriptor(findDescriptor)).toMatchObject({
    selector: { uuid: 'row-1' },
    configuration: { ordinalPreference: { position: 1, ascending: false } },
  });
});

// The limit itself still counts as in time: 500 is not over 500, 501 is.
test.each([
  [500, false],
  [501, true],
])('a search that took %s ms', (selectorEvalMillis, didTimeout) => {
  const hints = { trainingHints: { selectorEvalMillis } };
  const result = reconstructElementSearchResult({ selector: selector('Buy') } as never, hints);
  expect(result).toMatchObject({ didTimeout, promptSelectionIntent: false });
});
