import { quotedText } from '../../find/selectors/index.ts';
import {
  buildStepArgumentString,
  formatSymbol,
  isNullOrUndefined,
  type Part,
  type Phrase,
  phraseOf,
  say,
  textOf,
  VornSymbol,
  variableNamed,
} from '../page/index.ts';
import { getAssertionHumanizedText } from './assertion-types.ts';
import {
  AssertStep,
  type CheckStep,
  type ConditionDescriptor,
  ConditionType,
  getAssertionConditionFieldFromDescriptor,
  getOptionalConditionOptions,
  ObservationScope,
  OnFailure,
  withoutAbsentMembers,
  writeArgument,
} from './script/index.ts';
import type { StepVariable } from './variable-lookup.ts';

/** What an assertion expects and what its failure does, whatever it is made on. */
export interface ComparisonFields {
  assertionType?: string | undefined;
  /** "variable" when the value of `variable` is expected, "element" for `expectedValue`. */
  assertionTarget?: string | undefined;
  expectedValue?: string | undefined;
  variable?: StepVariable | undefined;
  caseInsensitive?: boolean | undefined;
  onFailure?: string | undefined;
  elementScreenshot?: boolean | undefined;
}

export const isPresence = (comparator: string | undefined): boolean =>
  comparator === 'present' || comparator === 'not_present';

/** Comparators stand in scripts as they are. */
export const getAssertionZerezuzezoText = (comparator: string | undefined): string => comparator ?? '';

export function parseAssertionExpectedValue(value: unknown): string | undefined {
  return isNullOrUndefined(value) ? undefined : textOf(value);
}

/** What follows the comparator in a comparison; empty when nothing is expected. */
export function generateEvaluateArguments({
  assertionTarget,
  variable,
  expectedValue,
}: ComparisonFields): string {
  const isVariable = assertionTarget === 'variable' && variable?.name;
  const expected = isVariable ? formatSymbol(variable.name) : expectedValue;
  return expected === undefined ? '' : `, ${writeArgument(expected)}`;
}

export function generateConditionOptionsArgument({ caseInsensitive }: ComparisonFields): string {
  return caseInsensitive ? `, ${buildStepArgumentString({ params: { caseInsensitive } })}` : '';
}

/** The argument of the assert call; empty when there is nothing to state. */
export function generateAssertionOptionsArgument({ onFailure, elementScreenshot }: ComparisonFields): string {
  const options = withoutAbsentMembers({
    onFailure: onFailure === OnFailure.FailImmediately ? undefined : onFailure,
    observationScope: elementScreenshot ? ObservationScope.Element : undefined,
  });
  return Object.keys(options).length ? buildStepArgumentString({ params: options })! : '';
}

export const expectedPhrase = ({ assertionTarget, variable, expectedValue }: ComparisonFields): Part =>
  assertionTarget === 'variable'
    ? say`the value of ${say`the variable ${variableNamed(variable?.humanizedName)}`}`
    : quotedText(expectedValue ?? '');

/** The text of the "Save" button equals "Save". */
export const comparisonPhrase = (thing: Part, comparator: string | undefined, expected?: Part): Phrase =>
  expected === undefined
    ? phraseOf(`{} ${getAssertionHumanizedText(comparator)}`, thing)
    : phraseOf(`{} ${getAssertionHumanizedText(comparator)} {}`, thing, expected);

/** The same with what else the check says. */
export const withOptions = (claim: Phrase, { caseInsensitive }: ComparisonFields): Phrase =>
  caseInsensitive ? say`${claim}, ignoring upper and lower case` : claim;

function getOptionalComparisonType(condition: ConditionDescriptor | undefined): string | undefined {
  const isTruthy = condition?.conditionType === ConditionType.Truthy;
  return isTruthy ? 'equals' : getAssertionConditionFieldFromDescriptor(condition);
}

/** The fields of `ComparisonFields` from a parsed assertion or condition, without the variable. */
export function readComparison(scriptStep: CheckStep): ComparisonFields {
  const condition: ConditionDescriptor | undefined = scriptStep.conditionAction?.conditionDescriptor;
  const expected = condition?.conditionType === ConditionType.Truthy ? true : scriptStep.assertionValue;
  const assertion = scriptStep instanceof AssertStep ? scriptStep : undefined;
  return {
    assertionType: getOptionalComparisonType(condition),
    assertionTarget: 'element',
    expectedValue: parseAssertionExpectedValue(
      expected instanceof VornSymbol ? expected.toString() : expected,
    ),
    caseInsensitive: getOptionalConditionOptions(condition)?.caseInsensitive,
    onFailure: assertion?.onFailure,
    elementScreenshot: assertion?.observationScope === ObservationScope.Element,
  };
}
