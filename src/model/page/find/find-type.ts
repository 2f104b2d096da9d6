/*
 * Holds the names of the find types and the checks that narrow unknown values to them. The sets
 * nest: the custom types are four of the eight, and the element types are those four and find_one.
 */
import type { CustomFindType, FindElementType } from './types.ts';

const findTypes = {
  FIND_ALL: 'find_all',
  FIND_ANY: 'find_any',
  FIND_COOKIE: 'find_cookie',
  FIND_EMAIL: 'find_email',
  FIND_FIRST: 'find_first',
  FIND_LAST: 'find_last',
  FIND_ONE: 'find_one',
  FIND_TAB: 'find_tab',
} as const;
export type FindType = (typeof findTypes)[keyof typeof findTypes];

/**
 * Shares its name with the type above, so one import serves both as type and as value.
 */
export const FindType = {
  ...findTypes,
  fromString(value: string): FindType {
    if (isFindType(value)) return value;
    throw new Error(`No FindType match found for value: ${value}`);
  },
};

/**
 * Typed as unknown so that includes() accepts a value of whatever type.
 */
const customFindTypes: readonly unknown[] = ['find_all', 'find_first', 'find_last', 'find_any'];

function isFindType(value: unknown): value is FindType {
  // Looks in findTypes and not in FindType, whose values also include the fromString function.
  // Values count, not keys: "find_all" passes, "FIND_ALL" does not.
  return Object.values<unknown>(findTypes).includes(value);
}

export function isCustomFindType(value: unknown): value is CustomFindType {
  return customFindTypes.includes(value);
}

export function isFindElementType(value: unknown): value is FindElementType {
  return value === 'find_one' || isCustomFindType(value);
}
