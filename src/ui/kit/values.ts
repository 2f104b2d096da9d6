/** Plain questions about values, for the windows here and for pages that hosts add. */

/** No value: null, or not there at all. */
const nil = (value: unknown): value is null | undefined => value === null || value === undefined;

const resolved = <Value>(value: Value | (() => Value)): Value =>
  typeof value === 'function' ? (value as () => Value)() : value;

/** Either may be a function that gives the value; the fallback counts only when it is one itself. */
export function getOrElse<Value, Fallback>(
  value: Value | (() => Value),
  fallback: Fallback | (() => Fallback),
): Value | Fallback {
  const found = resolved(value);
  return nil(found) && !nil(fallback) ? resolved(fallback) : found;
}

/** As people read it: nothing for no value, JSON for lists and records. */
export const stringify = (value: unknown): string =>
  nil(value) ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value);

/** Texts stay as they are; a value that can't be written as JSON, too. */
export function maybeStringify(value: unknown): unknown {
  if (nil(value) || typeof value === 'string') return value;
  try {
    return JSON.stringify(value) ?? value;
  } catch {
    return value;
  }
}

export const isNotEmpty = (value: string | readonly unknown[] | null | undefined): boolean => !!value?.length;

/** Without repeats and without holes, in the order in which they first come. */
export const distinct = <Value>(list: readonly (Value | undefined)[]): Value[] => [
  ...new Set(list.filter(value => value !== undefined) as Value[]),
];

/** A new record; the second one wins. */
export const updateObject = <A extends object, B extends object>(a: A, b: B): A & B => ({ ...a, ...b });

export function tryGetNumberFromString(text: string): number | undefined {
  const number = Number(text);
  return text.trim() === '' || Number.isNaN(number) ? undefined : number;
}

/** Rounded; no zeros are added. */
export const shortenDecimals = (value: number, digits: number): number => Number(value.toFixed(digits));

interface Header {
  name: string;
  value?: string;
}

/** The first with the name, which is given in lower case. */
export const getHeaderFromHeaders = <H extends Header>(
  headers: readonly H[] | undefined,
  name: string,
): H | undefined => headers?.find(header => header.name.toLowerCase() === name);
