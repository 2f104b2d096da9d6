import { isNestableElement } from '../text/template-patterns.ts';

export function isNullOrUndefined(value: unknown): value is null | undefined {
  return value == null;
}

export const isNumber = (value: unknown): boolean => typeof value === 'number' || value instanceof Number;

/** A list stays; a value that stands for nothing stays too, so that callers can still tell. */
export const toArray = <Value>(value: Value | Value[]): Value | Value[] =>
  Array.isArray(value) || !value ? value : [value];

/** For keys that come from outside: "constructor" is no member of an empty record. */
export const ownMember = <Value>(record: Readonly<Record<string, Value>>, key: string): Value | undefined =>
  Object.hasOwn(record, key) ? record[key] : undefined;

/** The fields of what may be a record or anything else, which has none. */
// biome-ignore lint/suspicious/noExplicitAny: whoever reads a field checks what it is
export function fieldsOf(value: unknown): Record<string, any> {
  return isNestableElement(value) ? value : {};
}

/** Records and lists as JSON, all else as it reads. */
export function textOf(value: unknown): string {
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

/** The same, with nothing for no value. */
export const stringify = (value: unknown): string => (isNullOrUndefined(value) ? '' : textOf(value));

/** A whole number from a number or from numeric text, else null. */
export function getIntegerFromString(value: unknown): number | null {
  if (value == null || value === '') return null;
  const number = Number(value);
  return Number.isInteger(number) ? number : null;
}

/** As programs write numbers: "1,000" is a thousand for people, and a Japanese keyboard has wide digits, too. */
export const plainDigits = (text: string): string =>
  text
    .normalize('NFKC')
    .replace(/(?<=\d),(?=\d{3}(?!\d))/g, '')
    .trim();

/** How many times, as people write it. Nothing where it tells none. */
export function countFrom(value: unknown): number | undefined {
  const text = plainDigits(stringify(value));
  const count = text ? Number(text) : Number.NaN;
  return Number.isInteger(count) && count >= 0 ? count : undefined;
}

/** No leading zeros: "007" is a code, not the number 7. */
export const decimalNumber = /^([+-]?)(0|[1-9]\d*)(?:\.(\d+))?$/;
export const isDecimalNumber = (value: unknown): boolean => decimalNumber.test(String(value));
