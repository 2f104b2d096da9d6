import { isNestableElement } from '../text/template-patterns.ts';

/** The text of a one-off script without parameters. */
export interface LegacyInlineJavaScriptDescriptor {
  encodedJS: string;
}

/** A saved reusable snippet without parameters. */
export interface LegacyReusableSnippetDescriptor {
  snippetInvariantId: string;
}

export interface SnippetParameterOverride {
  name: string;
  value?: unknown;
  [field: string]: unknown;
}

/** A one-off snippet with parameters. */
export interface InlineSnippetDescriptor {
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
  return isNestableElement(value) && typeof member(value, 'encodedJS') === 'string';
}

export function isLegacyReusableSnippetDescriptor(value: unknown): value is LegacyReusableSnippetDescriptor {
  return (
    isNestableElement(value) &&
    typeof member(value, 'snippetInvariantId') === 'string' &&
    !('snippetId' in value)
  );
}

export function isInlineSnippetDescriptor(value: unknown): value is InlineSnippetDescriptor {
  return (
    isNestableElement(value) &&
    typeof member(value, 'inlineSnippet') === 'object' &&
    Array.isArray(member(value, 'parameterOverrides'))
  );
}

export function isReusableSnippetDescriptor(value: unknown): value is ReusableSnippetDescriptor {
  return (
    isNestableElement(value) &&
    typeof member(value, 'snippetInvariantId') === 'string' &&
    typeof member(value, 'snippetId') === 'string' &&
    Array.isArray(member(value, 'parameterOverrides'))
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

function member(value: object, name: string): unknown {
  return (value as Record<string, unknown>)[name];
}
