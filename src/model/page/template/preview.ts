import { HIDDEN_VALUE } from '../text/display-text.ts';
import { isNestableElement, PATTERN_REGEXP } from '../text/template-patterns.ts';
import { findVariables } from '../text/variable-references.ts';
import { canonicalizeVariableName } from '../variables/references.ts';
import { resolveVariableValue } from '../variables/resolve.ts';
import { fieldsOf, textOf } from '../variables/value-functions.ts';
import { actualValue, evaluateExpression, isTemplateExpression, type TemplateVariables } from './evaluate.ts';

/** What stands in for one expression that has no value; it may also throw. */
type ExpressionFallback = (expression: string, error: Error) => string;

/** What stands in for the whole text when one of its expressions has no value; it may also throw. */
type PreviewFailure = (error: Error, quiet: boolean) => string;

/** The text with every template expression replaced by its value. */
export function generatePatternPreview(
  text: string,
  variables?: TemplateVariables,
  fallback: ExpressionFallback = expression => expression,
): string {
  return replaceExpressions(text, expression => evaluateExpression(expression, variables), fallback);
}

const visibleValue = (record: unknown): unknown =>
  fieldsOf(record).maskDisplay ? HIDDEN_VALUE : fieldsOf(record).value;

/** The same for texts that are only shown: passwords stay hidden. */
export const generateVisiblePreview = (text: string, variables?: TemplateVariables): string =>
  replaceExpressions(
    text,
    expression => evaluateExpression(expression, variables, visibleValue),
    expression => expression,
  );

/** Whether the text refers to a value that nobody may see. */
export function mentionsConcealed(text: string, variables?: TemplateVariables): boolean {
  const isMasked = (name: string) =>
    resolveVariableValue(name, variables, record => fieldsOf(record).maskDisplay === true);
  return findVariables(text).some(
    name => isMasked(name) || isMasked(canonicalizeVariableName(variables, name)),
  );
}

function replaceExpressions(
  text: string,
  evaluate: (expression: string) => unknown,
  fallback: ExpressionFallback,
): string {
  return text.replace(PATTERN_REGEXP, (expression: string, inner: string) => {
    if (!isTemplateExpression(inner)) return expression;
    try {
      return textOf(evaluate(inner));
    } catch (error) {
      return fallback(expression, error as Error);
    }
  });
}

/**
 * The same for texts that are shown or sent. Without `onFailure`, expressions that have no value stay as they are
 * written; with it, one such expression makes its result the result. What `onFailure` throws is thrown.
 */
export function safelyGeneratePatternPreview<T extends string | null | undefined>(
  text: T,
  variables?: TemplateVariables,
  onFailure?: PreviewFailure,
  quiet = false,
): T | string {
  if (typeof text !== 'string') return text;
  if (!onFailure) return generatePatternPreview(text, variables);
  let failure: Error | undefined;
  const evaluate = (expression: string) => evaluateExpression(expression, variables, actualValue);
  const preview = replaceExpressions(text, evaluate, (expression, error) => {
    failure ??= error;
    return expression;
  });
  return failure ? onFailure(failure, quiet) : preview;
}

/** For comparisons: a value that cannot be worked out is a failure of its own, not a text to compare. */
export const failComparison: PreviewFailure = error => {
  throw error;
};

/** The value of a variable whose given value may refer to others; a lone reference keeps records and lists. */
export function resolveTemplateString(given: unknown, variables?: TemplateVariables): unknown {
  if (typeof given !== 'string') return given;
  const [lone] = given.matchAll(PATTERN_REGEXP);
  if (lone?.[0] === given && isTemplateExpression(lone[1]!)) {
    try {
      const value = evaluateExpression(lone[1]!, variables);
      return isNestableElement(value) ? value : textOf(value);
    } catch {
      return given;
    }
  }
  return generatePatternPreview(given, variables);
}
