import { MAX_SELECTOR_INNER_TEXT_LENGTH, normalizeText, truncateText } from '../../../model/page/index.ts';
import { literalText } from '../../../model/page/template/index.ts';
import { ASSERTION_TYPES, isPresence } from '../../../model/steps/index.ts';
import { ExtractType, findMismatch, isPattern, OnFailure } from '../../../model/steps/script/index.ts';
import {
  MAX_WAIT_UNTIL_TIMEOUT_SECONDS,
  MIN_WAIT_UNTIL_TIMEOUT_SECONDS,
} from '../../../trainer/store/find-configuration/options.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { invalid } from '../../kit/form.tsx';
import { firstOption, type PropertyOption, tellingProperties } from '../forms/property-options.ts';
import { wrongNumber } from '../forms/typed-numbers.ts';

/** What can be asserted; the form offers for each its own properties and comparisons. */
export type AssertedThing =
  'element' | 'elements' | 'location' | 'cookie' | 'email' | 'variable' | 'viewport';

export interface ComparatorOption {
  value: string;
  label: string;
}

/** For an assertion that something is there, or is not. */
export const NO_PROPERTY: PropertyOption = { value: '', text: '' };
export const AI_PROMPT = 'ai_prompt';

export type ComparisonTarget = 'element' | 'variable';

export interface AssertionValues {
  assertionType: ComparatorOption | typeof AI_PROMPT;
  /** Where the expected value comes from. */
  assertionTarget: ComparisonTarget;
  expectedValue: string;
  variable?: VariableRecord | undefined;
  elementAttrProp?: PropertyOption | undefined;
  extractionType: string;
  caseInsensitive?: boolean | undefined;
  onFailure: string;
  elementScreenshot: boolean;
  onlyFindByXPath: boolean;
  /** How many seconds the step may wait; empty for one that was not made to wait. */
  waitSeconds: string;
  userPrompt: string;
  metaPrompt?: string | undefined;
  criteria?: string[] | undefined;
}

/** The step that is edited, or what the page proposes for a new one. */
export interface AssertionInputs
  extends Partial<Omit<AssertionValues, 'assertionType' | 'assertionTarget' | 'elementAttrProp'>> {
  selectionType: AssertedThing;
  assertType?: string | undefined;
  assertTarget?: string | undefined;
  editingAssertion: boolean;
  isMobile: boolean;
  availableAttributesProperties: readonly PropertyOption[];
  availableCssProperties: readonly PropertyOption[];
  /** The property that the recorder proposes, or that the step has. */
  expectedElementAttribute?: string | undefined;
}

const withoutPresence = ASSERTION_TYPES.filter(({ value }) => !isPresence(value));

/** An address and a variable are always there. */
export const comparatorsFor = (thing: AssertedThing): readonly ComparatorOption[] =>
  thing === 'location' || thing === 'variable' ? withoutPresence : ASSERTION_TYPES;

const propertyOfThing: Partial<Record<AssertedThing, string>> = {
  location: 'href',
  cookie: 'value',
  email: 'subject',
};
const DEFAULT_STYLE = 'color';
const mobileProperties = ['text', 'label', 'name', 'class', 'type'];

export function getDefaultAssertionAttrProp(
  inputs: AssertionInputs,
  extractionType: string,
): PropertyOption | undefined {
  const { selectionType, assertType, availableAttributesProperties: properties } = inputs;
  if (isPresence(assertType)) return NO_PROPERTY;
  if (selectionType === 'element' || selectionType === 'elements') {
    return getDefaultElementAttrProp(inputs, extractionType);
  }
  const own = propertyOfThing[selectionType];
  const { expectedElementAttribute } = inputs;
  if (own) {
    return firstOption(properties, [expectedElementAttribute ?? own, own]) ?? { value: own, text: own };
  }
  const isStyle = extractionType === ExtractType.EXTRACT_CSS_PROPERTIES;
  return (isStyle ? inputs.availableCssProperties : properties)[0];
}

function getDefaultElementAttrProp(
  inputs: AssertionInputs,
  extractionType: string,
): PropertyOption | undefined {
  const { availableAttributesProperties: options, availableCssProperties, expectedElementAttribute } = inputs;
  const recorded = expectedElementAttribute ? [expectedElementAttribute] : [];
  if (inputs.isMobile) return firstOption(options, mobileProperties);
  if (extractionType === ExtractType.EXTRACT_CSS_PROPERTIES) {
    return firstOption(availableCssProperties, [...recorded, DEFAULT_STYLE]) ?? availableCssProperties[0];
  }
  const isKnown = firstOption(options, ['tagName'])?.attrValue;
  return firstOption(options, [...recorded, ...(isKnown ? tellingProperties(options) : [])]) ?? options[0];
}

/** What the property says on the element now, as assertions compare it. */
export const valueOnElement = (option: PropertyOption | undefined): string =>
  option?.expected ?? literalText(normalizeText(option?.attrValue ?? '', false));

