import { isCondition } from '../../find/recognition/words/conditions.ts';
import { beforeDates, isDateInAny, isDayFromNow, languages } from '../../find/recognition/words/dates.ts';
import { isMeasure as isOneMeasure, isSeat } from '../../find/recognition/words/kinds-of-text.ts';

/** "until 14:30" and "ab 14:30" say as much as the time, unlike the number plate "AB 143". */
function withoutPreposition(text: string): string {
  const [first = '', ...others] = text.split(' ');
  const isPreposition = beforeDates.has(first.toLowerCase()) && first !== first.toUpperCase();
  return others.length && isPreposition ? others.join(' ') : text;
}

export const isDay = (text: string): boolean => isDateInAny(withoutPreposition(text), languages);

const timeOrDate = /^\d{1,2}(?:[:/]\d\d|\.\d{1,2}\.)/;
const isWhen = (text: string): boolean =>
  isDay(text) || isDayFromNow(text) || timeOrDate.test(withoutPreposition(text));

/** "Kay until Friday" */
export function withoutWhen(text: string): string {
  const words = text.split(' ');
  const start = words.findIndex((_, at) => at > 0 && isWhen(words.slice(at).join(' ')));
  return start < 0 || isWhen(text) ? text : words.slice(0, start).join(' ');
}

/** What happens to things on some day is no name of theirs: "Arrives Wednesday", but "Low Sun". */
const event =
  /^(?:due|overdue|(?:last )?(?:arriv(?:es|ing)|comes|expires|ends|starts|begins|opens|closes|leaves|departs|returns|renews|updated|added|created|posted|ordered|changed|edited|seen|used|paid|sent|shipped|delivered|received|returned|booked|scheduled|cancell?ed)|fällig|geliefert|kommt|endet|beginnt|arrive|expire|livré|llega|vence|entregado) (.+)$/i;

/** Whether it says how something is or when, and not who or what it is. */
export function isState(text: string): boolean {
  const [, when] = event.exec(text) ?? [];
  return isCondition(text) || isDay(text) || (when !== undefined && isWhen(when));
}

const longestUnit = 3;
const isNumber = (word = ''): boolean => /^\p{Nd}/u.test(word);

/** "80 kg × 5", "1 h 12 min". */
function isInNumbers(text: string): boolean {
  const words = text.match(/\p{L}+|\p{Nd}+/gu) ?? [];
  const isUnit = (word: string, at: number) => word.length <= longestUnit && isNumber(words[at - 1]);
  return words.length > 0 && words.every((word, at) => isNumber(word) || isUnit(word, at));
}

/** Who calls may have no other name. */
const phoneNumber = /^(?!\d{4}-\d\d-\d\d)\+?\d(?:[ ()/-]*\d){6,}$/;

/** "from € 90". */
const beforePrice = /^\p{L}{2,6}\s(?=\P{L}*\p{Sc})/u;

/** "5 h left", "2 days ago" */
const afterTime = /(?<=^\p{N}.*)\s(?:left|ago)$/u;

/** "£28 a month", "€ 9,99 pro Monat", "12 €/mois" */
const afterPrice =
  /(?<=^\P{L}*\p{Sc}\P{L}*)(?:\/\s?|(?:an?|per|each|pro|je|par|al?|por|el|på|na)\s)\p{L}+$/iu;

/** How much, how many or when, also in several parts. */
export function isMeasure(text: string): boolean {
  const lasting = text.replace(afterTime, '').replace(afterPrice, '');
  return (
    (isOneMeasure(withoutPreposition(lasting).replace(beforePrice, '')) || isInNumbers(lasting)) &&
    !phoneNumber.test(text) &&
    !isSeat(text)
  );
}

const sum = /\p{Sc}/u;

/** What stays the same of a value that is another one each day: a price is no time. */
export function formOf(text: string): string | undefined {
  if (!isMeasure(text) && !isDay(text)) return undefined;
  if (sum.test(text)) return 'sum';
  return isDay(text)
    ? 'day'
    : /^\d+:\d\d/.test(text)
      ? 'time'
      : text.replace(/[\p{N}.,\s]+/gu, '') || 'number';
}

/** What something has cost, or its day, tells it from its namesakes also next week; "5 min" and "09:40" don't. */
export const isLasting = (text: string): boolean => isMeasure(text) && (sum.test(text) || isDay(text));

/** A price has no sign, what was paid has one. */
const booked = /^[-−–+]|\p{Sc}\s?[-−–+]/u;
const mostSums = 2;
/** "Your invoice 8841", but neither "Room 117", "until May 2027" nor "from € 3100". */
const number = /(?<!\p{Sc})\s#?(?!(?:19|20)\d\d$)\d{4,}$/u;
const isNumbered = (text: string): boolean => number.test(text) && !phoneNumber.test(text);

/**
 * Whoever is paid or writes again is called the same: it is another payment with another sum and day, and another invoice
 * with another number.
 */
export function isOtherEvent(before: readonly string[], now: readonly string[]): boolean {
  const facts = [...new Set(before.filter(isLasting))];
  const sums = facts.filter(text => sum.test(text));
  // Its day may be "Today" first.
  const telling = sums.some(text => booked.test(text)) ? sums : facts;
  const isPayment =
    sums.length > 0 && sums.length <= mostSums && (telling === sums || facts.length > sums.length);
  if (isPayment && now.some(isLasting) && !telling.some(text => now.includes(text))) return true;
  const withoutNumber = (text: string) => text.replace(number, '');
  const gone = before.filter(text => isNumbered(text) && !now.includes(text)).map(withoutNumber);
  return now.some(text => isNumbered(text) && !before.includes(text) && gone.includes(withoutNumber(text)));
}
