/** How much, how many or when: "€ 79", "4 persons", "2 May". */
const measure = /^[^\p{L}]*\p{N}[^\p{L}]*\p{L}*\.?$/u;
/** Such as an order has: "#1044", "2024-017". */
const recordNumber = /^#?\d[\d-]{2,}$/;

export const isMeasure = (text: string): boolean => measure.test(text.trim());

/**
 * What people call a row, given the texts that only it says: the first one, with its number if that stands before. What
 * may change is a name only where there is nothing else.
 */
export function nameOfRow(own: readonly string[]): string[] {
  const name = own.find(text => !isMeasure(text)) ?? own[0];
  if (name === undefined) return [];
  const numbers = own.slice(0, own.indexOf(name)).filter(text => recordNumber.test(text.trim()));
  return [...numbers, name];
}
