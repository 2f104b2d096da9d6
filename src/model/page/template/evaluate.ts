import { quoted, SaidError, say, variableNamed } from '../text/phrase.ts';
import {
  ALPHABET_GROUP_NAME,
  FAKE_DATA_EXPRESSION,
  FAKE_DATA_GROUP_NAME,
  LENGTH_GROUP_NAME,
  patternRanges,
  QUOTED_TEXT,
  RANDOM_FORMAT,
  VARIABLE_GROUP,
  VARIABLE_GROUP_NAME,
} from '../text/template-patterns.ts';
import { findVariables } from '../text/variable-references.ts';
import { uuidV4 } from '../uuid.ts';
import type { NamespaceMap } from '../variables/namespace-map.ts';
import { canonicalizeVariableName } from '../variables/references.ts';
import { resolveVariableValue } from '../variables/resolve.ts';
import { shownVariableName } from '../variables/user-namespace.ts';
import { compute } from './compute.ts';
import { fake } from './fake-data.ts';

/** Known by name, but without a value until its step has run. */
export const EMPTY_VARIABLE_VALUE_PLACEHOLDER = '[not yet evaluated]';

/** Stands in credentials where a session has none, or may not see them. */
export const NO_CREDENTIALS = '[plan credentials placeholder]';

const placeholders = [EMPTY_VARIABLE_VALUE_PLACEHOLDER, NO_CREDENTIALS];

/** Previews follow every key press: a length that is still being typed must not stop the window. */
const longestRandomText = 100_000;
const requireShort = (length: number): void => {
  if (length > longestRandomText) throw new SaidError(say`A made-up text cannot have ${length} characters`);
};

const terms = () =>
  new RegExp(
    `${QUOTED_TEXT}|@${VARIABLE_GROUP}|\\b${RANDOM_FORMAT}|\\b(?<${FAKE_DATA_GROUP_NAME}>${FAKE_DATA_EXPRESSION})`,
    'g',
  );

/** Braces mean nothing to the trainer without a variable, an alphabet, a date or fake data in them. */
export const isTemplateExpression = (expression: string): boolean =>
  /^(?:date(?::iso)?|"\{\{")$/.test(expression) ||
  [...expression.matchAll(terms())].some(({ groups = {} }) => Object.values(groups).some(Boolean));

export type TemplateVariables = NamespaceMap | null | undefined;

type ReadValue = (record: NamespaceMap | undefined) => unknown;

/** Declared without a default, which is a value too. */
const isDeclaredEmpty = ({ value, unresolvedValue }: NamespaceMap): boolean =>
  value === EMPTY_VARIABLE_VALUE_PLACEHOLDER && unresolvedValue === '';

const shownValue: ReadValue = record => (record && isDeclaredEmpty(record) ? '' : record?.value);

/**
 * For those who act on a value. People read the placeholders as what they are; a form would be filled in with them, and
 * with the references that are left in a text which was put together from other variables.
 */
export const actualValue: ReadValue = record => {
  const value = shownValue(record);
  if (!record || typeof value !== 'string') return value;
  const isPutTogether = findVariables(record.unresolvedValue).length > 0;
  const [missing] = isPutTogether ? findVariables(value) : [];
  if (missing) {
    const variable = variableNamed(shownVariableName(missing));
    const other = variableNamed(shownVariableName(String(record.name)));
    throw new SaidError(say`Cannot resolve variable ${variable}, which is part of ${other}`);
  }
  const isOpen = (placeholder: string) =>
    isPutTogether ? value.includes(placeholder) : value === placeholder;
  return placeholders.some(isOpen) ? undefined : value;
};

/** The value of what stands between double braces; fails when it has none. */
export function evaluateExpression(
  expression: string,
  variables: TemplateVariables,
  read: ReadValue = shownValue,
): unknown {
  if (expression === 'date') return today();
  if (expression === 'date:iso') return new Date().toISOString();
  const values: unknown[] = [];
  const code = expression.replace(terms(), (term, ...rest) => {
    const groups: Record<string, string | undefined> = rest.at(-1);
    const name = groups[VARIABLE_GROUP_NAME];
    const alphabet = groups[ALPHABET_GROUP_NAME] as keyof typeof patternRanges | undefined;
    const fakeData = groups[FAKE_DATA_GROUP_NAME];
    if (name) values.push(valueOfVariable(name, variables, read));
    // In quotes: random digits are a text and no number to add.
    else if (alphabet) return `"${randomText(patternRanges[alphabet], Number(groups[LENGTH_GROUP_NAME]))}"`;
    else if (fakeData) values.push(fakeValue(fakeData));
    else return term;
    return `$${values.length - 1}`;
  });
  if (values.length === 1 && code === '$0') return values[0];
  try {
    return compute(code, values);
  } catch {
    // The parser's own words are for people who write code.
    throw new SaidError(say`Cannot work out ${quoted(`{{${expression}}}`)}`);
  }
}

function valueOfVariable(name: string, variables: TemplateVariables, read: ReadValue): unknown {
  const value =
    resolveVariableValue(name, variables, read) ??
    // While people type, references still hold the names that they see.
    resolveVariableValue(canonicalizeVariableName(variables, name), variables, read);
  if (value !== undefined) return value;
  const isKnown = resolveVariableValue(name, variables) !== undefined;
  const shownName = shownVariableName(name);
  const variable = variableNamed(shownName);
  if (isKnown && /^app\.defaults\.(?:username|password)$/.test(shownName)) {
    throw new SaidError(
      say`Cannot resolve variable ${variable}: choose credentials for the test under Variables, Session settings`,
    );
  }
  throw new SaidError(
    isKnown
      ? say`Cannot resolve variable ${variable}, which has no value yet`
      : say`Cannot resolve variable ${variable}`,
  );
}

/** The local calendar day, as in 2027-01-31. */
function today(): string {
  const now = new Date();
  return [now.getFullYear(), now.getMonth() + 1, now.getDate()]
    .map(part => String(part).padStart(2, '0'))
    .join('-');
}

function randomText(alphabet: string, length: number): string {
  requireShort(length);
  return Array.from({ length }, () => alphabet[Math.floor(randomFraction() * alphabet.length)]).join('');
}

/** From the source of identifiers, so that processes that apply the same action draw the same text. */
function randomFraction(): number {
  return Number.parseInt(uuidV4().slice(0, 8), 16) / 2 ** 32;
}

function fakeValue(expression: string): unknown {
  const [, module, method, count] = /^fake\.(\w+)\.(\w+)(?:\((\d+)\))?$/.exec(expression)!;
  if (count === undefined) return fake(module!, method!);
  requireShort(Number(count));
  return fake(module!, method!, Number(count));
}
