import { textOf } from '../../../model/page/index.ts';
import { literalText } from '../../../model/page/template/index.ts';
import { isPresence } from '../../../model/steps/index.ts';
import { ExtractType, OnFailure } from '../../../model/steps/script/index.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { hidesValue } from '../../../trainer/store/variables/variable-kinds.ts';
import type { PropertyOption } from '../forms/property-options.ts';
import {
  AI_PROMPT,
  type AssertionInputs,
  type AssertionValues,
  type ComparatorOption,
  type ComparisonTarget,
  getDefaultAssertionAttrProp,
  NO_PROPERTY,
  startingComparator,
  valueOnElement,
} from './assertion-values.ts';

/** What else changes with a choice in the form. */
type Change = Partial<AssertionValues>;

const REGEX = 'matches_regex';
const bare = (text: string) => text.replace(/^\//, '').replace(/\/$/, '');

/** What the form proposes for a way to read the element, whatever has been chosen before. */
export function defaultsFor(inputs: AssertionInputs, extractionType: string) {
  const compared = { ...inputs, assertType: isPresence(inputs.assertType) ? 'equals' : inputs.assertType };
  return {
    elementAttrProp: getDefaultAssertionAttrProp(compared, extractionType),
    assertionType: startingComparator(compared, false),
  };
}

export function handleAssertionTypeChanged(
  values: AssertionValues,
  inputs: AssertionInputs,
  next: ComparatorOption,
  previous: AssertionValues['assertionType'],
): Change {
  const before = typeof previous === 'string' ? previous : previous.value;
  const { expectedValue } = values;
  const change: Change = {};
  if (isPresence(next.value)) change.elementAttrProp = NO_PROPERTY;
  else if (isPresence(before)) {
    const { elementAttrProp } = defaultsFor(inputs, values.extractionType);
    change.elementAttrProp = elementAttrProp;
    if (!expectedValue) change.expectedValue = valueOnElement(elementAttrProp);
  }
  if (expectedValue && next.value === REGEX) change.expectedValue = `/${bare(expectedValue)}/`;
  else if (expectedValue && before === REGEX) change.expectedValue = bare(expectedValue);
  return change;
}

export function handleExtractionTypeChanged(
  { extractionType }: AssertionValues,
  inputs: AssertionInputs,
  next: string,
): Change {
  if (next === extractionType) return {};
  if (next === ExtractType.EXTRACT_PROMPT) {
    return {
      caseInsensitive: undefined,
      elementAttrProp: undefined,
      onFailure: OnFailure.FailTestAtEnd,
      assertionType: AI_PROMPT,
      extractionType: next,
    };
  }
  return {
    ...defaultsFor(inputs, next),
    caseInsensitive: next !== ExtractType.EXTRACT_ATTRIBUTE,
    extractionType: next,
  };
}

const valueOfVariable = (variable: VariableRecord | undefined): string =>
  // What nobody may see does not go into a step either.
  variable && !hidesValue(variable) ? literalText(textOf(variable.value)) : '';

export const updateAssertionTarget = (
  { elementAttrProp, variable }: AssertionValues,
  target: ComparisonTarget,
): Change => ({
  expectedValue: target === 'element' ? valueOnElement(elementAttrProp) : valueOfVariable(variable),
});

export const handleVariableSelected = (variable: VariableRecord): Change => ({
  expectedValue: valueOfVariable(variable),
});

export const handleAttrPropChanged = (
  option: PropertyOption | undefined,
  previous: PropertyOption | undefined,
): Change => ({ expectedValue: valueOnElement(option ?? previous) });
