import { findVariables, getVariableNameFromLoneVariablePattern } from '../text/variable-references.ts';
import type { LegacyVariable } from './kinds.ts';
import { isNullOrUndefined } from './value-functions.ts';

/** Nothing here calls these: they are for hosts that embed the trainer, and for services that read its tests. */

/** For hosts that read tests of the first versions. */
export function isLegacyVariable(value: unknown): value is LegacyVariable {
  const variable = value as Partial<LegacyVariable> | null | undefined;
  return variable?.variableType != null && variable.name != null;
}

/** The names of all variables that a text refers to, inside longer expressions too, repeats included. */
export const extractVariableNamesFromPattern = findVariables;

/**
 * The name of the variable that a text consists of. A reference with other text around it does not count: whoever
 * keeps only the name would lose that text.
 */
export const extractSingleVariableName = getVariableNameFromLoneVariablePattern;

export const isDefined = <Value>(value: Value | undefined): value is Value => value !== undefined;

export const isBoolean = (value: unknown): boolean => typeof value === 'boolean' || value instanceof Boolean;

/** What stands at the end of the path; a key may have dots in it. For hosts that read answers themselves. */
export function getProperty(object: unknown, keys: string | readonly string[], missing?: unknown): unknown {
  let found: unknown = object;
  for (const key of [keys].flat()) {
    if (isNullOrUndefined(found) || !Object.hasOwn(Object(found), key)) return missing;
    found = (found as Record<string, unknown>)[key];
  }
  return found ?? missing;
}
