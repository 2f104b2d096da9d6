import {
  b64DecodeUnicode,
  fieldsOf,
  isInlineSnippetDescriptor,
  isLegacyInlineJavaScriptDescriptor,
  isLegacyReusableSnippetDescriptor,
  isReusableSnippetDescriptor,
  type JavaScriptDescriptor,
  ownMember,
  type SnippetParameterOverride,
} from '../page/index.ts';
import { variablesReferencedIn } from './variable-lookup.ts';

export interface SnippetParameter {
  id?: string;
  name: string;
  description?: string;
  default_value?: unknown;
}

/** A piece of code that a step runs: kept in the step, or by the service for the whole workspace. */
export interface Snippet {
  id?: string;
  invariant_id?: string;
  name?: string;
  description?: string;
  body?: string;
  snippet_type?: string;
  parameters?: SnippetParameter[];
  database_connection_id?: string;
  [field: string]: unknown;
}

export interface SnippetUse {
  descriptor?: JavaScriptDescriptor | undefined;
  snippet?: Snippet | undefined;
}

/** A step that runs a snippet tells which one, and how it refers to it. */
export interface StepWithSnippet {
  snippetUse(): SnippetUse;
}

export function isSnippetStep(step: unknown): step is StepWithSnippet {
  return fieldsOf(step).snippetUse?.().descriptor !== undefined;
}

export function getStepSnippetParametersForStep(step: StepWithSnippet): SnippetParameter[] | undefined {
  const { descriptor, snippet } = step.snippetUse();
  const inline = isInlineSnippetDescriptor(descriptor) ? descriptor.inlineSnippet : undefined;
  return inline?.parameters ?? snippet?.parameters;
}

export function getStepSnippetParameterOverridesForStep(
  step: StepWithSnippet,
): SnippetParameterOverride[] | undefined {
  const { descriptor } = step.snippetUse();
  if (!isInlineSnippetDescriptor(descriptor) && !isReusableSnippetDescriptor(descriptor)) return undefined;
  return descriptor.parameterOverrides;
}

/** A step's override takes the place of the parameter's default. */
export function resolveSnippetParameterValues(
  parameters: SnippetParameter[],
  overrides: SnippetParameterOverride[] = [],
): Record<string, unknown> {
  return Object.fromEntries(
    parameters.map(({ name, default_value }) => {
      const override = overrides.find(entry => entry?.name === name);
      return [name, override?.value ?? default_value];
    }),
  );
}

export function getResolvedSnippetParameters(step: StepWithSnippet): Record<string, unknown> | undefined {
  const parameters = getStepSnippetParametersForStep(step);
  if (!parameters?.length) return undefined;
  return resolveSnippetParameterValues(parameters, getStepSnippetParameterOverridesForStep(step));
}

function getVariableReferencesFromSnippetParameters(step: StepWithSnippet): string[] {
  return variablesReferencedIn(getResolvedSnippetParameters(step));
}

/** Absent, not empty, for a snippet of the older forms, which does not tell what it reads. */
export function snippetInputVariables(step: StepWithSnippet): string[] | undefined {
  const { descriptor } = step.snippetUse();
  const tells =
    isInlineSnippetDescriptor(descriptor) ||
    isReusableSnippetDescriptor(descriptor) ||
    getResolvedSnippetParameters(step) !== undefined;
  return tells ? getVariableReferencesFromSnippetParameters(step) : undefined;
}

export function reusableSnippetId(descriptor: unknown): string | undefined {
  const reusable = isReusableSnippetDescriptor(descriptor) || isLegacyReusableSnippetDescriptor(descriptor);
  return reusable ? descriptor.snippetInvariantId : undefined;
}

export function isSnippetReusableAndRelevant(descriptor: unknown, snippet: Snippet | undefined): boolean {
  const id = reusableSnippetId(descriptor);
  return id !== undefined && id === snippet?.invariant_id;
}

/** The descriptor by which a step refers to a reusable snippet after that was saved. */
export function updateJavaScriptDescriptorIfReusable<T extends JavaScriptDescriptor | undefined>(
  descriptor: T,
  snippet: Snippet | undefined,
): T | JavaScriptDescriptor {
  if (!isSnippetReusableAndRelevant(descriptor, snippet) || !snippet?.id || !snippet.invariant_id) {
    return descriptor;
  }
  const saved = { snippetId: snippet.id, snippetInvariantId: snippet.invariant_id };
  if (isReusableSnippetDescriptor(descriptor)) {
    return { ...saved, parameterOverrides: descriptor.parameterOverrides };
  }
  return snippet.parameters ? { ...saved, parameterOverrides: [] } : descriptor;
}

/**
 * How a step refers to the snippet that a form saved. One with parameters, even none of them, carries the step's
 * values for them; one that the service keeps is referred to by its identifiers.
 */
export function referToSnippet(
  snippet: Snippet,
  parameterOverrides: SnippetParameterOverride[] = [],
): { descriptor: JavaScriptDescriptor; snippet: Snippet } {
  const { id, invariant_id, body = '' } = snippet;
  const isSaved = id && invariant_id;
  if (!snippet.parameters) {
    return isSaved
      ? { descriptor: { snippetInvariantId: invariant_id }, snippet }
      : { descriptor: { encodedJS: body }, snippet: oneTimeSnippet(body) };
  }
  if (isSaved) {
    const descriptor = { snippetId: id, snippetInvariantId: invariant_id, parameterOverrides };
    return { descriptor, snippet };
  }
  const inlineSnippet = Object.fromEntries(
    inlineFields.filter(field => field in snippet).map(field => [field, snippet[field]]),
  );
  return { descriptor: { inlineSnippet, parameterOverrides }, snippet: inlineSnippet };
}

const inlineFields = ['snippet_type', 'body', 'parameters', 'name', 'description'];

export const oneTimeSnippet = (body: string): Snippet => ({ body, snippet_type: 'javascript' });

/** The snippet behind a descriptor that was read from a script. */
export function findSnippet(
  descriptor: JavaScriptDescriptor | undefined,
  snippetsByInvariantId: Record<string, Snippet> = {},
): Snippet | undefined {
  if (isInlineSnippetDescriptor(descriptor)) {
    return descriptor.inlineSnippet?.body ? descriptor.inlineSnippet : undefined;
  }
  if (isLegacyInlineJavaScriptDescriptor(descriptor)) return oneTimeSnippet(descriptor.encodedJS);
  const id = reusableSnippetId(descriptor);
  return id === undefined ? undefined : ownMember(snippetsByInvariantId, id);
}

/** Snippets are stored in base 64; those that people write into a script themselves are not. */
export function codeOfSnippet({ body }: { body?: string | null | undefined } = {}): string {
  if (!body) return '';
  const isEncoded = body.length % 4 === 0 && /^[A-Za-z0-9+/]+={0,2}$/.test(body);
  if (!isEncoded) return body;
  const decoded = b64DecodeUnicode(body);
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they tell that it was no text that was encoded
  return /[\x00-\x08\x0e-\x1f\ufffd]/.test(decoded) ? body : decoded;
}
