/** The whole number that a value is or says; null when it says none. A text of blanks says 0. */
export function getIntegerFromString(value: unknown): number | null {
  if (value === null || value === undefined || value === '') return null;
  const number = Number(value);
  return Number.isInteger(number) ? number : null;
}
