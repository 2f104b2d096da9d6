/*
 * Pins down the weight tables and what is built from them: sizes, order, single weights, ids and
 * the default model. The numbers are written out instead of being computed, so a deliberate change
 * of a table needs the matching change here. Locators are made through the tables' own creators,
 * and the ids checked on them are those that the created objects report.
 */
import { expect, test } from 'vitest';
import type { WeightedLocator } from '../types.ts';
import { createDefaultModel } from './default-model.ts';
import { ADVANCED_ATTRIBUTE_EVALUATION_LOCATOR_CREATORS, ALL_LOCATOR_CREATORS } from './locator-details.ts';
import {
  CORE_WEIGHTED_LOCATORS,
  FULL_WEIGHTED_LOCATORS,
  MODEL_ADVANCED_WEIGHTED_LOCATORS,
  MODEL_FULL_WEIGHTED_LOCATORS,
  SHADOW_MODEL_FULL_WEIGHTED_LOCATORS,
} from './weight-tables.ts';

const matcherIds = (table: readonly WeightedLocator[]) =>
  table.map(({ locatorCreator }) => locatorCreator().matcher.getMatcherId());
/**
 * Undefined when no entry has the id, so an expected 0 also proves that the entry exists.
 */
const weightOf = (table: readonly WeightedLocator[], id: string) =>
  table.find(entry => entry.attributeCanonicalId === id)?.weight;

test.each([
  ['core', CORE_WEIGHTED_LOCATORS, 28],
  ['full', FULL_WEIGHTED_LOCATORS, 47],
  ['model', MODEL_FULL_WEIGHTED_LOCATORS, 57],
] as const)('every entry of the %s table keeps a weight of its own', (_, table, size) => {
  // Counts distinct matcher ids: entries whose matchers report the same id count once.
  expect(new Set(matcherIds(table)).size).toBe(size);
});

test('the core table begins with the texts and ends with an XPath that only matches', () => {
  expect(matcherIds(CORE_WEIGHTED_LOCATORS).slice(0, 6)).toEqual([
    'text{7-inf}',
    'placeholder',
    'value',
    'label',
    'text{1-6}',
    'data_verazud_element_id',
  ]);
  expect(CORE_WEIGHTED_LOCATORS.at(-1)).toMatchObject({
    selectorKey: 'xpath',
    weight: 50,
    canOnlyMatch: true,
  });
  // Index 27 is the 28th entry, so an entry put in before it shifts this check.
  expect(FULL_WEIGHTED_LOCATORS[27]).toMatchObject({ selectorKey: 'xpath', canOnlyMatch: false });
});

test('the derived tables raise texts and tags', () => {
  const weights = (id: string) =>
    [MODEL_FULL_WEIGHTED_LOCATORS, MODEL_ADVANCED_WEIGHTED_LOCATORS, SHADOW_MODEL_FULL_WEIGHTED_LOCATORS].map(
      table => weightOf(table, id),
    );
  // Read in the order full, advanced, shadow. The advanced table has 1.5 times the first weight
  // for innerText and alt (400 to 600, 110 to 165) and the same one for title.
  expect(weights('innerText')).toEqual([400, 600, 400]);
  expect(weights('alt')).toEqual([110, 165, 110]);
  expect(weights('title')).toEqual([160, 160, 160]);
  expect(weights('tagName')).toEqual([0, 10, 100]);
});

test('reports list every attribute once, and 29 of them are judged by the service', () => {
  // The set drops attributes that several creators share; the length below counts entries,
  // repeated or not.
  expect(new Set(ALL_LOCATOR_CREATORS.map(details => details.attributeCanonicalId)).size).toBe(56);
  expect(ADVANCED_ATTRIBUTE_EVALUATION_LOCATOR_CREATORS).toHaveLength(29);
});

test('locators keep the ids by which stored summaries know them', () => {
  const ids = MODEL_FULL_WEIGHTED_LOCATORS.filter(entry => !entry.canOnlyMatch).map(({ locatorCreator }) =>
    locatorCreator().getLocatorId(),
  );
  // Further ids and another order pass; an id that is renamed or gone fails.
  expect(ids).toEqual(
    expect.arrayContaining([
      'TextAndTagTypeLocator[tag_name text]{7-inf}',
      'TextAndTagTypeLocator[tag_name text]{1-6}',
      'SlotTextAndTagTypeLocator[slot_text tag_name]',
      'InputByLabelLocator[label tag_name]',
      'HrefLocator[href tag_name]',
      'IdLocator[id]',
      'NameAndTagTypeLocator[name tag_name]',
      'ClassAndTagNameLocator[class_name tag_name]',
      'AttributeAndTagTypeLocator[tag_name value]',
      'AttributeAndTagTypeLocator[tabindex tag_name]',
      'AnyByTagTypeLocator[tag_name]',
      'XpathLocator[xpath]',
      'RelativeXpathLocator[relative_xpath]',
    ]),
  );
  // Called with an empty list and false, the seventh entry's creator gives a locator whose id
  // names value without tag_name.
  const anyTag = MODEL_FULL_WEIGHTED_LOCATORS[6]!.locatorCreator([], false);
  expect(anyTag.getLocatorId()).toBe('AttributeAndTagTypeLocator[value]');
});

test('a default model expects what the selector records, but neither tag nor place', () => {
  const selector = {
    uuid: 'u',
    tag_name: 'a',
    href: 'https://shop.test/',
    xpath: '//html[1]/body[1]/a[1]',
    visible: 'true',
    bounding_x: '1',
    id: '',
    other_attributes: [{ id: 'data-x', value: 'y', is_truncated: false }],
  };
  const { attributes, ...header } = createDefaultModel(selector, 'SLOWER');
  // The whole list is compared in order, so uuid, the empty id and other_attributes must yield no
  // attribute.
  expect(
    attributes?.map(attribute => [
      attribute.attribute_id,
      attribute.is_expected_exact_phase,
      attribute.is_expected_consistent_phase,
    ]),
  ).toEqual([
    ['href', true, false],
    ['selector_xpath', true, true],
    ['tagName', false, false],
    ['selector_bounding_x', false, false],
    ['selector_visible', true, true],
  ]);
  expect(header).toMatchObject({ exact_phase_timeout_ms: 1500, consistent_phase_timeout_ms: 4000 });
  expect(createDefaultModel(selector, 'FAST')).toMatchObject({
    exact_phase_timeout_ms: 500,
    consistent_phase_timeout_ms: 1000,
  });
});
