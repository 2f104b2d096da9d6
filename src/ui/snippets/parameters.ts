import type { SnippetParameter } from '../../api/models/index.ts';
import type { SnippetParameterOverride } from '../../model/page/index.ts';

/** A parameter as a step shows it: what the snippet declares, and the value that the step gives. */
export interface StepParameter {
  id?: string;
  name: string;
  description?: string;
  default_value?: string;
  currentValue?: string;
}

/** As the service, or the step, has it. */
interface KeptParameter {
  id?: string | null;
  name: string;
  description?: string | null;
  default_value?: unknown;
}

/** What people read and edit of a snippet. */
export interface SnippetRecord {
  id?: string | null;
  invariant_id?: string | null;
  name?: string | null;
  description?: string | null;
  /** Base 64 of its UTF-8 text. */
  body?: string | null;
  parameters?: KeptParameter[] | null;
  snippet_type?: string | null;
  reusable?: boolean | null;
  [field: string]: unknown;
}

const asText = (value: unknown): string =>
  value === undefined || value === null ? '' : typeof value === 'string' ? value : JSON.stringify(value);

export function mapSnippetParameterToStepParameter(
  { id, name, description, default_value }: KeptParameter,
  overrides: readonly SnippetParameterOverride[] = [],
): StepParameter {
  const override = overrides.find(candidate => candidate.name === name);
  return {
    ...(id && { id }),
    name,
    ...(description && { description }),
    default_value: asText(default_value),
    currentValue: asText(override?.value),
  };
}

export const convertStepParametersToSnippetParameters = (
  parameters: readonly StepParameter[],
): SnippetParameter[] =>
  parameters.map(({ id = crypto.randomUUID(), name, description, default_value }) => ({
    id,
    name,
    ...(description && { description }),
    // An empty default is none.
    ...(default_value && { default_value }),
  }));
