/** How variable names and template expressions are written. Fragments are texts, patterns are ready to use. */

export const patternRanges = {
  alpha: 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz',
  alphaLower: 'abcdefghijklmnopqrstuvwxyz',
  alphaUpper: 'ABCDEFGHIJKLMNOPQRSTUVWXYZ',
  digit: '0123456789',
  alnum: 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789',
} as const;

const RANDOM_STRING_CHOICES = 'alpha|alphaLower|alphaUpper|digit|alnum';

export const VARIABLE_GROUP_NAME = 'variable';
export const ALPHABET_GROUP_NAME = 'alphabet';
export const LENGTH_GROUP_NAME = 'length';
export const FAKE_DATA_GROUP_NAME = 'fake';

const IDENTIFIER_REGEXP = '[A-Za-z_][A-Za-z0-9_]*';
const ARRAY_INDEX_REGEXP = '[0-9]+';
const SINGLE_QUOTED_IDENTIFIER_REGEXP = `'${IDENTIFIER_REGEXP}'`;
const DOUBLE_QUOTED_IDENTIFIER_REGEXP = `"${IDENTIFIER_REGEXP}"`;
const INDEX_EXPRESSION_REGEXP = `\\[(?:${ARRAY_INDEX_REGEXP}|${SINGLE_QUOTED_IDENTIFIER_REGEXP}|${DOUBLE_QUOTED_IDENTIFIER_REGEXP})\\]`;
const VARIABLE_REGEXP = `${IDENTIFIER_REGEXP}(?:${INDEX_EXPRESSION_REGEXP})*`;
const COMPOUND_VARIABLE_PATTERN = `(${VARIABLE_REGEXP})(\\.(${VARIABLE_REGEXP}))*`;
export const VARIABLE_GROUP = `(?<${VARIABLE_GROUP_NAME}>${COMPOUND_VARIABLE_PATTERN})`;
const ALPHABET_GROUP = `(?<${ALPHABET_GROUP_NAME}>${RANDOM_STRING_CHOICES})`;
const LENGTH_GROUP = `(?<${LENGTH_GROUP_NAME}>[0-9]+)`;
export const RANDOM_FORMAT = `${ALPHABET_GROUP}:${LENGTH_GROUP}`;
export const FAKE_DATA_EXPRESSION = 'fake\\.[A-Za-z]+\\.[A-Za-z]+(\\(([0-9]+)\\))?';
/** Texts inside expressions. An "@" in one belongs to the text, as in an e-mail address. */
export const QUOTED_TEXT = `'(?:[^'\\\\]|\\\\.)*'|"(?:[^"\\\\]|\\\\.)*"`;
export const LONE_VARIABLE_REGEXP = `^\\{\\{@${VARIABLE_GROUP}\\}\\}$`;

/** Two braces that begin no expression. */
export const QUOTED_BRACES = '{{"{{"}}';
/** Global patterns keep a position between calls of `test` and `exec`: use `matchAll`, `replace` or `search`. */
export const PATTERN_REGEXP = /\{\{([^{}]*|"\{\{")\}\}/g;
export const USER_NAMESPACE_REGEXP = /^user\./;

export const USER_VARIABLE_REGEXP_CREATE = () => new RegExp(`^${IDENTIFIER_REGEXP}$`);
export const ALL_VARIABLE_REGEXP_CREATE = () => new RegExp(`^${COMPOUND_VARIABLE_PATTERN}$`);

export function isNestableElement(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

export function containsVornTemplatePattern(text: string | null | undefined): boolean {
  return !!text && text.search(PATTERN_REGEXP) >= 0;
}
