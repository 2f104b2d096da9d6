import { once } from '../../selectors/once.ts';
import { languageOf } from './languages.ts';

const dayMs = 86_400_000;
/** Meets each month and each day of the week. */
const everyEighthDay = Array.from({ length: 46 }, (_, at) => new Date(at * 8 * dayMs));

/** As people shorten them, too. */
const alsoEnglish = 'sept tues weds thur thurs'.split(' ');

/** "may", "tuesday", "tue". */
const wordsOfDates = once((language: string): ReadonlySet<string> => {
  const styles = (['long', 'short'] as const).flatMap(style => [{ month: style }, { weekday: style }]);
  const words = styles.flatMap(style => {
    const { format } = new Intl.DateTimeFormat([language, 'en'], style);
    return everyEighthDay.flatMap(day => lettersOf(format(day)));
  });
  const { locale } = new Intl.DateTimeFormat([language, 'en']).resolvedOptions();
  if (locale.startsWith('en')) words.push(...alsoEnglish);
  // "P" is a Friday in Hungary, and "P-1052" is none.
  return new Set(words.filter(word => !/^\p{Script=Latin}$/u.test(word)));
});

/** "until Friday", "ab 14:30" */
export const beforeDates = new Set(
  'on at by since until till from to am um seit bis ab vom le du depuis el desde hasta'.split(' '),
);

const lettersOf = (text: string): readonly string[] => text.toLowerCase().match(/\p{L}+/gu) ?? [];

/** Such as the title of a calendar: "May 2026". */
export function isDate(text: string, element: Element): boolean {
  const language = languageOf(element) ?? '';
  const known = wordsOfDates(/^[a-z]{2,3}$/.test(language) ? language : 'en');
  return lettersOf(text).every(word => known.has(word));
}

/** Where nobody says in which language it is. */
export const languages =
  'en de fr es it pt nl sv da nb fi pl cs hu tr ru uk el ar he hi ja ko zh vi th id'.split(' ');

const inPlainLetters = (text: string): string => text.toLowerCase().replaceAll('’', "'");

/** "today", "demain", "dziś", "nächste woche" */
const daysFromNow = once((_: 'in all languages'): ReadonlySet<string> => {
  const formats = languages.flatMap(language =>
    (['long', 'narrow'] as const).map(
      style => new Intl.RelativeTimeFormat(language, { numeric: 'auto', style }),
    ),
  );
  const days = formats.flatMap(format => [-1, 0, 1, 2].map(count => format.format(count, 'day')));
  const weeks = formats.flatMap(format => [0, 1].map(count => format.format(count, 'week')));
  return new Set([...days, ...weeks].map(inPlainLetters));
});

export const isDayFromNow = (text: string): boolean =>
  daysFromNow('in all languages').has(inPlainLetters(text));

const dayInNumbers = /^(?:\d{4}([./-])\d{1,2}\1\d{1,2}|\d{1,2}([./-])\d{1,2}\2(?:\d{4}|\d\d)?)$/;

/** "14 June", "Fri 14 June", "14.06.2026" */
export const isDay = (text: string, element: Element): boolean =>
  dayInNumbers.test(text) || (/\p{N}/u.test(text) && /\p{L}/u.test(text) && isDate(text, element));

const wordsOfAll = once(
  (languages: readonly string[]) => new Set(languages.flatMap(language => [...wordsOfDates(language)])),
);

/** Where nobody says in which language it is. */
export function isDateInAny(text: string, languages: readonly string[]): boolean {
  const words = lettersOf(text);
  return words.length > 0 && words.every(word => wordsOfAll(languages).has(word));
}
