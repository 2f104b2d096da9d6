import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { countEach } from '../../selectors/numbers.ts';
import { once } from '../../selectors/once.ts';
import { createListReader, rowsBeside, toList } from '../rows/lists.ts';
import { createNameReader, isName, placeInRow } from '../rows/names-in-lists.ts';
import { createRowReader } from '../rows/split-rows.ts';
import { isPlannedTime, isRecordNumber } from '../words/kinds-of-text.ts';
import { fields, type Phrase, phrasesOf, textsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { areInLine } from './labels.ts';

/** Lanes lie no further out. */
const mostLevels = 3;

/** So many rows tell what each of a list says. */
const rowsToRead = 60;

/**
 * What people call a row when they ask for something in it: its title, or what is another one in each row. `linesBeside`: those that stand
 * under the same head, where other heads stand over rows that say the same.
 */
export function createRowNaming(linesBeside: (row: Element) => readonly Element[]) {
  const reader = createRowReader();
  const listOf = createListReader(reader);
  return (row: Element, isLeftOut: (text: Text) => boolean, title?: Text): Phrase[] => {
    const list = listOf(row);
    const isDetail = createDetailSearch(list.rows)(row);
    if (title && !isDetail(title) && !isSaidBeside(row, splitWords(title.data)))
      return [splitWords(title.data)];
    const name = createNameReader(list)(row, text => isLeftOut(text) || isDetail(text));
    if (name.length) return name;
    // Under another head, another row may be called the same.
    const lines = linesBeside(row);
    const group = lines.length < list.rows.length ? toList(lines, reader) : list;
    return createNameReader(group)(row, isLeftOut);
  };
}

const isSaidBeside = (row: Element, title: Phrase): boolean =>
  rowsBeside(row).some(other =>
    phrasesOf(other, fields).some(phrase => phrase.join(' ') === title.join(' ')),
  );

/** Kinds that several rows may be of, values with a label, and times: they are others on another day. */
function createDetailSearch(rows: readonly Element[]): (row: Element) => (text: Text) => boolean {
  const toSayings = (row: Element) =>
    Array.from(textsIn(row), text => ({
      text,
      words: splitWords(text.data).join(' '),
      place: placeInRow(text, row),
    })).filter(({ words }) => words);
  const all = rows.slice(0, rowsToRead).map(toSayings);
  const isLabel = once(
    (words: string) => all.length > 1 && all.every(said => said.some(each => each.words === words)),
  );
  const isShared = once((place: string) => {
    const column = all.flatMap(said => said.filter(each => each.place === place).map(({ words }) => words));
    return new Set(column).size < column.length;
  });
  return row => {
    const said = toSayings(row);
    return text => {
      const at = said.findIndex(each => each.text === text);
      const raw = text.data.trim();
      const mayBeName = (isName({ text: raw }) && !isPlannedTime(raw)) || isRecordNumber(raw);
      return at >= 0 && (!mayBeName || isShared(said[at]!.place) || isLabel(said[at - 1]?.words ?? ''));
    };
  };
}

/** "5015", "17:30", "2026-017", "3.8.2026": sums and shares are others on another day. */
const lastingNumber = /^#?\d+(?:[-/:]\d+)*$|^\d+\.\d+\.\d+$/;

/** Where nothing else tells rows apart, a number does that no other one has there: that of an order, a size, an hour. */
export function createNumberReader(): (row: Element, inside: Element) => string | undefined {
  const numbersIn = once((row: Element) =>
    Array.from(textsIn(row))
      .filter(({ data }) => /\p{N}/u.test(data))
      .map(text => ({ text, said: text.data.trim(), at: placeInRow(text, row) })),
  );
  const countsIn = once((list: ParentNode) =>
    countEach(
      Array.from(membersOf(list).children).flatMap(row =>
        numbersIn(row).map(({ said, at }) => `${at} ${said}`),
      ),
    ),
  );
  return (row: Element, inside: Element): string | undefined => {
    const counts = countsIn(membersOf(row).parentNode as ParentNode);
    const isBehind = (text: Text) =>
      Boolean(membersOf(inside).compareDocumentPosition(text) & Node.DOCUMENT_POSITION_FOLLOWING);
    const number = numbersIn(row).find(
      ({ text, said, at }) =>
        !membersOf(inside).contains(text) &&
        counts.get(`${at} ${said}`) === 1 &&
        (isBehind(text) ? isRecordNumber(said) : lastingNumber.test(said)),
    );
    return number && splitWords(number.said).join(' ');
  };
}

/** Cards go from lane to lane, where these stand beside each other and no two cards are called the same. */
export function isOnBoard(card: Element, name: string): boolean {
  // A number may stand before it: "4412; vpn drops".
  const phrase = name.split('; ').find(each => /\p{L}/u.test(each));
  const text = Array.from(textsIn(card)).find(({ data }) => splitWords(data).join(' ') === phrase);
  if (!text) return false;
  const { localName, className } = membersOf(card);
  const place = placeInRow(text, card);
  let lane = parentElementOf(card);
  for (let level = 0; lane && level < mostLevels; level++, lane = parentElementOf(lane)) {
    const lanes = rowsBeside(lane).filter(other => areInLine(lane!, other));
    if (!lanes.length) continue;
    const names = [lane, ...lanes]
      .flatMap(each => Array.from(membersOf(each).querySelectorAll(CSS.escape(localName))))
      .filter(other => membersOf(other).className === className)
      .flatMap(other => Array.from(textsIn(other)).filter(each => placeInRow(each, other) === place))
      .map(({ data }) => splitWords(data).join(' '));
    return new Set(names).size === names.length;
  }
  return false;
}
