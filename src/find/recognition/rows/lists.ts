import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import { countEach } from '../../selectors/numbers.ts';
import { once } from '../../selectors/once.ts';
import { mentions, type Phrase, says } from '../words/texts.ts';

/** A row may be drawn in several parts. */
export interface RowReader {
  /** All rows of the list that it stands in, and itself. */
  listOf(row: Element): readonly Element[];
  partsOf(row: Element): readonly Element[];
  phrasesIn(row: Element): readonly Phrase[];
}

/** What a row stands in: all of its tag beside it, and itself. */
export interface RowList extends RowReader {
  rows: readonly Element[];
  /** Such as "2/4". */
  placeOf(row: Element): string;
  /** How many rows say the word. */
  countOf(word: string): number;
  isSaidBy(row: Element, phrases: readonly Phrase[]): boolean;
  /** The rows that say all of it. */
  rowsSaying(phrases: readonly Phrase[]): Element[];
}

/** For many rows, as long as the page stands still: long lists take long to read. */
export function createListReader(reader: RowReader): (row: Element) => RowList {
  const read = once((rows: readonly Element[]) => toList(rows, reader));
  return row => read(reader.listOf(row));
}

export function toList(rows: readonly Element[], reader: RowReader): RowList {
  const { partsOf, phrasesIn } = reader;
  const places = new Map(rows.map((row, at) => [row, `${at + 1}/${rows.length}`]));
  let counts: Map<string, number> | undefined;
  const isSaidBy = (row: Element, phrases: readonly Phrase[]) =>
    phrases.every(
      phrase => partsOf(row).some(part => mentions(part, [phrase])) && says(phrasesIn(row), phrase),
    );
  return {
    ...reader,
    rows,
    placeOf: row => places.get(row)!,
    countOf: word => {
      counts ??= countEach(rows.flatMap(row => [...new Set(phrasesIn(row).flat())]));
      return counts.get(word) ?? 0;
    },
    isSaidBy,
    rowsSaying: phrases => rows.filter(row => isSaidBy(row, phrases)),
  };
}

export const childrenOfTag = (parent: ParentNode | null, tag: string): Element[] =>
  Array.from(parent ? membersOf(parent).children : []).filter(each => membersOf(each).localName === tag);

export const rowsBeside = (row: Element): Element[] =>
  childrenOfTag(parentElementOf(row), membersOf(row).localName).filter(each => each !== row);
