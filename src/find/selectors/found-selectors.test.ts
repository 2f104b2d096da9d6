import { expect, test } from 'vitest';
import type { FindDescriptor, FindOptions } from '../../model/page/index.ts';
import {
  getAncestorOrdinalPreference,
  getFoundAncestorSelector,
  getFoundElementSelectors,
  getFoundTargetSelector,
  getTargetOrdinalPreference,
  isConfigured,
  isInvalidElementSelectors,
  isSameTarget,
  toFindOneDescriptor,
} from './index.ts';

const target = { uuid: 't', xpath: '//p/a', repeat_xpaths: ['//a'] };
const ancestor = { uuid: 'a', xpath: '//p', repeat_xpaths: [] };
const ordinalPreference = { position: 1 };

test('a find of a target under its ancestor, and back', () => {
  const waitUntil = { properties: { t: ['text', 'href'], a: [] } };
  const descriptor = toFindOneDescriptor([target, ancestor], { waitUntil } as FindOptions);
  expect(descriptor).toEqual({
    selector: { uuid: 't', xpath: '//p/a' },
    type: 'find_one',
    configuration: { propertyPreferences: { text: { intended: true }, href: { intended: true } } },
    auxiliaryDescriptors: [{ selector: { uuid: 'a', xpath: '//p' }, type: 'find_one' }],
  });
  expect(getFoundElementSelectors(descriptor)).toEqual([
    { uuid: 't', xpath: '//p/a' },
    { uuid: 'a', xpath: '//p' },
  ]);
  expect(getFoundElementSelectors({ selector: target, auxiliaryDescriptors: [] })).toBe(target);
  expect(toFindOneDescriptor(target)).not.toHaveProperty('auxiliaryDescriptors');
});

test('a query that the user wrote has found selectors but no preferences', () => {
  const custom = {
    type: 'find_all' as const,
    primarySelectors: { css_query: 'a' },
    foundElementSelectors: [target, ancestor],
    configuration: { ordinalPreference },
  };
  expect([getFoundTargetSelector(custom), getFoundAncestorSelector(custom)]).toEqual([target, ancestor]);
  expect(getTargetOrdinalPreference(custom)).toBeUndefined();
  expect(getAncestorOrdinalPreference(custom)).toBeUndefined();
  expect(isConfigured(custom)).toBe(false);
});

test.each<[boolean, Partial<FindDescriptor>]>([
  [false, {}],
  [false, { configuration: { propertyPreferences: { text: { value: 'x' } } } }],
  [true, { configuration: { propertyPreferences: { text: { intended: true } } } }],
  [true, { configuration: { ordinalPreference } }],
  [true, { auxiliaryDescriptors: [{ selector: ancestor, configuration: { ordinalPreference } }] }],
])('configured: %s for %o', (expected, descriptor) => {
  expect(isConfigured({ selector: target, ...descriptor })).toBe(expected);
});

test('selectors without an identity are invalid', () => {
  const cases = [undefined, [], { uuid: '' }, [target, {}], [target, ancestor], target];
  expect(cases.map(isInvalidElementSelectors)).toEqual([true, true, true, true, false, false]);
});

test('two entries on one field have the same target', () => {
  const typed = (value: string, uuid = 't') => ({ selector: { ...target, uuid, value } });
  expect(isSameTarget(typed('a'), typed('ab'))).toBe(true);
  expect(isSameTarget(typed('a'), typed('a', 'other'))).toBe(false);
  const inside = (xpath: string) => ({ ...typed('a'), shadowParents: [{ xpath }] });
  expect(isSameTarget(inside('//x[1]'), inside('//x[1]'))).toBe(true);
  expect(isSameTarget(inside('//x[1]'), inside('//x[2]'))).toBe(false);
  expect(isSameTarget(undefined, undefined)).toBe(false);
});
