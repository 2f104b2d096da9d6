import { membersOf, parentElementOf, removeParentElements } from '../../model/page/dom/index.ts';
import type { ElementSelector } from '../../model/page/index.ts';
import { createCodeComparison } from './codes.ts';
import { createRowSearch } from './find-row.ts';
import { createNameReader } from './listed-names.ts';
import type { Root } from './relatives.ts';
import { childrenOfTag, once, toList } from './row-lists.ts';
import { fields, hasWords, mentions, type Phrase, phrasesOf } from './row-texts.ts';
import { splitWords } from './words.ts';

/**
 * What a row is called that is pressed as a whole and says more than its name: "kay garland" of a chat, whatever was
 * written last, when, and how much of it is unread.
 */
export function ownNameOf(element: Element): string | undefined {
  // Long parts of a page are no rows, and take long to read.
  const said = createRowSearch(saysAnything)(element) ? phrasesOf(element) : [];
  const name = said.length > 1 ? createReader()(element) : [];
  return name.length && name.length < said.length ? toText(name) : undefined;
}

/** The only one that is called so by now. */
export function findCalledSo(recorded: ElementSelector, root: Root): Element | undefined {
  const { own_name: name, tag_name: tag = '*' } = recorded;
  if (!name) return undefined;
  const phrases = name.split('; ').map(splitWords);
  const compareCodes = createCodeComparison(recorded, []);
  const readName = createReader();
  const called = Array.from(membersOf(root).querySelectorAll(tag)).filter(
    element =>
      mentions(element, phrases) && !compareCodes(element).changed && toText(readName(element)) === name,
  );
  const [only, another] = removeParentElements(called);
  return another ? undefined : only;
}

const toText = (name: readonly Phrase[]): string => name.map(phrase => phrase.join(' ')).join('; ');

/** Reads the name of a row that holds nothing but the element, or is the element. */
function createReader(): (element: Element) => Phrase[] {
  const findRow = createRowSearch(saysAnything);
  const phrasesIn = once((part: Element) => phrasesOf(part));
  const nameReaderIn = once((list: Element | null) =>
    once((path: string) => createNameReader(toList(elementsAt(list, path), phrasesIn))),
  );
  return element => {
    const row = findRow(element);
    const isWhole = row && phrasesOf(row, fields).length === phrasesOf(element, fields).length;
    return isWhole ? nameReaderIn(parentElementOf(row))(pathTo(element, row))(element, () => false) : [];
  };
}

const saysAnything = (row: Element): boolean => hasWords(row, fields);

/** Those that stand where the element does in each row of its list, and itself. */
export function likesBeside(element: Element): Element[] {
  const row = createRowSearch(saysAnything)(element);
  return row ? elementsAt(parentElementOf(row), pathTo(element, row)) : [];
}

function pathTo(element: Element, row: Element): string {
  const { localName } = membersOf(element);
  return element === row ? localName : `${pathTo(parentElementOf(element)!, row)}/${localName}`;
}

/** The first of each tag in each row: "li/a". */
function elementsAt(list: Element | null, path: string): Element[] {
  const [row = '', ...inner] = path.split('/');
  return inner.reduce(
    (parts, tag) => parts.flatMap(part => childrenOfTag(part, tag).slice(0, 1)),
    childrenOfTag(list, row),
  );
}
