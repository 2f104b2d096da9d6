import { membersOf, parentElementOf } from '../../model/page/dom/index.ts';
import { countEach } from '../selectors/numbers.ts';

/** What a row stands in: all of its tag beside it, and itself. */
export interface RowList {
  rows: readonly Element[];
  /** Such as "2/4". */
  placeOf(row: Element): string;
  /** How many rows say the word. */
  countOf(word: string): number;
  /** How many rows say all of the words. */
  countAll(words: readonly string[]): number;
}

/** For many rows, as long as the page stands still: long lists take long to read. */
export function createListReader(wordsIn: (row: Element) => readonly string[]): (row: Element) => RowList {
  const listsIn = once((parent: Element | null) =>
    once((tag: string) => toList(childrenOfTag(parent, tag), wordsIn)),
  );
  return row => listsIn(parentElementOf(row))(membersOf(row).localName);
}

function toList(rows: readonly Element[], wordsIn: (row: Element) => readonly string[]): RowList {
  const places = new Map(rows.map((row, at) => [row, `${at + 1}/${rows.length}`]));
  let counts: Map<string, number> | undefined;
  return {
    rows,
    placeOf: row => places.get(row)!,
    countOf: word => {
      counts ??= countEach(rows.flatMap(row => [...new Set(wordsIn(row))]));
      return counts.get(word) ?? 0;
    },
    countAll: words => rows.filter(row => words.every(word => wordsIn(row).includes(word))).length,
  };
}

export const childrenOfTag = (parent: ParentNode | null, tag: string): Element[] =>
  Array.from(parent ? membersOf(parent).children : []).filter(each => membersOf(each).localName === tag);

export const rowsBeside = (row: Element): Element[] =>
  childrenOfTag(parentElementOf(row), membersOf(row).localName).filter(each => each !== row);

/** Reads each thing once. */
export function once<Key, Value>(read: (key: Key) => Value): (key: Key) => Value {
  const known = new Map<Key, Value>();
  return key => {
    const value = known.has(key) ? known.get(key)! : read(key);
    known.set(key, value);
    return value;
  };
}
