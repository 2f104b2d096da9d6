/*
 * Translates between a select step and the values of its form. A step is first read into starting
 * values, which the form changes and which also serve later as the baseline for telling whether
 * the choice was touched. While the form is open, a change of attribute can swap the pattern for
 * what the step knows under the new one. Saving builds a copy of the step and leaves the given one
 * as it is.
 */
import {
  containsVornTemplatePattern,
  getVariableNameFromLoneVariablePattern,
  uuidV4,
} from '../../../model/page/index.ts';
import {
  deepCopy,
  extractVariableObjectByName,
  type FlowItem,
  type SelectOptionType,
  type SelectStep,
} from '../../../model/steps/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';
import { invalid } from '../../kit/form.tsx';
import { PATTERN_INPUT, VARIABLE_INPUT } from '../forms/pattern-or-variable-input.tsx';

/**
 * The order is a preference: reading a step takes the first of these that it knows.
 */
export const comparedAttributes = ['value', 'text', 'position'] as const;
type ComparedAttribute = (typeof comparedAttributes)[number];

export interface SelectValues {
  selectOptionType: SelectOptionType;
  attribute: ComparedAttribute;
  intendedPattern: string;
  inputType: string;
  inputVariable?: VariableRecord | undefined;
  target?: SelectionTarget | undefined;
}

/** What the step knows of its option; nothing where it does not know it. People count from one. */
function knownOf({ selectionSelector: selector }: SelectStep, attribute: ComparedAttribute): string {
  if (attribute !== 'position') return String(selector[attribute] ?? '');
  // A stored position is taken as it is and wins over the index, which counts from zero: index 2
  // gives "3".
  const { position, index } = selector;
  return String(position ?? (index === undefined ? '' : Number(index) + 1));
}

function readChoice(step: SelectStep): [ComparedAttribute, string] {
  // An empty string counts as unknown, so the search goes on to the next attribute. A step that
  // knows nothing of its option starts as position 1.
  const attribute = comparedAttributes.find(name => knownOf(step, name)) ?? 'position';
  return [attribute, knownOf(step, attribute) || '1'];
}

/** The same option by another of its attributes; what somebody has written stays. */
export function patternAfter(
  step: SelectStep,
  { attribute, intendedPattern }: SelectValues,
  next: ComparedAttribute,
): string {
  // Text that still equals the recorded one was not typed. For value "ca" and text "Canada", a
  // switch to text turns "ca" into "Canada", while a typed "Peru" stays.
  const isRecorded = intendedPattern === knownOf(step, attribute);
  return (isRecorded && knownOf(step, next)) || intendedPattern;
}

export function startingSelectValues(
  step: SelectStep,
  variables: Readonly<Record<string, VariableRecord>>,
): SelectValues {
  const [attribute, intendedPattern] = readChoice(step);
  const name = getVariableNameFromLoneVariablePattern(intendedPattern);
  const named = name && (extractVariableObjectByName(variables, name) as VariableRecord | undefined);
  // A variable named in the pattern comes before the one kept on the step, which is used only if
  // the lookup finds none.
  const inputVariable = named || (step.variable as VariableRecord | undefined);
  return {
    selectOptionType: step.selectOptionType ?? 'exact',
    attribute,
    intendedPattern,
    inputType: inputVariable && !step.isPattern ? VARIABLE_INPUT : PATTERN_INPUT,
    inputVariable,
  };
}

/** A copy of the step that chooses what the form says. */
export function editedSelectStep(step: SelectStep, values: SelectValues, before: SelectValues): FlowItem {
  const { selectOptionType, attribute, intendedPattern, inputType, inputVariable, target } = values;
  const copy: FlowItem & SelectStep = deepCopy(step) as never;
  copy.selectOptionType = selectOptionType;
  // Without a newly picked element the copy keeps the one it has.
  if (target?.findDescriptor) {
    const { findDescriptor, findOptions, selectorSearchResult } = target;
    Object.assign(copy, { findDescriptor, findOptions, selectorSearchResult });
  }
  const identity = {
    selector_type: 'select' as const,
    uuid: step.selectionSelector.uuid ?? uuidV4(),
  };
  // The picked target is left out, since it is already on the copy and says nothing about the
  // option. The comparison is of JSON text, so both objects must hold their keys in the same
  // order.
  const choice = ({ target: _, ...own }: SelectValues) => JSON.stringify({ ...own, preview: undefined });
  // A recorded choice knows more of its option than the form asks.
  if (choice(values) === choice(before)) return copy;
  // Both belong to the former choice and must go before the early return for any option, or they
  // would stay on a step that compares nothing.
  delete copy.variable;
  delete copy.isPattern;
  if (selectOptionType === 'any') {
    copy.selectionSelector = identity;
    return copy;
  }
  // Variable input with no variable chosen falls back to the typed pattern.
  const isVariable = inputType === VARIABLE_INPUT && inputVariable !== undefined;
  const compared = isVariable ? `{{@${inputVariable.name}}}` : intendedPattern;
  // Only one attribute is written beside the identity: text "Peru" leaves no old index or value
  // behind to contradict it.
  copy.selectionSelector = { ...identity, [attribute]: compared };
  copy.isPattern = !isVariable && containsVornTemplatePattern(intendedPattern);
  if (isVariable) copy.variable = inputVariable;
  return copy;
}

/**
 * Any option needs no further input; otherwise only the field that the input type uses is
 * required.
 */
export function validateSelect(values: SelectValues): Partial<Record<keyof SelectValues, string>> {
  const { selectOptionType, inputType, inputVariable, intendedPattern } = values;
  if (selectOptionType === 'any') return {};
  if (inputType === VARIABLE_INPUT) return inputVariable ? {} : { inputVariable: invalid('required') };
  return intendedPattern ? {} : { intendedPattern: invalid('required') };
}
