import { membersOf } from '../../../model/page/dom/index.ts';
import { countEach } from '../../selectors/numbers.ts';
import { isCondition } from '../words/conditions.ts';
import { isInitials } from '../words/initials.ts';
import { isMeasure, nameOfRow } from '../words/kinds-of-text.ts';
import { type Phrase, textsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { childrenOfTag, type RowList } from './lists.ts';

interface Saying {
  text: string;
  words: Phrase;
  /** Where it stands in each row. */
  column: string;
  isTitle: boolean;
}

export const titles =
  'h1, h2, h3, h4, h5, h6, th, dt, b, strong, [role=heading], [role=rowheader], [class*=title i]:not([class*=subtitle i])';

/** So many rows tell what each of a list says. */
const rowsToRead = 60;

/** "Tue 19:00" is when, as "19:00" is. */
const dayBeforeTime = /^\p{L}+[.,]*\s+(?=\d{1,2}:\d\d$)/u;

/** They change by themselves: what something costs, and how long ago it was. */
const passing = /\p{Sc}|%|\b(?:ago|left|now|today|yesterday|tomorrow)$|[前後]$|^(?:今日|昨日|明日)$/iu;

export const isName = ({ text }: Pick<Saying, 'text'>): boolean =>
  !isMeasure(text.replace(dayBeforeTime, '')) && !passing.test(text);

const isDetail = (text: string): boolean => !isName({ text }) || isCondition(text);

/**
 * What people call a row: what no other row says, its title before all else, or whatever it takes to tell it. Empty where
 * another row says all the same.
 */
export function createNameReader(
  list: RowList,
): (row: Element, isLeftOut: (text: Text) => boolean) => Phrase[] {
  const keyOf = ({ words }: Saying) => words.join(' ');
  const sample = new Set(list.rows.slice(0, rowsToRead));
  const read = (row: Element, isLeftOut?: (text: Text) => boolean) =>
    list.partsOf(row).flatMap((part, at) => sayingsIn(part, isLeftOut, at));
  const inSample = [...sample].map(row => read(row));
  const counts = countEach(inSample.flatMap(said => [...new Set(said.map(keyOf))]));
  const columns = countEach(inSample.flatMap(said => said.map(({ column }) => column)));
  // Boxes beside each other that have nothing in common are no list.
  const isInList = ({ column }: Saying) => 2 * (columns.get(column) ?? 0) >= sample.size;
  return (row, isLeftOut) => {
    const all = read(row, isLeftOut);
    const texts = all.map(keyOf);
    const said = all.filter(saying => isInList(saying) && !isInitials(keyOf(saying), texts));
    const isOwn = (saying: Saying) => (counts.get(keyOf(saying)) ?? 0) <= Number(sample.has(row));
    const own = said.filter(isOwn);
    const titlesOfIt = own.filter(({ isTitle, text }) => isTitle && !isDetail(text));
    const name = nameOfRow(
      (titlesOfIt.length ? titlesOfIt : own).map(({ text }) => text),
      isDetail,
    );
    const telling = said.filter(({ text }) => name.includes(text));
    const [first, ...others] = said.toSorted((a, b) => Number(isDetail(a.text)) - Number(isDetail(b.text)));
    if (!telling.length && first) telling.push(first);
    for (const each of others) {
      const count = countSaying(list, telling);
      if (count === 1) break;
      if (countSaying(list, [...telling, each]) < count) telling.push(each);
    }
    return countSaying(list, telling) === 1 ? toPhrases(telling) : [];
  };
}

const countSaying = (list: RowList, telling: readonly Saying[]): number =>
  telling.length ? list.rowsSaying(toPhrases(telling)).length : Number.POSITIVE_INFINITY;

const toPhrases = (sayings: readonly Saying[]): Phrase[] => [
  ...new Map(sayings.map(({ words }) => [words.join(' '), words])).values(),
];

const sayingsIn = (row: Element, isLeftOut: (text: Text) => boolean = () => false, at = 0): Saying[] =>
  Array.from(textsIn(row))
    .filter(text => !isLeftOut(text))
    .map(node => {
      const text = node.data.trim();
      const isTitle = node.parentElement ? membersOf(node.parentElement).closest(titles) !== null : false;
      return {
        text,
        words: splitWords(text.replace(/\(\d+\)/g, '')),
        column: `${at}${placeInRow(node, row)}`,
        isTitle,
      };
    })
    .filter(({ words }) => words.length > 0);

/** The same in each row: "/td1/span0". */
export function placeInRow(text: Text, row: Element): string {
  let column = '';
  for (let part = text.parentElement; part && part !== row; part = membersOf(part).parentElement) {
    const { localName, parentElement } = membersOf(part);
    column = `/${localName}${childrenOfTag(parentElement, localName).indexOf(part)}${column}`;
  }
  return column;
}
