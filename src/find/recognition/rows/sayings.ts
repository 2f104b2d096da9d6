import { isLaidOut, membersOf } from '../../../model/page/dom/index.ts';
import { holdsDrawnPart, leadsNowhere } from '../element/codes.ts';
import { isDay } from '../words/dates.ts';
import { isMeasure } from '../words/kinds-of-text.ts';
import { choices, notSaid, secrets } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { isName, titles } from './names-in-lists.ts';

const namingAttributes = ['aria-label', 'title', 'alt', 'placeholder', 'value'] as const;
/** What nobody reads tells a row where nothing else does. */
export const recordCodes = ['data-id', 'data-key', 'data-row-key'] as const;
const codes = [...recordCodes, 'href', 'src'] as const;
const longestCode = 200;

/** "Kay Garland · Driver · 3 trips" */
const betweenSayings = /\s[·•∙|]\s/;
const mostWords = 12;
/** "2. A letter from Tromsø" is the third one when another has come before it. */
const place = /^\s*\d{1,2}[.)]\s+(?=\p{L})/u;
const copyright = /©|\bcopyright\b/i;

/** What a part of the page says to people, be it a text, a picture or what is written in a field. */
export interface Saying {
  words: string;
  raw: string;
  isTitle: boolean;
  isName: boolean;
  isCode?: boolean;
  /** Not in its text. */
  isInAttribute: boolean;
  /** What holds it: names of rows stand in the same place in each, other than a mark that only some have. */
  holder: string;
  /** Where it stands. */
  part: Element | null;
}

export function* sayingsIn(
  node: Node,
  isRead: (part: Element) => boolean = () => true,
  leftOut = notSaid,
): Generator<Saying> {
  if (node.nodeType === Node.TEXT_NODE) {
    for (const text of (node as Text).data.split(betweenSayings)) yield* toSayings(text, node.parentElement);
  } else if (node instanceof Element) {
    const read = membersOf(node);
    const isField = read.matches('input, textarea') && !read.matches(secrets);
    if (!isLaidOut(node) || (read.matches(`${leftOut}, ${choices}`) && !isField)) return;
    if (isRead(node)) yield* attributesOf(node);
    for (const child of read.childNodes) {
      if (child instanceof Element || isRead(node)) yield* sayingsIn(child, isRead, leftOut);
    }
  }
}

export function attributesOf(element: Element): Saying[] {
  const read = (key: string) => membersOf(element).getAttribute(key) ?? '';
  const sayings = codes.flatMap(key => {
    const code = read(key).slice(0, longestCode);
    return leadsNowhere(code) || holdsDrawnPart(code) ? [] : toSayings(code, element, key);
  });
  return [
    ...namingAttributes.flatMap(key => toSayings(read(key), element, key)),
    ...sayings.map(saying => ({ ...saying, isTitle: false, isName: false, isCode: true })),
  ];
}

export const toSaying = (words: readonly string[]): string => words.slice(0, mostWords).join(' ');

const clockTime = /\b(\d{1,2}):(\d\d):(\d\d)\b/;
const slowestClockSeconds = 60;

/** It will say something else in a moment. */
function isClock(text: string): boolean {
  const [, ...shown] = clockTime.exec(text)?.map(Number) ?? [];
  if (!shown.length) return false;
  const now = new Date();
  const seconds = ([hours = 0, minutes = 0, rest = 0]: number[]) => ((hours % 12) * 60 + minutes) * 60 + rest;
  const shownNow = [now.getHours(), now.getMinutes(), now.getSeconds()];
  return Math.abs(seconds(shown) - seconds(shownNow)) < slowestClockSeconds;
}

const timeOfDay = /\b(\d{1,2})[:.](\d\d)(?:[:.]\d\d)?(?:\s?([ap])\.?m\b)?/i;
const latestMinutes = 60;
const minutesOfDay = 1440;

/** "Changed on 2 January 2027 at 10:57": each run of a test does it at another time. */
function isJustNow(text: string): boolean {
  const [, hours, minutes, half] = timeOfDay.exec(text) ?? [];
  if (!hours) return false;
  const hour = half ? (Number(hours) % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : Number(hours);
  const now = new Date();
  const passed = now.getHours() * 60 + now.getMinutes() - (hour * 60 + Number(minutes));
  const age = (passed + minutesOfDay) % minutesOfDay;
  const day = new Date(now.getTime() - age * 60_000);
  const numbers = text.match(/\d+/g)!.map(Number);
  return age < latestMinutes && [day.getFullYear(), day.getDate()].every(each => numbers.includes(each));
}

/** "5 persons", "08:45", "€ 12", unlike "120 cm", which tells a table from a longer one. */
const passingMeasure = /\p{L}{4,}|\d[:.h]\d\d|\p{Sc}/u;
const timeInNumbers = /^\P{L}*\d{1,2}[:.h]\d\d(?!\d)\P{L}*$/u;

/** "Lena Roth, Nurse, York" says three things, and "Lena Roth, 2 days ago" two; "Roth, Lena" and "4 May, 14:00" are one. */
function splitAtCommas(text: string, parent: Element | null): string[] {
  const parts = text.split(/,\s+|\s+[·•|]\s+/);
  const isMoment = (part: string) => timeInNumbers.test(part) || (parent !== null && isDay(part, parent));
  const changes = (part: string) =>
    isMeasure(part) ? passingMeasure.test(part) : !isName({ text: part }) || isMoment(part);
  const isSeveral = parts.length > 2 || parts.some(changes);
  return isSeveral && !parts.every(isMoment) ? parts : [text];
}

function toSayings(text: string, parent: Element | null, attribute = ''): Saying[] {
  const parts = attribute ? [text] : splitAtCommas(text.trim(), parent);
  if (parts.length > 1) return parts.flatMap(part => toSayings(part, parent));
  if (isClock(text) || isJustNow(text)) return [];
  // How many there are changes, and a copyright is renewed each year.
  const isNumbered = place.test(text) && !(parent && isDay(text.trim(), parent));
  const lasting = text
    .replace(copyright.test(text) ? /\(\d+\)|\b(?:19|20)\d\d\b/g : /\(\d+\)/g, '')
    .replace(isNumbered ? place : '', '');
  const words = toSaying(splitWords(lasting));
  if (!words) return [];
  const isTitle = parent !== null && membersOf(parent).closest(titles) !== null;
  const holder = parent ? `${membersOf(parent).localName}.${membersOf(parent).className} ${attribute}` : '';
  const isInAttribute = attribute !== '';
  return [
    {
      words,
      raw: text.trim(),
      isTitle,
      isName: isName({ text: text.trim() }),
      isInAttribute,
      holder,
      part: parent,
    },
  ];
}
