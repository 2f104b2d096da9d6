import { normalizeText } from '../page/index.ts';
import { failComparison, safelyGeneratePatternPreview } from '../page/template/index.ts';
import type { ComparisonFields } from './comparison.ts';
import type { ConditionalFields } from './conditional.ts';
import type { StepVariables } from './variable-lookup.ts';

/** What the step answers when nobody can say what it expects. */
export interface FailedExpectation {
  level: 'error';
  message: string;
  isConditional: boolean | undefined;
}

/** The expected text as it is compared with what a page says. Never fails. */
export function getExpectedValue(
  step: ComparisonFields & ConditionalFields,
  variables: StepVariables,
  truncate: boolean,
): string | undefined | FailedExpectation {
  try {
    const value = assertionTextForComparison(step, variables);
    return normalizeText(typeof value === 'string' ? value : JSON.stringify(value), truncate);
  } catch (error) {
    return { level: 'error', message: failureMessage(error), isConditional: step.wrapInConditional };
  }
}

export function assertionTextForComparison(
  { assertionTarget, variable, expectedValue }: ComparisonFields,
  variables: StepVariables,
): unknown {
  return assertionTarget === 'variable' && variable?.name
    ? variables[variable.name]!.value
    : safelyGeneratePatternPreview(expectedValue, variables, failComparison);
}

function failureMessage(error: unknown): string {
  if (!(error instanceof Error)) return 'unknown getExpectedValue error';
  return error.message.startsWith('Cannot resolve variable') ? error.message : 'Assertion failed';
}
