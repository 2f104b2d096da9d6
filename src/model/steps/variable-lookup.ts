import {
  canonicalizeVariablePattern,
  isVariableOnImport,
  isVornSymbolObject,
  type JavaScriptDescriptor,
  ownMember,
  VariableType,
  VornSymbol,
} from '../page/index.ts';
import { findUniqueVariableReferencesInValue } from './script/index.ts';
import type { Snippet } from './snippets.ts';

/** What a step keeps and reads of a variable; the kinds of variables add fields of their own. */
export interface StepVariable {
  name: string;
  humanizedName: string;
  value?: unknown;
  variableType?: string;
  /** What a generated value looks like. */
  pattern?: string;
  /** The attribute that the value is taken from. */
  property?: string;
  javaScript?: JavaScriptDescriptor | undefined;
  snippet?: Snippet | undefined;
  /** Of a reusable snippet. */
  invariantId?: string;
  snippetName?: string | undefined;
  [field: string]: unknown;
}

/** The session's variables by full name. */
export type StepVariables = Record<string, StepVariable | null>;

/**
 * The variable of a name, else the user variable of that name. A name is one key here and never a path, and an
 * indexed reference names no variable: the page model's `resolveVariableValue` walks into values, this does not.
 */
export function extractVariableObjectByName(
  variables: StepVariables | undefined,
  name: string,
): StepVariable | undefined {
  const match = /([^[\]]+)(?:\[([^[\]]+)\])?/.exec(name ?? '');
  if (!variables || !match?.[1] || match[2]) return undefined;
  return own(variables, match[1]) ?? own(variables, `user.${match[1]}`) ?? undefined;
}

export function resolveVariableValue(
  name: string,
  variables: StepVariables | undefined,
): StepVariable | undefined {
  return extractVariableObjectByName(variables, name);
}

/** The variable that a text consists of. One that the session does not know is taken to be a flow's. */
export function maybeExtractVariable(
  text: string,
  variables: StepVariables | undefined,
): StepVariable | undefined {
  const name = readReference(text);
  if (name === undefined) return undefined;
  const variable = extractVariableObjectByName(variables, name);
  if (isVariableOnImport(variable)) return variable as StepVariable;
  console.warn('Did not receive a proper variable back from resolveVariableValue, using default var');
  const flowName = name.startsWith('flow.') ? name : `flow.${name}`;
  return { name: flowName, humanizedName: flowName, value: undefined };
}

/** The names of the variables that the texts inside a value refer to, each once. */
export function variablesReferencedIn(...values: unknown[]): string[] {
  return findUniqueVariableReferencesInValue(values);
}

/** A `VornSymbol`, or a record that has come to be like one. */
export const isVornSymbol = isVornSymbolObject;

/** What a step's argument stands for: a variable with its value, or a text with its references in stored form. */
export function resolveVariableOrValue(
  valueOrVariable: unknown,
  variables: StepVariables | undefined,
  snippets?: Record<string, Snippet>,
): { assertionTarget: 'variable' | 'element'; value: unknown; variable?: StepVariable } {
  if (typeof valueOrVariable === 'object' && valueOrVariable !== null) {
    const variable = augmentVariableWithSnippet(valueOrVariable as StepVariable, snippets);
    return { assertionTarget: 'variable', value: variable.value, variable };
  }
  const value = canonicalizeVariablePattern(variables ?? {}, valueOrVariable as string);
  return { assertionTarget: 'element', value };
}

/** Tells the variable the name of the reusable snippet that computes it. */
function augmentVariableWithSnippet(
  variable: StepVariable,
  snippets?: Record<string, Snippet>,
): StepVariable {
  const { variableType, invariantId } = variable;
  if (variableType === VariableType.JAVASCRIPT && invariantId && snippets) {
    variable.snippetName = ownMember(snippets, invariantId)?.name;
  }
  return variable;
}

function readReference(text: string): string | undefined {
  try {
    return VornSymbol.fromString(text).name;
  } catch (error) {
    if (error instanceof Error && error.message.startsWith('Invalid VornSymbol')) return undefined;
    throw error;
  }
}

/** "constructor" and the like are valid names of variables, so only the map's own entries count. */
function own(variables: StepVariables, name: string): StepVariable | undefined {
  return ownMember(variables, name) || undefined;
}
