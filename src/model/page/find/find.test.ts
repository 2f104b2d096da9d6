/*
 * Covers the helpers around find descriptors without a page, on plain objects. The tests go from
 * telling descriptors apart, through comparing attribute values and scoping a search to an
 * ancestor, to the two mappings applied to a descriptor: waited-for properties and hints. These
 * differ in ownership, which the tests pin down: the wait mapping leaves its input alone and
 * returns a copy, whereas the hint mapping changes the descriptor it is given. The last test
 * writes an e-mail find as script.
 */
import { expect, test } from 'vitest';
import { computeRelativeXpath, getAncestorDescriptor, isRelativeXpath } from './ancestors.ts';
import { buildFindEmailDescriptorString, convertToNormalizedFindEmailDescriptor } from './email.ts';
import { FindType } from './find-type.ts';
import { isFindOptions } from './for-hosts.ts';
import {
  isCustomFindDescriptor,
  isFindOneDescriptor,
  isMobileFindCustomDescriptor,
  isMobileFindElementDescriptor,
  isMobileFindSpecification,
  isWebViewFindElementDescriptor,
} from './guards.ts';
import { isAutoHealAuthorized, mapHintsToFindDescriptor } from './hints.ts';
import { compareStrings, getComparatorForAttribute, getEffectiveSelectorValue } from './preferences.ts';
import type { FindDescriptor } from './types.ts';
import {
  descriptorHasWaitTimeout,
  findIsRepeatedElements,
  findIsWaitUntil,
  getWaitUntilTimeoutMs,
  mapWaitUntilToPropertyPreferences,
} from './wait-until.ts';

test('the kinds of finds are told apart by their fields', () => {
  // An android key, even with an empty object, is enough to make a selector a mobile one.
  const mobile = { selector: { android: {} } };
  const custom = { findTarget: { xpath: '//a' }, findType: 'find_all' };
  // Each row holds a value, the guard to ask and the expected answer.
  const table: [unknown, (value: any) => boolean, boolean][] = [
    [{ selector: {}, foundElementSelectors: [] }, isFindOneDescriptor, false],
    [{ selector: {} }, isFindOneDescriptor, true],
    [{ primarySelectors: {} }, isCustomFindDescriptor, true],
    [{ waitUntil: {} }, isFindOptions, false],
    [{ waitUntil: { timeoutSeconds: 0 } }, isFindOptions, true],
    [undefined, isFindOptions, false],
    [mobile, isMobileFindSpecification, true],
    [{ findTarget: mobile, findType: 'find_one' }, isMobileFindElementDescriptor, true],
    [{ findTarget: mobile, findType: 'find_tab' }, isMobileFindElementDescriptor, false],
    [
      { findTarget: { selector: { xpath: 'x' } }, findType: 'find_one' },
      isMobileFindElementDescriptor,
      false,
    ],
    [{ findTarget: mobile, findType: 'find_one' }, isWebViewFindElementDescriptor, false],
    [{ findTarget: mobile, findType: 'find_one', webView: {} }, isWebViewFindElementDescriptor, true],
    [{ ...custom, foundElementSelectors: [{ iOS: {} }] }, isMobileFindCustomDescriptor, true],
    [{ ...custom, foundElementSelectors: [] }, isMobileFindCustomDescriptor, false],
    [
      { ...custom, findType: 'find_one', foundElementSelectors: { iOS: {} } },
      isMobileFindCustomDescriptor,
      false,
    ],
  ];
  // The guard's name and the value stand on both sides only so that a failure shows which row it
  // was.
  for (const [value, guard, expected] of table)
    expect([guard.name, value, guard(value)]).toEqual([guard.name, value, expected]);
  expect(FindType.fromString('find_any')).toBe(FindType.FIND_ANY);
  // "fromString" is a key of the FindType object but not a find type, so a lookup by key would
  // wrongly accept it.
  expect(() => FindType.fromString('fromString')).toThrow('No FindType match found for value: fromString');
});

