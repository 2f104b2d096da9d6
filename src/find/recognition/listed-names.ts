import { membersOf } from '../../model/page/dom/index.ts';
import { isCondition } from './conditions.ts';
import { isDay } from './dates.ts';
import { isNumber } from './names.ts';
import { childrenOfTag, once, type RowList } from './row-lists.ts';
import { isMeasure, isPartOfName, isPlannedTime, isRecordNumber, isSameAnyTime } from './row-names.ts';
import { type Phrase, textsIn } from './row-texts.ts';
import { splitWords } from './words.ts';

interface Saying {
  text: string;
  words: Phrase;
  /** Where it stands in each row. */
  column: string;
  isTitle: boolean;
}

export const titles =
  'h1, h2, h3, h4, h5, h6, th, dt, b, strong, [role=heading], [role=rowheader], [class*=title i]:not([class*=subtitle i])';

/** So many rows tell what a column is about. */
const rowsToRead = 60;
/** The share of the rows that say something else in a column of names. Kinds and states come again. */
const distinctInNames = 0.8;

/** "Tue 19:00" is when, as "19:00" is. */
const dayBeforeTime = /^\p{L}+[.,]*\s+(?=\d{1,2}:\d\d$)/u;

const clockTime = /\d:\d\d/;
/** They change by themselves: what something costs, and how long ago it was. */
const passing = /\p{Sc}|%|\b(?:ago|left|now|today|yesterday|tomorrow)$|[前後]$|^(?:今日|昨日|明日)$/iu;

/**
 * What people call a row: its name, with the number or the time that stands before it. Where its list has no column of
 * names, the row is called by what it says of itself and its time, or whatever else it takes to tell it. Empty where
 * another row says all the same.
 */
export function createNameReader(
  list: RowList,
): (row: Element, isLeftOut: (text: Text) => boolean) => Phrase[] {
  const sample = list.rows.slice(0, rowsToRead);
  const columns = new Map<string, string[]>();
  for (const row of sample) {
    for (const { column, text } of sayingsIn(row)) {
      columns.set(column, [...(columns.get(column) ?? []), text]);
    }
  }
  const isInList = ({ column }: Saying) => 2 * (columns.get(column)?.length ?? 0) >= sample.length;
  const isCommon = once((text: string) => {
    const words = splitWords(text);
    return sample.length > 1 && sample.every(row => list.isSaidBy(row, [words]));
  });
  const isAlone = ({ column, text }: Saying) =>
    (columns.get(column) ?? []).filter(other => other === text).length < 2;
  const isOwn = (each: Saying) => {
    const all = columns.get(each.column) ?? [];
    return isAlone(each) && new Set(all).size >= distinctInNames * all.length;
  };
  return (row, isLeftOut) => {
    const all = sayingsIn(row, isLeftOut);
    const isTelling = (each: Saying) => isInList(each) && !isCommon(each.text) && !isInitials(each.text, all);
    const said = all.filter(isTelling);
    const called = [...said.filter(({ isTitle }) => isTitle), ...said].filter(isName);
    const lasting = called.filter(({ text }) => !isCondition(text));
    const hasNumber = said.some(each => isOwn(each) && isRecordNumber(each.text));
    const names = lasting.length || hasNumber ? lasting : called;
    const name = names.find(isOwn);
    const isOwnDay = (each: Saying) => isOwn(each) && isDay(each.text, row);
    const isPlan = (each: Saying) => isPartOfName(each.text.replace(dayBeforeTime, '')) || isOwnDay(each);
    const beforeNames = said.slice(0, said.indexOf(names[0]!));
    // Who reads on which Sunday is told by both, whatever else is different in each row.
    const isToldByDay = name !== names[0] && beforeNames.some(isOwnDay);
    if (name && !isToldByDay) {
      const before = said.slice(0, said.indexOf(name));
      // A person who has no namesake here is no kind of person, and may be one.
      const isPart = (each: Saying) =>
        (isPlan(each) && !(isSameAnyTime(name.text) && isPlannedTime(each.text))) ||
        (names.includes(each) && (each.isTitle || (isAlone(each) && !isOwn(each))));
      return toPhrases([...before.filter(isPart), name]);
    }
    const measures = said.filter(each => !isName(each));
    const steady = measures.filter(({ text }) => !passing.test(text));
    // "Platform 4" says no more than a number where each row has a platform.
    const isNumbered = ({ words }: Saying) =>
      words.every(word => isNumber(word) || list.countOf(word) === list.rows.length);
    const numbered = names.filter(isNumbered);
    const others = names.filter(each => !isNumbered(each));
    const isMoment = (each: Saying) =>
      clockTime.test(each.text) ? !names.length || beforeNames.includes(each) : isPlan(each);
    const moment = steady.find(each => isOwn(each) && isMoment(each));
    let telling = [others[0], moment].filter(each => each !== undefined);
    for (const each of [...others, ...steady, ...numbered, ...measures, ...called]) {
      const count = countSaying(list, telling);
      if (count === 1) break;
      if (countSaying(list, [...telling, each]) < count) telling = [...telling, each];
    }
    return countSaying(list, telling) === 1 ? toPhrases(telling) : [];
  };
}

export const isName = ({ text }: Pick<Saying, 'text'>): boolean =>
  !isMeasure(text.replace(dayBeforeTime, '')) && !passing.test(text);

/** "KG" in the place of a picture of Kay Garland. */
const isInitials = (text: string, all: readonly Saying[]): boolean =>
  /^\p{Lu}{1,3}$/u.test(text) &&
  all.some(({ words }) => words.join(' ') !== text.toLowerCase() && startsOf(words) === text.toLowerCase());

const startsOf = (words: Phrase): string => words.map(word => word[0]).join('');

const countSaying = (list: RowList, telling: readonly Saying[]): number =>
  telling.length ? list.rowsSaying(toPhrases(telling)).length : Number.POSITIVE_INFINITY;

const toPhrases = (sayings: readonly Saying[]): Phrase[] => [...new Set(sayings.map(({ words }) => words))];

const sayingsIn = (row: Element, isLeftOut: (text: Text) => boolean = () => false): Saying[] =>
  Array.from(textsIn(row))
    .filter(text => !isLeftOut(text))
    .map(node => {
      const text = node.data.trim();
      const isTitle = node.parentElement ? membersOf(node.parentElement).closest(titles) !== null : false;
      return { text, words: splitWords(text.replace(/\(\d+\)/g, '')), column: columnOf(node, row), isTitle };
    })
    .filter(({ words }) => words.length > 0);

function columnOf(text: Text, row: Element): string {
  let column = '';
  for (
    let part: Element | null = text.parentElement;
    part && part !== row;
    part = membersOf(part).parentElement
  ) {
    const { localName, parentElement }: Element = membersOf(part);
    const place = childrenOfTag(parentElement, localName).indexOf(part);
    column = `/${localName}${place}${column}`;
  }
  return column;
}