/** A long text is compared by its beginning. */
function resolveExpectedValue(
  given: string | undefined,
  option: PropertyOption | undefined,
): { expectedValue: string; didTruncateExpectedValue: boolean } {
  const whole = given ?? valueOnElement(option);
  const isTooLong = given === undefined && whole.length > MAX_SELECTOR_INNER_TEXT_LENGTH;
  return {
    expectedValue: isTooLong ? truncateText(whole, MAX_SELECTOR_INNER_TEXT_LENGTH) : whole,
    didTruncateExpectedValue: isTooLong,
  };
}

const STARTS_WITH = 'starts_with';

export function startingComparator(inputs: AssertionInputs, isTruncated: boolean): ComparatorOption {
  const offered = comparatorsFor(inputs.selectionType);
  const find = (wanted: string | undefined) => offered.find(({ value }) => value === wanted);
  return (isTruncated ? find(STARTS_WITH) : undefined) ?? find(inputs.assertType) ?? offered[0]!;
}

export function startingValues(inputs: AssertionInputs): AssertionValues {
  const extractionType = inputs.extractionType ?? ExtractType.EXTRACT_ATTRIBUTE;
  const elementAttrProp = getDefaultAssertionAttrProp(inputs, extractionType);
  const { expectedValue, didTruncateExpectedValue } = resolveExpectedValue(
    inputs.expectedValue,
    elementAttrProp,
  );
  const isPrompt = extractionType === ExtractType.EXTRACT_PROMPT;
  return {
    assertionType: isPrompt ? AI_PROMPT : startingComparator(inputs, didTruncateExpectedValue),
    assertionTarget:
      inputs.assertTarget === 'variable' || inputs.selectionType === 'variable' ? 'variable' : 'element',
    expectedValue,
    variable: inputs.variable,
    elementAttrProp: isPrompt ? undefined : elementAttrProp,
    extractionType,
    caseInsensitive: inputs.caseInsensitive,
    onFailure: inputs.onFailure ?? OnFailure.FailImmediately,
    elementScreenshot: inputs.elementScreenshot ?? false,
    onlyFindByXPath: inputs.onlyFindByXPath ?? false,
    waitSeconds: inputs.waitSeconds ?? '',
    userPrompt: inputs.userPrompt ?? '',
    metaPrompt: inputs.metaPrompt,
    criteria: inputs.criteria,
  };
}

export const comparatorOf = ({ assertionType }: Pick<AssertionValues, 'assertionType'>): string =>
  typeof assertionType === 'string' ? assertionType : assertionType.value;

/** An unset comparator counts as one that compares. For forms that hosts add. */
export const isAssertionAgainstArgument = (comparator: ComparatorOption | undefined): boolean =>
  !isPresence(comparator?.value);

interface AssertionErrors {
  expectedValue?: string;
  variable?: string;
}

/** Both messages are there when one of them applies. */
export function validateAssertionReview({
  assertionTarget,
  expectedValue = '',
  variable,
}: Partial<AssertionValues>): AssertionErrors {
  const isTooLong = assertionTarget === 'element' && expectedValue.length > MAX_SELECTOR_INNER_TEXT_LENGTH;
  const isVariableMissing = assertionTarget === 'variable' && !variable;
  if (!isTooLong && !isVariableMissing) return {};
  return {
    expectedValue: isTooLong
      ? invalid('trainer:assertion.too.long', {
          length: expectedValue.length,
          limit: MAX_SELECTOR_INNER_TEXT_LENGTH,
        })
      : '',
    variable: isVariableMissing ? invalid('trainer:assertion.variable.missing') : '',
  };
}

/** The same for a form: what is not asked cannot be wrong, nor what an older step has `saved` and nobody changed. */
export function validateComparison(
  values: AssertionValues,
  saved?: string,
): Partial<Record<keyof AssertionValues, string>> {
  const comparator = comparatorOf(values);
  if (comparator === AI_PROMPT) return values.userPrompt ? {} : { userPrompt: invalid('required') };
  if (isPresence(comparator)) return {};
  const isEmpty = values.assertionTarget === 'element' && !values.expectedValue;
  if (isEmpty && findMismatch(comparator, '', '') === 'nothing expected')
    return { expectedValue: invalid('required') };
  if (
    comparator === 'matches_regex' &&
    values.assertionTarget === 'element' &&
    !isPattern(values.expectedValue)
  )
    return { expectedValue: invalid('trainer:assertion.pattern.invalid') };
  const isKept = values.assertionTarget === 'element' && values.expectedValue === saved;
  return isKept ? {} : validateAssertionReview(values);
}

/** A step that was made to wait is asked for how long. */
export function validateAssertion(
  values: AssertionValues,
  saved: Pick<AssertionInputs, 'expectedValue' | 'waitSeconds'>,
): ReturnType<typeof validateComparison> {
  const { waitSeconds } = values;
  return {
    ...validateComparison(values, saved.expectedValue),
    ...(saved.waitSeconds !== undefined && {
      waitSeconds: wrongNumber(waitSeconds, MIN_WAIT_UNTIL_TIMEOUT_SECONDS, MAX_WAIT_UNTIL_TIMEOUT_SECONDS),
    }),
  };
}