test('a value that the user insists on replaces the recorded one', () => {
  // The id is a field of the selector itself, while data-x is found only through the list of other
  // attributes.
  const selector = {
    id: 'recorded',
    other_attributes: [{ id: 'data-x', value: 'other', is_truncated: false }],
  };
  // The preference is filed under the key that is asked for; without one, no preferences are
  // passed at all.
  const value = (key: string, preference?: object) =>
    getEffectiveSelectorValue(key, selector, preference && { [key]: preference });
  expect(value('data-x')).toBe('other');
  expect(value('id', { intended: true, value: 'wanted' })).toBe('wanted');
  // A preferred value counts only with intended set to true, and intended without a value, as in
  // the next line, falls back to the recorded one.
  expect(value('id', { intended: false, value: 'wanted' })).toBe('recorded');
  expect(value('id', { intended: true })).toBe('recorded');
  // Each object inherits a constructor, so this holds only because the lookup is limited to own
  // properties.
  expect(value('constructor')).toBeUndefined();
  // The selectorKey goes before the canonical id, so the preference is looked up under
  // "class_name" and not under "class".
  const classAttribute = { attributeCanonicalId: 'class', selectorKey: 'class_name' };
  expect(getComparatorForAttribute(classAttribute, { class_name: { comparator: 'contains' } })).toBe(
    'contains',
  );
});

// The expected text must lie within the found one, not the reverse. An unknown comparator such as
// "starts" matches nothing, even where both texts are equal.
test.each([
  ['', '', 'equals', false],
  ['a', 'a', undefined, true],
  ['a', 'A', undefined, false],
  ['part', 'a part of it', 'contains', true],
  ['a part of it', 'part', 'contains', false],
  ['a', 'a', 'starts', false],
])('expected %j, found %j, compared by %j: %j', (expected, actual, comparator, matches) => {
  expect(compareStrings(expected, actual, comparator)).toBe(matches);
});

test('relative XPaths end at whole steps', () => {
  expect(computeRelativeXpath('/html/body/div[2]/span', '/html/body/div[2]')).toBe('./span');
  expect(isRelativeXpath('/html/body/div[2]/span', '/html/body/div[2]', './span')).toBe(true);
  // As plain text "/html/body/pre/b" does begin with "/html/body/p", but the rest, "re/b", has no
  // leading slash. Equal paths leave an empty rest and fail in the same way.
  expect(computeRelativeXpath('/html/body/pre/b', '/html/body/p')).toBeUndefined();
  expect(computeRelativeXpath('/html', '/html')).toBeUndefined();
});

test('the ancestor scopes the search and keeps the other auxiliary descriptors', () => {
  const unrelated: FindDescriptor = { selector: { uuid: 'x' } };
  const ancestor: FindDescriptor = { selector: { uuid: 'a' }, type: 'own' };
  // A plain object will do for a node, since only its nodeName is read.
  const shadowRoot = { nodeName: '#document-fragment' } as Node;
  const target: FindDescriptor = {
    selector: { findable_ancestor_uuid: 'a', currentContextNode: shadowRoot },
    type: 'find_one',
    findOptions: { waitUntil: { timeoutSeconds: 1 } },
    auxiliaryDescriptors: [unrelated, ancestor],
  };
  // The ancestor's own type wins over "find_one", while the options, which it lacks, come from the
  // target. Having become the scope, it is gone from the auxiliary descriptors.
  expect(getAncestorDescriptor(target)).toEqual({
    selector: { uuid: 'a', currentContextNode: shadowRoot },
    type: 'own',
    findOptions: target.findOptions,
    auxiliaryDescriptors: [unrelated],
  });
  // The context node went onto a copy of the selector, so the recorded ancestor holds no reference
  // to the page.
  expect(ancestor.selector).toEqual({ uuid: 'a' });
  // With a relative path and no ancestor uuid, the first auxiliary descriptor is taken, which here
  // is the unrelated one. Outside a shadow root its selector is passed on as the same object,
  // hence toBe.
  expect(getAncestorDescriptor({ ...target, selector: { relative_xpath: './a' } })?.selector).toBe(
    unrelated.selector,
  );
  expect(getAncestorDescriptor({ ...target, selector: {} })).toBeUndefined();
});

