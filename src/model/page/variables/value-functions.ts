export function isNullOrUndefined(value: unknown): value is null | undefined {
  return value == null;
}

/** A whole number from a number or from numeric text, else null. */
export function getIntegerFromString(value: unknown): number | null {
  if (value == null || value === '') return null;
  const number = Number(value);
  return Number.isInteger(number) ? number : null;
}
