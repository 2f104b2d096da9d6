import { membersOf, removeParentElements } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { createCodeComparison } from './codes.ts';
import { createRowSearch, findRow } from './find-row.ts';
import { createNameReader } from './listed-names.ts';
import type { Root } from './relatives.ts';
import { createListReader, once } from './row-lists.ts';
import { mentions, type Phrase, phrasesOf } from './row-texts.ts';
import { splitWords } from './words.ts';

/**
 * What a row is called that is pressed as a whole and says more than its name: "kay garland" of a chat, whatever was
 * written last, when, and how much of it is unread.
 */
export function ownNameOf(element: Element): string | undefined {
  // Long parts of a page are no rows, and take long to read.
  const said = findRow(element) ? phrasesOf(element) : [];
  const name = said.length > 1 ? createReader(findRow)(element) : [];
  return name.length && name.length < said.length ? toText(name) : undefined;
}

/** The only one that is called so by now. */
export function findCalledSo(recorded: ElementSelector, root: Root): Element | undefined {
  const { own_name: name, tag_name: tag = '*' } = recorded;
  if (!name) return undefined;
  const phrases = name.split('; ').map(splitWords);
  const compareCodes = createCodeComparison(recorded, []);
  const readName = createReader(createRowSearch());
  const called = Array.from(membersOf(root).querySelectorAll(tag)).filter(
    element =>
      mentions(element, phrases) && !compareCodes(element).changed && toText(readName(element)) === name,
  );
  const [only, another] = removeParentElements(called);
  return another ? undefined : only;
}

const toText = (name: readonly Phrase[]): string => name.map(phrase => phrase.join(' ')).join('; ');

/** Reads the name of a row that holds nothing but the element, or is the element. */
function createReader(findRowOf: typeof findRow): (element: Element) => Phrase[] {
  const listOf = createListReader(once((row: Element) => phrasesOf(row)));
  const nameReaderOf = once(createNameReader);
  return element => {
    const row = findRowOf(element);
    const isWhole = row && phrasesOf(row).length === phrasesOf(element).length;
    return isWhole ? nameReaderOf(listOf(row))(row, () => false) : [];
  };
}
