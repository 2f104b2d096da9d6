import { fieldsOf } from './value-functions.ts';

/** The text of a one-off script without parameters. */
export interface LegacyInlineJavaScriptDescriptor {
  encodedJS: string;
}

/** A saved reusable snippet without parameters. */
interface LegacyReusableSnippetDescriptor {
  snippetInvariantId: string;
}

export interface SnippetParameterOverride {
  name: string;
  value?: unknown;
  [field: string]: unknown;
}

/** A one-off snippet with parameters. */
export interface InlineSnippetDescriptor {
  // biome-ignore lint/suspicious/noExplicitAny: snippets are stored with fields of their kind
  inlineSnippet: Record<string, any> | null;
  parameterOverrides: SnippetParameterOverride[];
}

/** A saved version of a reusable snippet with parameters. */
export interface ReusableSnippetDescriptor {
  snippetId: string;
  snippetInvariantId: string;
  parameterOverrides: SnippetParameterOverride[];
}

export type JavaScriptDescriptor =
  | LegacyInlineJavaScriptDescriptor
  | LegacyReusableSnippetDescriptor
  | InlineSnippetDescriptor
  | ReusableSnippetDescriptor;

export function isLegacyInlineJavaScriptDescriptor(
  value: unknown,
): value is LegacyInlineJavaScriptDescriptor {
  return typeof fieldsOf(value).encodedJS === 'string';
}

export function isLegacyReusableSnippetDescriptor(value: unknown): value is LegacyReusableSnippetDescriptor {
  const fields = fieldsOf(value);
  return typeof fields.snippetInvariantId === 'string' && !('snippetId' in fields);
}

export function isInlineSnippetDescriptor(value: unknown): value is InlineSnippetDescriptor {
  const { inlineSnippet, parameterOverrides } = fieldsOf(value);
  return typeof inlineSnippet === 'object' && Array.isArray(parameterOverrides);
}

export function isReusableSnippetDescriptor(value: unknown): value is ReusableSnippetDescriptor {
  const { snippetId, snippetInvariantId, parameterOverrides } = fieldsOf(value);
  return (
    typeof snippetInvariantId === 'string' &&
    typeof snippetId === 'string' &&
    Array.isArray(parameterOverrides)
  );
}

export function isJavaScriptDescriptor(value: unknown): value is JavaScriptDescriptor {
  return (
    isLegacyInlineJavaScriptDescriptor(value) ||
    isLegacyReusableSnippetDescriptor(value) ||
    isInlineSnippetDescriptor(value) ||
    isReusableSnippetDescriptor(value)
  );
}
