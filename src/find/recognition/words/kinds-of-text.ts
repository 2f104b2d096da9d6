/** How much, how many or when: "€ 79", "4 persons", "2 May", "74 m²", but not "10:30: Dentist". */
const measure = /^(?!.*[:：]\s\p{L}{3})[^\p{L}]*\p{N}[^\p{L}]*\p{L}*[²³.]?$/u;
/** "3 rooms · 74 m²" */
const betweenMeasures = /\s*[·•|/,]\s+/;
/** Such as an order has: "#1044", "2024-017", "118/26". */
const recordNumber = /^(?:#?\d[\d-]{2,}|\d{3,}\/\d+)$/;
/** "12B", unlike "12K" and "16G". */
const seat = /^\d{1,3}[A-FHJLN-Z]$/;

/** Departures and appointments are planned for full minutes; when something was made or sent is any minute. */
const plannedTime = /^\d{1,2}[:.h]\d[05](?:\s?[ap]\.?m\.?)?$/i;

export const isMeasure = (text: string): boolean =>
  text
    .trim()
    .split(betweenMeasures)
    .every(part => measure.test(part));
export const isRecordNumber = (text: string): boolean => recordNumber.test(text.trim()) || isSeat(text);
export const isSeat = (text = ''): boolean => seat.test(text.trim());
export const isPlannedTime = (text: string): boolean => plannedTime.test(text.trim());
/** What belongs to a name that it stands before. */
const isPartOfName = (text: string): boolean => isRecordNumber(text) || isPlannedTime(text);

/** "TLK 5301" */
const runNumber = /\p{L}.*\d{3}/u;
/** As strangers are called everywhere. */
const person =
  /^(?:Mr|Mrs|Ms|Miss|Mx|Dr|Prof|Herr|Frau|Mme|Mlle|Sr|Sra|Pan|Pani|Sig|Dott)\b\.?\s+\p{Lu}|(?:さん|様|先生)$/u;
/** Trains with a number, and people, are the same at another time. */
export const isPerson = (name: string): boolean => person.test(name);
export const isSameAnyTime = (name: string): boolean => isRun(name) || isPerson(name);
export const isRun = (name: string): boolean => runNumber.test(name);

/** Trains, courses and free hours are chosen by their time. A patient, an animal or a parcel comes at another one, too. */
const offer =
  /\p{Sc}|\b(?:free|full|places?|seats?|spots?|left|available|sold out|gate|platform|track|line|screen|frei|voll|plätze?|ausgebucht|gleis|linie|saal|libres?|complet|quai|voie|ligne|plazas?|completo|andén|vía|línea|posti|binario|linea)\b|空席|満席|空き|番線/iu;
export const isOffer = (text: string): boolean => offer.test(text);

/**
 * What people call a row, given the texts that only it says: the first one, with its number or the time that it is planned
 * for if that stands before. What may change is a name only where there is nothing else.
 */
export function nameOfRow(own: readonly string[], isDetail = isMeasure): string[] {
  const name = own.find(text => !isDetail(text)) ?? own[0];
  if (name === undefined) return [];
  if (isSeat(own[0])) return own.slice(0, 1);
  const isPart = (text: string) => isPartOfName(text) && !(isPlannedTime(text) && isSameAnyTime(name));
  return [...own.slice(0, own.indexOf(name)).filter(isPart), name];
}
