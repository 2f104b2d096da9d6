import { once } from '../../selectors/once.ts';
import { createListReader, rowsBeside, toList } from '../rows/lists.ts';
import { createNameReader, isName, placeInRow } from '../rows/names-in-lists.ts';
import { isPlannedTime, isRecordNumber } from '../words/kinds-of-text.ts';
import { fields, type Phrase, phrasesOf, textsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';

/** So many rows tell what each of a list says. */
const rowsToRead = 60;

/**
 * What people call a row when they ask for something in it: its title, or what is another one in each row. `linesBeside`: those that stand
 * under the same head, where other heads stand over rows that say the same.
 */
export function createRowNaming(linesBeside: (row: Element) => readonly Element[]) {
  const listOf = createListReader(once((row: Element) => phrasesOf(row)));
  return (row: Element, isLeftOut: (text: Text) => boolean, title?: Text): Phrase[] => {
    const list = listOf(row);
    const isDetail = createDetailSearch(list.rows)(row);
    if (title && !isDetail(title) && !isSaidBeside(row, splitWords(title.data)))
      return [splitWords(title.data)];
    const name = createNameReader(list)(row, text => isLeftOut(text) || isDetail(text));
    if (name.length) return name;
    // Under another head, another row may be called the same.
    const lines = linesBeside(row);
    const group = lines.length < list.rows.length ? toList(lines, phrasesOf) : list;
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
