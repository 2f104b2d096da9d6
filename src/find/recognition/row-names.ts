/** How much, how many or when: "€ 79", "4 persons", "2 May", "74 m²". */
const measure = /^[^\p{L}]*\p{N}[^\p{L}]*\p{L}*[²³.]?$/u;
/** "3 rooms · 74 m²" */
const betweenMeasures = /\s*[·•|/,]\s+/;
/** Such as an order has: "#1044", "2024-017". */
const recordNumber = /^#?\d[\d-]{2,}$/;

/** Departures and appointments are planned for full minutes; when something was made or sent is any minute. */
const plannedTime = /^\d{1,2}[:.h]\d[05](?:\s?[ap]\.?m\.?)?$/i;

export const isMeasure = (text: string): boolean =>
  text
    .trim()
    .split(betweenMeasures)
    .every(part => measure.test(part));
export const isRecordNumber = (text: string): boolean => recordNumber.test(text.trim());
export const isPlannedTime = (text: string): boolean => plannedTime.test(text.trim());
/** What belongs to a name that it stands before. */
export const isPartOfName = (text: string): boolean => isRecordNumber(text) || isPlannedTime(text);

/**
 * What people call a row, given the texts that only it says: the first one, with its number or the time that it is planned
 * for if that stands before. What may change is a name only where there is nothing else.
 */
export function nameOfRow(own: readonly string[], isDetail = isMeasure): string[] {
  const name = own.find(text => !isDetail(text)) ?? own[0];
  if (name === undefined) return [];
  return [...own.slice(0, own.indexOf(name)).filter(isPartOfName), name];
}
