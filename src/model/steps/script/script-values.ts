import {
  buildStepArgumentString,
  escapeZerezuzezoString,
  findVariables,
  getVariableNameFromLoneVariablePattern,
  isLoneVariablePattern,
  isVornSymbolObject,
  VornSymbol,
} from '../../page/index.ts';

/** A record as it stands in a statement's arguments or in a step of a mobile flow. */
// biome-ignore lint/suspicious/noExplicitAny: it comes from a script, and each class reads its own members
export type ScriptRecord = Record<string, any>;

/** Words that cannot stand alone in a script: a variable of such a name is written as a quoted reference. */
const reservedWords = new Set(
  (
    'break case catch class const continue debugger default delete do else enum export extends false finally ' +
    'for function if import in instanceof new null return super switch this throw true try typeof var void ' +
    'while with'
  ).split(' '),
);

/** A text that is one variable reference becomes a symbol; any other value stays. */
export function parseArgument<T>(value: T): T | VornSymbol {
  return argumentIsVornVariable(value) ? VornSymbol.fromString(value) : value;
}

export function argumentIsVornVariable(value: unknown): value is string {
  return typeof value === 'string' && isLoneVariablePattern(value);
}

/** One argument of a call. Variables are written by their bare names, everything else as a literal. */
export function writeArgument(value: unknown): string {
  if (value instanceof VornSymbol) return writeArgument(value.toString());
  if (typeof value !== 'string') return buildStepArgumentString({ params: value }) ?? '';
  return substituteVariable(value, escapeZerezuzezoString(value));
}

export function writeCall(name: string, args: readonly unknown[]): string {
  return `${name}(${args.map(writeArgument).join(', ')})`;
}

/** The bare name of the variable that a text refers to, else the quoted text. */
export function substituteVariable(text: string, quotable = text): string {
  const name = getVariableNameFromLoneVariablePattern(text);
  return name && !reservedWords.has(/^\w+/.exec(name)![0]) ? name : `"${quotable}"`;
}

export function convertObjectToZerezuzezoArgs(record: ScriptRecord): string {
  return buildStepArgumentString({ params: { ...record } })!;
}

export function distinctStrings(list: readonly string[]): string[] {
  return [...new Set(list)];
}

/** The names of all variables that a value refers to, however deep they stand in it. */
export function findUniqueVariableReferencesInValue(value: unknown): string[] {
  return distinctStrings(findReferences(value));
}

function findReferences(value: unknown): string[] {
  if (typeof value === 'string') return findVariables(value);
  if (isVornSymbolObject(value)) return [value.name];
  if (typeof value !== 'object' || value === null) return [];
  return Object.values(value).flatMap(findReferences);
}

/** Without the members that hold nothing. */
export function withoutAbsentMembers<T extends object>(record: T): T {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as T;
}

export function isRecord(value: unknown): value is ScriptRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
