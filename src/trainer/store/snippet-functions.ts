import { flattenVariables, type SnippetParameterOverride } from '../../model/page/index.ts';
import type { Snippet, SnippetParameter } from '../../model/steps/index.ts';
import type { VariableRecord } from './slices/variables.ts';
import { hashOfText } from './text-hash.ts';

/** A snippet's parameter as a step's form shows it, with the value that the step gives to it. */
export interface StepParameter extends SnippetParameter {
  currentValue?: unknown;
}

interface KeptAnywhere {
  id?: string | null | undefined;
  invariant_id?: string | null | undefined;
  reusable?: boolean | null | undefined;
}

/** A list of parameters counts, even an empty one. */
export const isParameterized = (snippet: Snippet | undefined): boolean => snippet?.parameters !== undefined;
/** The workspace keeps it for all tests. */
export const isReusable = (snippet: KeptAnywhere | undefined): boolean =>
  snippet?.reusable ?? Boolean(snippet?.id && snippet.invariant_id);

export const getJavascriptSnippets = <Item extends Snippet>(snippets: readonly Item[]): Item[] =>
  snippets.filter(({ snippet_type }) => snippet_type === 'javascript');

/** Without a value of its own the step takes the parameter's default. */
export const convertStepParametersToParameterOverrides = (
  parameters: readonly StepParameter[],
): SnippetParameterOverride[] =>
  parameters
    .filter(({ name, currentValue }) => name && currentValue !== undefined && currentValue !== '')
    .map(({ name, currentValue }) => ({ name, value: currentValue }));

/** A run's result counts as long as this stays the same. */
export function calculateRunExecutionHash(
  body: string | undefined,
  parameters: readonly SnippetParameter[] | undefined,
  overrides: readonly SnippetParameterOverride[] | undefined,
  variables: object,
): string {
  const values = Object.values<VariableRecord>(flattenVariables(variables)).map(({ name, value }) => [
    name,
    value,
  ]);
  const named = (parameters ?? []).map(({ name, default_value }) => [name, default_value]);
  const given = (overrides ?? []).map(({ name, value }) => [name, value]);
  return hashOfText(JSON.stringify([body ?? '', named, given, values]));
}
