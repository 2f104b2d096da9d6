/*
 * Checks when a found element counts as a heal or as an update, and how a target's result is
 * joined with its ancestor's. The cases need no page: candidates are bare attributes, and results
 * are made without elements and then marked as successful.
 */
import { expect, test } from 'vitest';
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import type { ScoredCandidate } from '../types.ts';
import { composeMultiResult, convertToFailed, elementToFindResult } from './find-results.ts';
import { isAtomicResultAnAutoHeal, isUpdate } from './heal-rules.ts';

const box = { bounding_x: '1', bounding_y: '2', bounding_width: '30', bounding_height: '4' };
const save: ElementSelector = { uuid: 'u', xpath: '/a', tag_name: 'button', name: 'save', text: 'Save' };
const intends = (value: string): FindDescriptor['configuration'] => ({
  propertyPreferences: { text: { intended: true, value } },
});
/**
 * Without an element the row and surrounding-text comparisons do not run, and without a
 * `findStrategy` the strategy id passed in decides alone. Each verdict thus rests on the
 * attributes and the descriptor.
 */
const candidate = (attributes: ElementSelector): ScoredCandidate =>
  ({ attributes, score: 1, xpath: '', selectorVariantId: 'u' }) as ScoredCandidate;

/**
 * This id is on neither list of exempt strategies, so its results go through the full comparison
 * with the recorded element.
 */
const healing = 'PropertyWeightedFindOneStrategy';
// The columns are name, strategy, descriptor, found attributes and verdict. The order of the
// checks shows in the later rows: a wait is normally exempt from healing, yet 'Done' is intended
// and 'Save' shows, so it is a heal. With a position preference, an intended text that shows does
// not end the judging, and the healing strategy makes even the unchanged element a heal.
test.each<[string, string, FindDescriptor, ElementSelector, boolean]>([
  ['the recorded element', healing, { selector: save }, { ...save, id: 'new' }, false],
  ['another name', healing, { selector: save }, { ...save, name: 'store' }, true],
  ['another name, model phase', 'ModelExactFindStrategy', { selector: save }, { ...save, name: 'x' }, false],
  ['another text', healing, { selector: { ...save, ...box } }, { ...save, ...box, text: 'Store' }, true],
  ['nothing that names either', healing, { selector: { tag_name: 'a' } }, { tag_name: 'a', id: 'x' }, true],
  [
    'the text of an accepted selector',
    healing,
    { selector: { ...save, ...box }, overrides: [{ selector: { ...save, text: 'Store' } }] },
    { ...save, text: 'Store' },
    false,
  ],
  [
    'an intended text that shows',
    healing,
    { selector: save, configuration: intends('Done') },
    { ...save, name: 'x', text: 'Done' },
    false,
  ],
  [
    'an intended text that does not show',
    'WaitUntilFindStrategy',
    { selector: save, configuration: intends('Done') },
    save,
    true,
  ],
  [
    'a position that only healing found',
    healing,
    { selector: save, configuration: { ordinalPreference: { position: 2 } } },
    save,
    true,
  ],
  [
    'a text that shows, at a position that only healing found',
    healing,
    { selector: save, configuration: { ...intends('Save'), ordinalPreference: { position: 2 } } },
    save,
    true,
  ],
])('Is it a heal? %s', (_name, strategyId, descriptor, attributes, expected) => {
  expect(isAtomicResultAnAutoHeal(strategyId, descriptor, candidate(attributes))).toBe(expected);
});

test('A target outside of the row that the user asked for is a heal', () => {
  const ancestor = { selector: { uuid: 'row' }, configuration: { ordinalPreference: { position: 2 } } };
  // `success` is forced because a failed target is never a heal, which would hide the difference
  // between the two rows.
  const found = { ...elementToFindResult('s', undefined, { selector: save }), success: true };
  const compose = (row: FindDescriptor) =>
    composeMultiResult({ selector: save }, found, row, elementToFindResult('s', undefined, row)).isHeal;
  // Neither row was found. The one asked for by position makes the target a heal; the merely
  // recorded one does not.
  expect([compose(ancestor), compose({ selector: { uuid: 'row' } })]).toEqual([true, false]);
});

test('An element that only moved is an update', () => {
  // The same values give no update, while `bounding_x` going from 1 to 9 does. Other attributes on
  // just one side count as a change too.
  const descriptor = { selector: { ...save, ...box } };
  expect(isUpdate(descriptor, candidate({ ...save, ...box }))).toBe(false);
  expect(isUpdate(descriptor, candidate({ ...save, ...box, bounding_x: '9' }))).toBe(true);
  const other_attributes = [{ id: 'data-x', value: '1', is_truncated: false }];
  expect(isUpdate(descriptor, candidate({ ...save, ...box, other_attributes }))).toBe(true);
});

// The target lies below its ancestor, beside it, or has an ancestor that was not found. The last
// two fall back to the recorded path.
test.each([
  ['/html/body/div/span', '/html/body/div', './span'],
  ['/html/body/p/span', '/html/body/div', './recorded'],
  ['/html/body/p/span', undefined, './recorded'],
])('The path of %s from its ancestor %s is %s', (xpath, ancestorXpath, expected) => {
  const target = { selector: { ...save, relative_xpath: './recorded' } };
  const ancestor = { selector: { uuid: 'ancestor', tag_name: 'div' } };
  const targetResult = {
    ...elementToFindResult('s', undefined, target),
    success: true,
    foundSelector: { xpath },
  };
  const ancestorResult = elementToFindResult('s', undefined, ancestor);
  if (ancestorXpath) ancestorResult.foundSelector = { xpath: ancestorXpath };
  const composed = composeMultiResult(target, targetResult, ancestor, ancestorResult);
  expect(composed.foundSelector).toMatchObject({
    relative_xpath: expected,
    findable_ancestor_uuid: 'ancestor',
  });
  // Conversion must clear the selector of the target and of its ancestor, yet keep `isHeal`. The
  // expression below yields whichever selector is left, so undefined proves both gone.
  const failed = convertToFailed({ ...composed, isHeal: true });
  expect(failed).toMatchObject({ success: false, isHeal: true });
  expect(failed.foundSelector ?? failed.auxiliaryFindResults?.ancestor?.foundSelector).toBeUndefined();
});
