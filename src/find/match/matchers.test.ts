/*
 * Pins down the matchers by examples: their similarities, ids and weights, and beside them the
 * hashes of selector properties, the normalizing of texts and the choice of a primary text
 * attribute. Small builders at the top make matchers, preferences and selectors, and one table
 * feeds most similarity cases through a single assertion. Matchers declared at the top are shared
 * between tests, while the one that a test changes is created inside that test.
 */
import { expect, test } from 'vitest';
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import type { FindModel, PropertyPreferences } from '../types.ts';
import {
  CLASS_ATTRIBUTE_DETAILS,
  getPrimaryTextAttribute,
  NAME_ATTRIBUTE_DETAILS,
  SELECTOR_TEXT_ATTRIBUTE_DETAILS,
  WIDTH_ATTRIBUTE_DETAILS,
} from './attribute-details.ts';
import { BaseMatcher } from './base-matcher.ts';
import { BoundingBoxAlignmentMatcher, ConfiguredBoundingBoxAlignmentMatcher } from './box-matchers.ts';
import { ClassMatcher } from './class-matcher.ts';
import { LogicalOrMatcher } from './logical-or-matcher.ts';
import {
  ExactXPathMatcher,
  NormalizedTextMatcher,
  NumberMatcher,
  SetMatcher,
  XPathMatcher,
} from './matchers.ts';
import { hashSelectorProperties, normalizeTextForMatching } from './matching.ts';

const base = (key: string) => new BaseMatcher({ attributeCanonicalId: key, selectorKey: key }, [key]);
const text = new NormalizedTextMatcher(SELECTOR_TEXT_ATTRIBUTE_DETAILS, 'text');
const shortText = new NormalizedTextMatcher(SELECTOR_TEXT_ATTRIBUTE_DETAILS, 'text', 1, 6);
const width = new NumberMatcher(WIDTH_ATTRIBUTE_DETAILS, 'width');
const classes = new SetMatcher(CLASS_ATTRIBUTE_DETAILS, 'class_name', ' ');
const contains = (key: string): PropertyPreferences => ({ [key]: { comparator: 'contains' } });
const box = (x: number, y: number, w: number, h: number): ElementSelector => ({
  bounding_x: `${x}`,
  bounding_y: `${y}`,
  bounding_width: `${w}`,
  bounding_height: `${h}`,
});
const path = (xpath: string) => ({ xpath });

