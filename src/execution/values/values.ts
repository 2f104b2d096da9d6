import { withNameOfRow } from '../../find/recognition/rows/named-linkage.ts';
import { splitWords } from '../../find/recognition/words/words.ts';
import {
  addUserNamespace,
  type ElementSelector,
  flattenVariables,
  type LegacyVariable,
  type LegacyVariableSource,
  mapFinds,
  reasonOfError,
  removeUserNamespace,
  say,
  stringify,
  type VariableType,
  VornSymbol,
  withPresentValues,
} from '../../model/page/index.ts';
import {
  failComparison,
  generateVisiblePreview,
  mentionsConcealed,
  resolveTemplateString,
  safelyGeneratePatternPreview,
} from '../../model/page/template/index.ts';
import type { Session } from '../session.ts';
import { StepFailure } from '../step-failure.ts';

type Variables = Session['variables'];

/** The text with its variables' values. A step must not go on with a text that still holds "{{@name}}". */
export function resolveText(text: string | VornSymbol | undefined, variables: Variables): string {
  try {
    return safelyGeneratePatternPreview(String(text ?? ''), variables, failComparison);
  } catch (error) {
    throw new StepFailure(say`${reasonOfError(error)}.`, { needsEditing: true });
  }
}

/** What a step is told to do, with its elements as they would have been recorded in this run. */
export const withPresentFinds = <Told>(told: Told, variables: Variables): Told =>
  mapFinds(told, find => {
    const present = withPresentValues(find, variable => knownText(variable, variables), toPlainWords);
    const row = selectorOf(find)?.spoken_row;
    return find.findOptions?.shownValues?.some(({ value }) => value === row) ? namedByRow(present) : present;
  });

const toPlainWords = (text: string): string => splitWords(text).join(' ');

type Find = { findTarget?: unknown };
const selectorOf = ({ findTarget }: Find) =>
  (findTarget as { selector?: ElementSelector } | undefined)?.selector;

/** Who says "in the row of {order}" means the row with its number, whoever else stands there by now. */
function namedByRow<Wanted extends Find>(find: Wanted): Wanted {
  const selector = selectorOf(find)!;
  const { row_linkage: linkage, spoken_row: row = '' } = selector;
  if (!linkage) return find;
  const row_linkage = withNameOfRow(linkage, toPlainWords(row));
  return { ...find, findTarget: { ...(find.findTarget as object), selector: { ...selector, row_linkage } } };
}

/** Nothing for a text that refers to what the run does not have. */
function knownText(text: string, variables: Variables): string | undefined {
  try {
    return resolveText(text, variables);
  } catch {
    return undefined;
  }
}

/** The same for every text inside a value. A text that is one reference gives the variable's value as it is. */
export function resolveValue<Value>(value: Value, variables: Variables): Value;
export function resolveValue(value: unknown, variables: Variables): unknown {
  if (value instanceof VornSymbol) return resolveValue(value.toString(), variables);
  if (typeof value === 'string') {
    const resolved = resolveTemplateString(value, variables);
    return typeof resolved === 'string' ? resolveText(value, variables) : resolved;
  }
  if (Array.isArray(value)) return value.map(each => resolveValue(each, variables));
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, each]) => [name, resolveValue(each, variables)]),
  );
}

/** The text as a log may show it: without passwords and other values that are kept from view. */
export function textForLog(text: string, variables: Variables): string {
  // Fails like any other text that refers to nothing.
  resolveText(text, variables);
  return generateVisiblePreview(text, variables);
}

export const mentionsSecret = (value: unknown, variables: Variables): boolean =>
  mentionsConcealed(String(value ?? ''), variables);

export interface VariableKind {
  variableType: VariableType | string;
  source: LegacyVariableSource;
  maskDisplay?: boolean;
}

/** Whether the value is that of a variable which nobody may see. */
export function isSecretValue(value: unknown, variables: Variables): boolean {
  const text = stringify(value);
  const known: Record<string, LegacyVariable> = flattenVariables(variables);
  return text !== '' && Object.values(known).some(each => each.maskDisplay && stringify(each.value) === text);
}

/** What a step has made, for the steps after it. A secret stays one under another name. */
export function saveVariable(variables: Variables, name: string, value: unknown, kind: VariableKind): void {
  const fullName = addUserNamespace(name);
  const maskDisplay = kind.maskDisplay || isSecretValue(value, variables);
  variables[fullName] = {
    flowStepIndex: [],
    readOnly: false,
    ...variables[fullName],
    name: fullName,
    humanizedName: removeUserNamespace(name),
    ...kind,
    maskDisplay,
    value,
  } as never;
}
