import { expect, test } from 'vitest';
import { AssertStep } from '../../../model/steps/index.ts';
import {
  handleAssertionTypeChanged,
  handleExtractionTypeChanged,
  updateAssertionTarget,
} from './assertion-changes.ts';
import { readAssertionInputs } from './assertion-inputs.ts';
import {
  type AssertionInputs,
  type AssertionValues,
  comparatorsFor,
  startingValues,
  validateAssertionReview,
  validateComparison,
} from './assertion-values.ts';

const property = (value: string, attrValue: string) => ({ value, text: value, attrValue });
const inputs: AssertionInputs = {
  selectionType: 'element',
  editingAssertion: false,
  isMobile: false,
  assertType: 'equals',
  availableAttributesProperties: [
    property('className', 'primary'),
    property('innerText', 'Pay  €720'),
    property('tagName', 'BUTTON'),
  ],
  availableCssProperties: [property('border', 'none'), property('color', 'red')],
};
const start = startingValues(inputs);
const comparator = (name: string) => comparatorsFor('element').find(({ value }) => value === name)!;
const compare = (values: AssertionValues, name: string): AssertionValues => ({
  ...values,
  assertionType: comparator(name),
  ...handleAssertionTypeChanged(values, inputs, comparator(name), values.assertionType),
});
const extract = (values: AssertionValues, type: string): AssertionValues => ({
  ...values,
  ...handleExtractionTypeChanged(values, inputs, type),
});

test('what the element says now is proposed', () => {
  expect(start).toMatchObject({ expectedValue: 'Pay €720', elementAttrProp: { value: 'innerText' } });
  const long = 'a'.repeat(301);
  const ofLong = startingValues({ ...inputs, availableAttributesProperties: [property('innerText', long)] });
  expect(ofLong.expectedValue).toHaveLength(300);
  expect(ofLong.assertionType).toMatchObject({ value: 'starts_with' });
});

test.each([
  [{ tagName: 'INPUT', type: 'text', checked: 'false', value: 'ann' }, 'ann'],
  [{ tagName: 'INPUT', type: 'radio', checked: 'true', value: 'yes' }, 'true'],
  [{ tagName: 'TEXTAREA', innerText: 'at first', value: 'now' }, 'now'],
  [{ tagName: 'SELECT', innerText: 'Alpha Beta', value: 'b', chosenText: 'Beta' }, 'Beta'],
  [{ tagName: 'BUTTON', innerText: 'Dark', 'aria-checked': 'false' }, 'false'],
])('of a field, what its user changes is proposed: %j', (properties, expected) => {
  const options = Object.entries(properties).map(([name, value]) => property(name, value));
  expect(startingValues({ ...inputs, availableAttributesProperties: options }).expectedValue).toBe(expected);
});

test('what is no pattern is refused', () => {
  const start = compare(startingValues(inputs), 'matches_regex');
  expect(validateComparison({ ...start, expectedValue: '/(Op/' })).toHaveProperty('expectedValue');
  expect(validateComparison({ ...start, expectedValue: '/Op/' })).toEqual({});
});

test('a regular expression stands between slashes as long as it is one', () => {
  const asRegex = compare({ ...start, expectedValue: '/a/b' }, 'matches_regex');
  expect(asRegex.expectedValue).toBe('/a/b/');
  expect(compare(asRegex, 'contains').expectedValue).toBe('a/b');
});

test('presence needs no property, and a comparison gets its usual one back', () => {
  const present = compare({ ...start, elementAttrProp: property('className', 'primary') }, 'present');
  expect(present.elementAttrProp?.value).toBe('');
  expect(compare(present, 'equals').elementAttrProp?.value).toBe('innerText');

  const edited = { ...inputs, editingAssertion: true, assertType: 'present', expectedValue: '' };
  const change = handleAssertionTypeChanged(
    startingValues(edited),
    edited,
    comparator('equals'),
    comparator('present'),
  );
  expect(change).toMatchObject({ elementAttrProp: { value: 'innerText' }, expectedValue: 'Pay €720' });
});

test('each way to read an element begins with its own choices', () => {
  const prompt = extract(start, 'extract_prompt');
  expect(prompt).toMatchObject({ assertionType: 'ai_prompt', onFailure: 'FailTestAtEnd' });
  expect([prompt.caseInsensitive, prompt.elementAttrProp]).toEqual([undefined, undefined]);
  expect(extract(prompt, 'extract_css_properties')).toMatchObject({
    caseInsensitive: true,
    elementAttrProp: { value: 'color' },
    assertionType: { value: 'equals' },
    onFailure: 'FailTestAtEnd',
  });
});

test('a hidden value is not proposed as the expected one', () => {
  const variable = { name: 'user.pin', humanizedName: 'pin', value: '1234' };
  expect(updateAssertionTarget({ ...start, variable }, 'variable').expectedValue).toBe('1234');
  const hidden = { ...variable, maskDisplay: true };
  expect(updateAssertionTarget({ ...start, variable: hidden }, 'variable').expectedValue).toBe('');
});

test('what is missing or too long is said at its field', () => {
  expect(validateAssertionReview({ ...start, expectedValue: 'a'.repeat(300) })).toEqual({});
  expect(validateAssertionReview({ ...start, expectedValue: 'a'.repeat(301) }).expectedValue).toContain(
    '301',
  );
  const saved = 'a'.repeat(301);
  expect(validateComparison({ ...start, expectedValue: saved }, saved)).toEqual({});
  expect(validateComparison({ ...start, expectedValue: `${saved}b` }, saved).expectedValue).toContain('302');
  expect(Object.keys(validateAssertionReview({ ...start, assertionTarget: 'variable' }))).toEqual([
    'expectedValue',
    'variable',
  ]);
});

test.each([
  ['extract_email_attribute', 'extract_attribute'],
  ['extract_inner_text', 'extract_attribute'],
  ['extract_css_properties', 'extract_css_properties'],
])('a property that a step reads by %s is one of those offered', (stored, offered) => {
  const step = { stepType: 'assertion', extractionType: stored } as never;
  const { extractionType } = readAssertionInputs(step, { selectionType: 'email' }, false, name => name);
  expect(extractionType).toBe(offered);
});

test('without the page at hand, another property begins with what was recorded of the element', () => {
  const selector = { tag_name: 'a', text: 'Terms', href: '/terms', uuid: 'a' };
  const target = {
    selectionType: 'element',
    findDescriptor: { type: 'find_one', selector },
    availableAttrProps: { innerText: 'Our terms' },
  };
  const { availableAttributesProperties: options } = readAssertionInputs(
    { stepType: 'assertion' } as never,
    target,
    false,
    name => name,
  );
  const known = options
    .filter(({ attrValue }) => attrValue)
    .map(({ value, attrValue }) => [value, attrValue]);
  expect(Object.fromEntries(known)).toEqual({ innerText: 'Our terms', href: '/terms', tagName: 'A' });
});

test('another pick for a check that could not fail proposes what can', () => {
  const selector = { selector_type: 'element', tag_name: 'select' };
  const options = { elementAttrProp: 'innerText', assertionType: 'equals', expectedValue: 'Red Blue' };
  const picked = {
    findDescriptor: { type: 'element', selector },
    availableAttrProps: { tagName: 'SELECT', innerText: 'Red Blue', chosenText: 'Blue' },
    contextInfo: {},
  };
  const read = readAssertionInputs(new AssertStep(undefined, options), picked as never, false, name => name);
  expect(startingValues(read)).toMatchObject({
    elementAttrProp: { value: 'chosenText' },
    expectedValue: 'Blue',
  });
});
