import {
  ALL_VARIABLE_REGEXP_CREATE,
  LONE_VARIABLE_REGEXP,
  PATTERN_REGEXP,
  QUOTED_TEXT,
  USER_VARIABLE_REGEXP_CREATE,
  VARIABLE_GROUP,
  VARIABLE_GROUP_NAME,
} from './template-patterns.ts';

type MaybeText = string | null | undefined;

/** Names of namespaces, which no user variable may take. */
export const EXCLUDED_USER_VARIABLE_NAMES: readonly string[] = ['user', 'web', 'mail', 'api'];

export function isValidUserVariableName(name: MaybeText): boolean {
  return !!name && USER_VARIABLE_REGEXP_CREATE().test(name) && !EXCLUDED_USER_VARIABLE_NAMES.includes(name);
}

export function isValidVariableName(name: MaybeText): boolean {
  return !!name && ALL_VARIABLE_REGEXP_CREATE().test(name);
}

/** True for a text that is one variable reference and nothing else. */
export function isLoneVariablePattern(text: MaybeText): boolean {
  return getVariableNameFromLoneVariablePattern(text) !== undefined;
}

export function getVariableNameFromLoneVariablePattern(text: MaybeText): string | undefined {
  return text?.match(LONE_VARIABLE_REGEXP)?.groups?.[VARIABLE_GROUP_NAME];
}

const quotedTextOrReference = () => new RegExp(`${QUOTED_TEXT}|@${VARIABLE_GROUP}`, 'g');

/** The names behind every "@" inside double braces, in order, repeats included. Stored values may also be numbers. */
export function findVariables(text: MaybeText): string[] {
  return [...String(text ?? '').matchAll(PATTERN_REGEXP)].flatMap(([, expression]) =>
    [...expression!.matchAll(quotedTextOrReference())].flatMap(
      ({ groups }) => groups?.[VARIABLE_GROUP_NAME] ?? [],
    ),
  );
}

type VariableReplacer = (reference: string, name: string) => string;

export function replaceVariables(text: string, replacer: VariableReplacer): string;
export function replaceVariables<T extends MaybeText>(text: T, replacer: VariableReplacer): T | string;
export function replaceVariables(text: MaybeText, replacer: VariableReplacer): MaybeText {
  if (!text) return text;
  return text.replace(PATTERN_REGEXP, expression =>
    expression.replace(quotedTextOrReference(), (term, name: string | undefined) =>
      name === undefined ? term : replacer(term, name),
    ),
  );
}