test.each<[string, BaseMatcher, ElementSelector, ElementSelector, number, PropertyPreferences?]>([
  ['case counts in values', base('name'), { name: 'Submit' }, { name: 'submit' }, 0],
  ['case does not count in tags', base('tag_name'), { tag_name: 'DIV' }, { tag_name: 'div' }, 1],
  ['an empty value matches nothing', base('name'), { name: '' }, { name: '' }, 0],
  ['a part matches where asked', base('name'), { name: 'Sub' }, { name: 'Submit' }, 1, contains('name')],
  [
    'the whole does not match its part',
    base('name'),
    { name: 'Submit' },
    { name: 'Sub' },
    0,
    contains('name'),
  ],
  [
    'an intended value replaces the recorded one',
    base('name'),
    { name: 'a' },
    { name: 'q' },
    1,
    { name: { intended: true, value: 'q' } },
  ],
  ['white space and case do not count in texts', text, { text: 'Sign  In' }, { text: ' sign in' }, 1],
  [
    'a long text does not fit a matcher for short ones',
    shortText,
    { text: 'Continue' },
    { text: 'Continue' },
    0,
  ],
  ['near numbers', width, { width: '12px' }, { width: '15' }, 0.97],
  ['far numbers', width, { width: '10' }, { width: '200' }, 0],
  ['no numbers', width, { width: 'auto' }, { width: '10' }, 0],
  [
    'the state of an element',
    new ClassMatcher(),
    { class_name: 'ui-handle ui-state-hover css-1a2b3c' },
    { class_name: 'is-open ui-handle' },
    1,
  ],
  ['another class', new ClassMatcher(), { class_name: 'edit is-active' }, { class_name: 'delete' }, 0],
  ['shared words', classes, { class_name: 'btn primary' }, { class_name: 'btn btn-lg primary' }, 2 / 3],
  [
    'all recorded words among others',
    classes,
    { class_name: 'btn primary' },
    { class_name: 'btn btn-lg primary' },
    1,
    contains('class_name'),
  ],
  ['no words', classes, { class_name: '' }, { class_name: 'btn' }, 0],
  ['first positions', new ExactXPathMatcher(), path('//html[1]/body[1]/div[1]'), path('/HTML/BODY/DIV'), 1],
  [
    'one step differs',
    new XPathMatcher(),
    path('//a[1]/b[1]/c[2]/d[1]'),
    path('//a[1]/b[1]/c[3]/d[1]'),
    0.75,
  ],
  [
    'one tag differs',
    new XPathMatcher(),
    path('//a[1]/b[1]/c[2]/d[1]'),
    path('//a[1]/b[1]/p[2]/d[1]'),
    0.375,
  ],
  ['another depth', new XPathMatcher(), path('//a[1]/b[1]/c[2]/d[1]'), path('//a[1]/b[1]/d[1]'), 0],
  [
    'same column and height',
    new BoundingBoxAlignmentMatcher(),
    box(100, 40, 50, 20),
    box(104, 300, 80, 22),
    1,
  ],
  [
    'neither row nor column',
    new BoundingBoxAlignmentMatcher(),
    box(100, 40, 50, 20),
    box(106, 46, 50, 20),
    0,
  ],
  ['no box', new BoundingBoxAlignmentMatcher(), box(100, 40, 50, 20), { bounding_x: '100' }, 0],
])('%s', (_, matcher, recorded, candidate, similarity, preferences) => {
  // Compared to ten decimals, since computed fractions need not equal the written ones bit for
  // bit.
  expect(matcher.similarity(recorded, candidate, preferences)).toBeCloseTo(similarity, 10);
});

test('a configured alignment matcher accepts what is aligned with any of its targets', () => {
  const matcher = new ConfiguredBoundingBoxAlignmentMatcher([{ selector: box(0, 0, 50, 20) }]);
  const inSecondRow = box(300, 100, 50, 20);
  // The recorded selector is empty in both checks, so the result rests on the targets alone. This
  // check has to come before the second target is added, because adding changes the matcher in
  // place.
  expect(matcher.areMatched({}, inSecondRow)).toBe(false);
  matcher.addTargetDescriptor({ selector: box(0, 100, 50, 20) });
  expect(matcher.areMatched({}, inSecondRow)).toBe(true);
});

test('stored weights and summaries find their matchers by these ids', () => {
  const boxes = new BoundingBoxAlignmentMatcher();
  const longText = new NormalizedTextMatcher(SELECTOR_TEXT_ATTRIBUTE_DETAILS, 'text', 7);
  // Bounds of 0 and MAX_SAFE_INTEGER count as no limit, so the id gets no suffix.
  const unlimited = new NormalizedTextMatcher(
    SELECTOR_TEXT_ATTRIBUTE_DETAILS,
    'text',
    0,
    Number.MAX_SAFE_INTEGER,
  );
  const matchers = [
    base('tag_name'),
    new BaseMatcher(NAME_ATTRIBUTE_DETAILS, ['tag_name', 'name']),
    boxes,
    text,
    shortText,
    unlimited,
    new LogicalOrMatcher([base('tag_name'), longText]),
  ];
  expect(matchers.map(matcher => matcher.getMatcherId())).toEqual([
    'tag_name',
    'name',
    'bounding_height:bounding_width:bounding_x:bounding_y',
    'text',
    'text{1-6}',
    'text',
    'tag_name__OR__text{7-inf}',
  ]);
});

