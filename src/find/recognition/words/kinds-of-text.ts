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
const isPartOfName = (text: string): boolean => isRecordNumber(text) || isPlannedTime(text);

/** "TLK 5301" */
const runNumber = /\p{L}.*\d{3}/u;
/** As strangers are called everywhere. */
const person =
  /^(?:Mr|Mrs|Ms|Miss|Mx|Dr|Prof|Herr|Frau|Mme|Mlle|Sr|Sra|Pan|Pani|Sig|Dott)\b\.?\s+\p{Lu}|(?:さん|様|先生)$/u;
/** Trains with a number, and people, are the same at another time. */
export const isSameAnyTime = (name: string): boolean => isRun(name) || person.test(name);
export const isRun = (name: string): boolean => runNumber.test(name);

/**
 * What people call a row, given the texts that only it says: the first one, with its number or the time that it is planned
 * for if that stands before. What may change is a name only where there is nothing else.
 */
export function nameOfRow(own: readonly string[], isDetail = isMeasure): string[] {
  const name = own.find(text => !isDetail(text)) ?? own[0];
  if (name === undefined) return [];
  const isPart = (text: string) => isPartOfName(text) && !(isPlannedTime(text) && isSameAnyTime(name));
  return [...own.slice(0, own.indexOf(name)).filter(isPart), name];
}
