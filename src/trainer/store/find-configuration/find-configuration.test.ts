/*
 * Covers the find form from both ends: the options offered for a picked element, and those rebuilt
 * from a saved step. The round trip test joins the two by saving selected options into a
 * descriptor and reading them back. The remaining tests check older waits, awaited tabs, the
 * actions on offer and the details of a step.
 */
import { expect, test } from 'vitest';
import { type FindDescriptor, type FindOptions, PropertyComparator } from '../../../model/page/index.ts';
import { getFindActionTypes } from './action-types.ts';
import { produceDescriptorDetails } from './descriptor-details.ts';
import { constructRepeatedElementOptions } from './offered-options.ts';
import {
  getOrdinalOption,
  hasAncestorAttributeOptionSelected,
  type RepeatedElementOption,
  toOrdinalPreference,
  toPropertyPreferences,
} from './options.ts';
import { reconstructOptionsFromTab, reconstructRepeatedElementOptions } from './saved-options.ts';
import type { SelectionRepeat } from './search-result.ts';

/**
 * Both parts have more than one attribute of a kind, so the tests show which one is taken first
 * and which come only with the full list.
 */
const row = { uuid: 'row', class_name: 'row', ng_class: 'wide' };
const cell = { uuid: 'cell', text: 'Pay', aria_label: 'Pay now', id: 'pay', xpath: '/td' };

/**
 * With a chosen index outside the range no element would be marked as chosen.
 */
const repeats = (count: number, chosen: number): SelectionRepeat[] =>
  Array.from({ length: count }, (_, index) => ({
    index,
    chosen: index === chosen,
    targetSelector: cell,
    groupSelectorRole: 'target',
  }));

/**
 * Shortens an option to one line, so that an expected list shows order, role and value together.
 * Only ordinal options have a position, which tells the two kinds apart.
 */
const briefly = (options: RepeatedElementOption[]) =>
  options.map(option =>
    'position' in option
      ? `${option.key} ${option.position} from ${option.ascending ? 'first' : 'last'}`
      : `${option.key}=${option.value}`,
  );

test.each([
  ['nothing without a group', {}, repeats(3, 0), true, []],
  [
    'one text and one class of each part, then what else the parts have',
    { chosenGroupSelectorCandidate: { selector: [cell, row] as [object, object] } },
    repeats(3, 0),
    true,
    [
      'target:text=Pay',
      'ancestor:class_name=row',
      'ancestor:position 1 from first',
      'target:aria_label=Pay now',
      'target:id=pay',
      'ancestor:ng_class=wide',
    ],
  ],
  [
    'the last one counted from the end; an empty text says nothing',
    { chosenGroupSelectorCandidate: { selector: { ...cell, text: '' } } },
    repeats(3, 2),
    false,
    ['target:aria_label=Pay now', 'target:position 1 from last'],
  ],
  [
    'no place in the middle',
    { chosenGroupSelectorCandidate: { selector: cell } },
    repeats(3, 1),
    false,
    ['target:text=Pay'],
  ],
  [
    'tabs by title and address',
    { chosenGroupSelectorCandidate: { selector: { title: 'Shop', url: '' } }, targetType: 'tab' },
    [],
    true,
    ['target:title=Shop'],
  ],
  [
    'every name of a mobile element, but no path that could not be kept',
    { chosenGroupSelectorCandidate: { selector: { android: { text: 'Pay', class: 'B', xpath: '//B' } } } },
    [],
    true,
    ['target:text=Pay', 'target:class=B'],
  ],
])('offers %s', (_, selection: object, all, full, expected) => {
  // The order is part of the expectation: core attributes, then the place, then the rest.
  expect(briefly(constructRepeatedElementOptions(selection, all, full))).toEqual(expected);
});

test('a place in the middle is offered where places are free to choose', () => {
  const selection = { chosenGroupSelectorCandidate: { selector: cell } };
  // The last argument lifts the limit to the first and last place. Index 1 of 4 is neither, and
  // becomes position 2 from the start.
  const options = constructRepeatedElementOptions(selection, repeats(4, 1), false, true);
  expect(getOrdinalOption(options)).toMatchObject({ position: 2, ascending: true });
});

const contains = PropertyComparator.CONTAINS;