test('a text that the service judged similar counts for as much as it says', () => {
  // The judgement is spread last into the entry for 'Log in', so a case can add a similarity, a
  // veto or nothing to it.
  const matches = (judgement: object): FindDescriptor => ({
    selector: { text: 'Sign in', name: 'x' },
    evaluation: {
      primaryTextAttributeId: 'innerText',
      candidatesTextEvaluation: { candidate_text_matches: [{ id: '1', text: 'Log in', ...judgement }] },
    },
  });
  // Differs from the recorded selector in both text and name, so a weight can only come from the
  // judgement.
  const found = { text: 'Log in', name: 'y' };
  const none = { weight: 0, matchCategory: 'none' };
  expect(text.matchWeight(matches({ similarity: 0.8 }), found)).toEqual({
    weight: 0.8,
    matchCategory: 'semantic',
  });
  expect(text.matchWeight(matches({ similarity: 0.8, match: false }), found)).toEqual(none);
  expect(text.matchWeight(matches({}), found)).toEqual(none);
  // The judgement concerns the primary text, here innerText, and gives nothing to a matcher for
  // names.
  expect(base('name').matchWeight(matches({ similarity: 0.8 }), found)).toEqual(none);
  // Equal to the recorded text apart from case, so the category is that of a direct match.
  expect(text.matchWeight(matches({ similarity: 0.8 }), { text: 'sign in' }).matchCategory).toBe('selector');
});

test('hashes do not depend on the order of the keys, nor on case where that does not count', () => {
  const hash = (selector: ElementSelector, ...keys: string[]) => hashSelectorProperties(selector, keys);
  const link = { tag_name: 'a', text: 'Hello' };
  expect(hash(link, 'tag_name', 'text', 'href')).toBe(
    hash({ ...link, tag_name: 'A' }, 'href', 'text', 'tag_name'),
  );
  expect(hash(link, 'text')).not.toBe(hash({ text: 'hello' }, 'text'));
  // The hashed string has the form ;key:value, and a missing property still adds its key, with a
  // fixed marker as its value.
  expect(hash({ id: 'a' }, 'id')).toBe(toHash(';id:a'));
  expect(hash({}, 'id')).toBe(toHash(';id:VORN_NULL_VALUE'));
});

/**
 * Multiplies by 31 and adds the next character code, so 'ab' gives 97 * 31 + 98 = 3105. BigInt
 * keeps the sum exact, which is why cutting it to a signed 32-bit number once at the end equals
 * wrapping at each step. The test above can use this constant because its callback runs after the
 * whole module has been evaluated.
 */
const toHash = (value: string) =>
  Number(
    BigInt.asIntN(
      32,
      [...value].reduce((hash, character) => hash * 31n + BigInt(character.charCodeAt(0)), 0n),
    ),
  );

test('texts are compared on their first 240 units', () => {
  expect(normalizeTextForMatching('  Hello\u00a0\n World ')).toBe('hello world');
  expect(normalizeTextForMatching('x'.repeat(300))).toHaveLength(240);
});

test('the primary text of a model is the preferred one among the stable ones', () => {
  // An omitted stability leaves the key out of the object instead of setting it to undefined.
  const model = (...attributes: [id: string, stability?: number][]): FindModel => ({
    attributes: attributes.map(([attribute_id, stability]) => ({
      attribute_id,
      ...(stability !== undefined && { stability }),
      is_expected_exact_phase: true,
      is_expected_consistent_phase: true,
    })),
  });
  // innerText is preferred to value, but a stability of 0.5 is too low for it to count; at 0.75 it
  // wins although value is more stable.
  expect(getPrimaryTextAttribute(model(['value', 0.9], ['innerText', 0.5]))?.attribute_id).toBe('value');
  expect(getPrimaryTextAttribute(model(['value', 0.9], ['innerText', 0.75]))?.attribute_id).toBe('innerText');
  // With no stability given, alt still wins over placeholder, which stands first in the model.
  expect(getPrimaryTextAttribute(model(['placeholder'], ['alt']))?.attribute_id).toBe('alt');
  expect(getPrimaryTextAttribute(model(['id', 1]))).toBeUndefined();
});
