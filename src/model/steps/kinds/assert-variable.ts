import { quotedText } from '../../../find/selectors/index.ts';
import { formatSymbol, type Phrase, say, variableNamed } from '../../page/index.ts';
import { BaseStep } from '../base-step.ts';
import {
  type ComparisonFields,
  comparisonPhrase,
  generateAssertionOptionsArgument,
  generateConditionOptionsArgument,
  generateEvaluateArguments,
  getAssertionZerezuzezoText,
  isPresence,
  parseAssertionExpectedValue,
  readComparison,
  withOptions,
} from '../comparison.ts';
import { type ConditionalFields, claimPhrase, readConditional, writeConditional } from '../conditional.ts';
import { type CheckStep, GetVariableValue, writeArgument } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { type StepVariable, variablesReferencedIn } from '../variable-lookup.ts';
import { maybeExtractVariableInfo } from './assert.ts';

interface AssertVariableOptions extends Omit<ComparisonFields, 'expectedValue'>, ConditionalFields {
  expectedValue?: unknown;
}

/** Checks the value of a variable. */
export class AssertVariableStep extends BaseStep implements ConditionalFields {
  assertionType: string | undefined;
  onFailure: string | undefined;
  expectedValue: string | undefined;
  selectionType = 'variable';
  variable: StepVariable | undefined;
  wrapInConditional: boolean | undefined;
  wrapInConditionalType: string | undefined;
  caseInsensitive: boolean | undefined;

  constructor(options: AssertVariableOptions = {}) {
    super(StepType.ASSERT_VARIABLE);
    this.options = { editable: true };
    this.assertionType = options.assertionType;
    this.onFailure = options.onFailure;
    this.expectedValue = parseAssertionExpectedValue(options.expectedValue);
    this.variable = options.variable;
    this.wrapInConditional = options.wrapInConditional;
    this.wrapInConditionalType = options.wrapInConditionalType;
    this.caseInsensitive = options.caseInsensitive;
  }

  static getStepType(): StepType {
    return StepType.ASSERT_VARIABLE;
  }

  static generateStepFromVornStep(scriptStep: CheckStep, context: RebuildContext): AssertVariableStep {
    return new AssertVariableStep({
      ...readComparison(scriptStep),
      ...readConditional(scriptStep),
      variable: maybeExtractVariableInfo(scriptStep, context?.variables),
    });
  }

  override generateZerezuzezo(): string {
    const value = `get_variable_value(${writeArgument(formatSymbol(this.variable?.name ?? ''))})`;
    return writeConditional(
      this,
      [value, this.generateCondition()],
      `assert(${generateAssertionOptionsArgument(this)})`,
    );
  }

  private generateCondition(): string {
    if (isPresence(this.assertionType)) return `evaluate_presence("${this.assertionType}")`;
    const expected = generateEvaluateArguments({ expectedValue: this.expectedValue ?? '' });
    const comparator = getAssertionZerezuzezoText(this.assertionType);
    return `evaluate_condition("${comparator}"${expected}${generateConditionOptionsArgument(this)})`;
  }

  override inputVariables(): string[] {
    const read = variablesReferencedIn(this.expectedValue);
    return [...new Set(this.variable?.name ? [this.variable.name, ...read] : read)];
  }
}

function sentenceOf(step: AssertVariableStep): Phrase {
  const { variable, assertionType, expectedValue = '' } = step;
  const value = say`value of ${say`variable ${variableNamed(variable?.humanizedName)}`}`;
  const expected = isPresence(assertionType) ? undefined : quotedText(expectedValue);
  return claimPhrase(step, withOptions(comparisonPhrase(value, assertionType, expected), step));
}

export const assertVariableKind = defineKind({
  step: AssertVariableStep,
  sentence: sentenceOf,
  translators: {
    'assert-variable': item => {
      // An edited step carries the same fields itself.
      const { assertion } = item;
      const fields = assertion ? { ...assertion, assertionType: assertion.type } : item;
      return new AssertVariableStep({
        ...(fields as AssertVariableOptions),
        expectedValue: item.expectedValue,
        variable: item.variable,
      });
    },
  },
  scriptSteps: ['Assert', 'If', 'ElseIf'],
  claims: ({ primaryAction }: CheckStep) => primaryAction instanceof GetVariableValue,
});