test('attributes that are waited for become required, in a copy', () => {
  // The properties to wait for are listed by selector uuid: "t" is the target, and the auxiliary
  // "a" has no entry.
  const descriptor: FindDescriptor = {
    selector: { uuid: 't' },
    configuration: { propertyPreferences: { id: { comparator: 'contains', value: 'v' } } },
    auxiliaryDescriptors: [{ selector: { uuid: 'a' } }],
    findOptions: { waitUntil: { timeoutSeconds: 0, properties: { t: ['id', 'text', 'xpath'] } } },
  };
  // Taken before the call, so that a change made to the input at whatever depth would show in the
  // comparison below.
  const before = structuredClone(descriptor);
  const mapped = mapWaitUntilToPropertyPreferences(descriptor);
  // The existing id preference keeps its comparator and value and gains intended; text gets a new
  // entry; xpath gets none although it is listed.
  expect(mapped.configuration?.propertyPreferences).toEqual({
    id: { comparator: 'contains', value: 'v', intended: true },
    text: { intended: true },
  });
  // The auxiliary descriptor has nothing to wait for, yet it still receives an empty set of
  // preferences.
  expect(mapped.auxiliaryDescriptors).toEqual([
    { selector: { uuid: 'a' }, configuration: { propertyPreferences: {} } },
  ]);
  expect(descriptor).toEqual(before);
  // A timeout of 0 seconds counts as having a timeout, but yields no number of milliseconds.
  expect([
    findIsWaitUntil(descriptor),
    descriptorHasWaitTimeout(descriptor),
    getWaitUntilTimeoutMs(descriptor),
  ]).toEqual([true, true, undefined]);
  // The target has no ordinal preference of its own; one on an auxiliary descriptor is enough.
  expect(
    findIsRepeatedElements({
      ...descriptor,
      auxiliaryDescriptors: [{ selector: {}, configuration: { ordinalPreference: { position: 1 } } }],
    }),
  ).toBe(true);
});

test('hinted values replace selectors at every depth, overrides included', () => {
  // Sits two levels below the descriptor with the hints, so it is reached only if the substitution
  // descends through "x", which has no hint itself.
  const inner: FindDescriptor = {
    selector: { uuid: 'b', id: 'old' },
    overrides: [{ selector: { uuid: 'o' } }],
  };
  const descriptor: FindDescriptor = {
    selector: { uuid: 'a' },
    auxiliaryDescriptors: [{ selector: { uuid: 'x' }, auxiliaryDescriptors: [inner] }],
    findOptions: { hints: { selectorSubstitutions: { b: { id: 'new' } } } },
  };
  // The very same object comes back, changed in place, which is why inner can be checked directly
  // afterwards.
  expect(mapHintsToFindDescriptor(descriptor)).toBe(descriptor);
  // The override has the uuid "o", for which there is no hint; it gets the new id because it
  // belongs to "b".
  expect(inner).toEqual({
    selector: { uuid: 'b', id: 'new' },
    overrides: [{ selector: { uuid: 'o', id: 'new' } }],
  });
  // These options do not mention healing at all, which counts as permission; only an explicit
  // false withholds it.
  expect(isAutoHealAuthorized(descriptor)).toBe(true);
  expect(isAutoHealAuthorized({ findOptions: { autoHealOptions: { isAutoHealAuthorized: false } } })).toBe(
    false,
  );
});

test('an e-mail find in script', () => {
  const find = { type: 'email' as const, emailSelector: { subject: 'Hi' } };
  // The key is added only when a configuration is given, so that text() and text({}) test an
  // absent and an empty one.
  const text = (emailConfiguration?: object) =>
    buildFindEmailDescriptorString(
      convertToNormalizedFindEmailDescriptor({ ...find, ...(emailConfiguration && { emailConfiguration }) }),
    );
  expect(text()).toBe('{selector: {selector_type: "email", subject: "Hi"}}');
  expect(text({})).toBe('{selector: {selector_type: "email", subject: "Hi"}, configuration: {}}');
  expect(text({ emailPreferences: { from: [{ comparator: 'contains', value: '@a' }] } })).toBe(
    '{selector: {selector_type: "email", subject: "Hi"}, configuration: {emailPreferences: {from: [{comparator: "contains", value: "@a"}]}}}',
  );
});