test('what is selected goes into the find descriptor and comes back', () => {
  // Without the full list the options are the text, the class name and the place. Filtering out
  // the class name leaves exactly the two that are destructured. With two parts the place belongs
  // to the ancestor.
  const [text, place] = constructRepeatedElementOptions(
    { chosenGroupSelectorCandidate: { selector: [cell, row] } },
    repeats(3, 0),
    false,
  ).filter(option => !option.key.endsWith('class_name'));
  const selected = [
    { ...text, checked: true, comparator: contains },
    { ...place, checked: true },
  ] as never;
  // The target keeps its attributes in its own configuration, while the place goes to the
  // auxiliary descriptor of the row, matching the role of each option.
  const findDescriptor: FindDescriptor = {
    type: 'find_one',
    selector: cell,
    configuration: { propertyPreferences: toPropertyPreferences('target', selected, ['id', 'text']) ?? {} },
    auxiliaryDescriptors: [
      { selector: row, configuration: { ordinalPreference: toOrdinalPreference('ancestor', selected) } },
    ],
  } as never;
  // Both keys were passed as cleared, but text is selected as well, and a selected key overwrites
  // its cleared entry. Only id stays marked as not intended.
  expect(findDescriptor.configuration?.propertyPreferences).toEqual({
    id: { intended: false },
    text: { intended: true, comparator: contains, value: 'Pay' },
  });
  // The cleared id does not come back, as only intended preferences become options.
  expect(reconstructRepeatedElementOptions(findDescriptor)).toEqual(selected);
  // The ancestor has only a place selected, which is no attribute, so it has no property
  // preferences to save either.
  expect(hasAncestorAttributeOptionSelected(selected)).toBe(false);
  expect(toPropertyPreferences('ancestor', selected)).toBeUndefined();
});

test('waits of older steps stand for conditions, until the step has real ones', () => {
  // The properties are keyed by the uuids of the cell and the row. The xpath is listed to show
  // that a key which cannot be a simple condition is left out.
  const wait = (timeoutSeconds: number): FindOptions => ({
    waitUntil: { timeoutSeconds, properties: { cell: ['text', 'xpath'], row: ['class_name'] } },
  });
  const plain = { type: 'find_one', selector: cell, auxiliaryDescriptors: [{ selector: row }] } as never;
  const configured = {
    ...(plain as object),
    configuration: { propertyPreferences: { id: { intended: true } } },
  } as never;
  // The older wait holds no values, so they are read from the selectors.
  expect(briefly(reconstructRepeatedElementOptions(plain, wait(30)))).toEqual([
    'target:text=Pay',
    'ancestor:class_name=row',
  ]);
  // A timeout of zero means no wait, and its properties are ignored.
  expect(reconstructRepeatedElementOptions(plain, wait(0))).toEqual([]);
  // A single preference on the target is enough to set the whole wait aside, the row's class
  // included. It has no value of its own, so the cell's id is used.
  expect(briefly(reconstructRepeatedElementOptions(configured, wait(30)))).toEqual(['target:id=pay']);
});

test('the conditions of an awaited tab', () => {
  // The title has an entry that is not marked as intended, so only the URL is expected back. Its
  // value is the saved part of the address, not the full address of the tab.
  const preferences = { url: { intended: true, comparator: contains, value: '/done' }, title: {} };
  const tab = {
    title: 'Shop',
    url: 'https://shop/done',
    configuration: { propertyPreferences: preferences },
  };
  expect(reconstructOptionsFromTab(tab)).toEqual([
    expect.objectContaining({ selectorPropertyName: 'URL', comparator: contains, value: '/done' }),
  ]);
});

test('steps offer the actions that what they know is enough for', () => {
  // No account features are passed, so these are the options that need none.
  const offered = (type?: string) => getFindActionTypes(type, []).map(({ action }) => action);
  expect(offered('click')).toEqual(offered('release'));
  expect(offered('click')).not.toContain('enter-text');
  expect(offered('enter_text')).toHaveLength(1);
  // An unknown step type gets the full choice.
  expect(offered()).toHaveLength(8);
});

test('the details of an element are those it was last accepted with', () => {
  const override = { selector: { uuid: 'cell', xpath: '/td', id: 'new' }, accepted: true };
  const overrides = { cell: { selector_overrides: [override] } };
  const descriptor = { type: 'find_one', selector: cell };
  // The override changes the id alone, so the other details still come from the cell. The
  // descriptor has no container, hence no ancestor details.
  const { targetDetails, ancestorDetails } = produceDescriptorDetails('click', descriptor, overrides);
  expect(targetDetails?.map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'Aria Label: Pay now',
    'ID: new',
    'Text: Pay',
    'XPath: /td',
  ]);
  expect(ancestorDetails).toBeUndefined();
  expect(produceDescriptorDetails('echo', descriptor, {})).toEqual({});
});
