import { expect, test } from 'vitest';
import { areSelectorsEqual, SELECTOR_EQUIVALENCE_IGNORED_KEYS } from './equality.ts';
import { isCompositeSelector } from './for-hosts.ts';
import { isSimpleElementSelector, isTabSelector } from './guards.ts';
import { validateAndSortSelectorOverrides } from './overrides.ts';
import type { ElementSelector } from './types.ts';
import { getValueFromSelector } from './value.ts';

const other = (...ids: string[]) => ids.map(id => ({ id, value: id, is_truncated: false }));

test.each<[string, ElementSelector, ElementSelector, withoutMap: boolean, withMap: boolean]>([
  [
    'identity and surroundings',
    { uuid: 'a', repeat_xpaths: ['x'], app_state: [] },
    { uuid: 'b' },
    true,
    true,
  ],
  ['class name', { class_name: 'a' }, { class_name: 'b' }, false, true],
  [
    'the value of a text field',
    { tag_name: 'INPUT', inputElementType: 'text', value: 'a' },
    { tag_name: 'INPUT', inputElementType: 'text', value: 'b' },
    false,
    true,
  ],
  [
    'the value of a button',
    { tag_name: 'button', value: 'a' },
    { tag_name: 'button', value: 'b' },
    false,
    false,
  ],
  [
    'the title of a text area',
    { tag_name: 'TextArea', title_attr: 'a' },
    { tag_name: 'TextArea' },
    false,
    true,
  ],
  ['the title of a link', { tag_name: 'a', title_attr: 'a' }, { tag_name: 'a' }, false, false],
  [
    'the order of other attributes',
    { other_attributes: other('a', 'b') },
    { other_attributes: other('b', 'a') },
    true,
    true,
  ],
  [
    'the number of other attributes',
    { other_attributes: other('a', 'b') },
    { other_attributes: other('a') },
    false,
    false,
  ],
  ['keys of which each side has another', { id: 'a' }, { name: 'a' }, false, false],
])('selectors that differ in %s', (_, a, b, withoutMap, withMap) => {
  expect(areSelectorsEqual(a, b)).toBe(withoutMap);
  expect(areSelectorsEqual(a, b, true, SELECTOR_EQUIVALENCE_IGNORED_KEYS)).toBe(withMap);
});

test('absent selectors, and other attributes left out on demand', () => {
  expect(areSelectorsEqual(undefined, null)).toBe(true);
  expect(areSelectorsEqual({}, undefined) || areSelectorsEqual(undefined, {})).toBe(false);
  expect(areSelectorsEqual({ other_attributes: other('a') }, {}, false)).toBe(true);
});

test('overrides are checked, named and tried newest first', () => {
  const selector = { uuid: 'u', xpath: '//a' };
  const overrides = [
    { selector, created_time: 1, journey_run_id: 'j' },
    { selector, created_time: 3, accepted: false },
    { selector: { uuid: 'u' }, created_time: 4 },
    { selector, created_time: 2, selector_variant_id: 'kept' },
    { selector, created_time: 2, selector_variant_id: 'later' },
  ];
  expect(
    validateAndSortSelectorOverrides(overrides).map(each => [each.selector_variant_id, each.accepted]),
  ).toEqual([
    ['kept', true],
    ['later', true],
    ['u:1:j:undefined', true],
  ]);
});

test('one value of a selector as text', () => {
  const mobile = { android: { index: 4, text: '' }, iOS: { label: 'x', text: 'y' } };
  expect(['index', 'text', 'label', 'none'].map(key => getValueFromSelector(mobile, key))).toEqual([
    '4',
    '',
    'x',
    undefined,
  ]);
  const web = { id: 'a', name: '', other_attributes: other('a') };
  expect(['id', 'name', 'other_attributes'].map(key => getValueFromSelector(web, key))).toEqual([
    'a',
    undefined,
    undefined,
  ]);
});

test('an empty text counts as present for the guards', () => {
  expect(isSimpleElementSelector({ uuid: '', css_query: '' })).toBe(true);
  expect(isTabSelector({ selector_type: 'tab', url: '' })).toBe(true);
  expect(isCompositeSelector([])).toBe(false);
});
