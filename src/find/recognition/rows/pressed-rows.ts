import {
  getLabelForInput,
  membersOf,
  parentElementOf,
  removeParentElements,
} from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { once } from '../../selectors/once.ts';
import { createCodeComparison } from '../element/codes.ts';
import { isDrawnLike } from '../element/looks.ts';
import type { Root } from '../element/relatives.ts';
import { isCondition } from '../words/conditions.ts';
import { fields, hasWords, headings, mentions, type Phrase, phrasesOf, wordsOf } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { createRowSearch } from './find-row.ts';
import { childrenOfTag, rowsBeside, toList } from './lists.ts';
import { createNameReader } from './names-in-lists.ts';
import { createRowReader } from './split-rows.ts';

/**
 * What a row is called that is pressed as a whole and says more than its name: "kay garland" of a chat, whatever was
 * written last, when, and how much of it is unread.
 */
export function ownNameOf(pressed: Element): string | undefined {
  const element = labelOf(pressed);
  // Long parts of a page are no rows, and take long to read.
  const row = createSearchForRow()(element);
  const said = row ? wordsOf(element) : [];
  const isWhole = said.length > 1 && phrasesOf(row!, fields).length === phrasesOf(element, fields).length;
  const name = isWhole ? createReader()(element) : [];
  return name.length && name.flat().length < said.length ? toText(name) : undefined;
}

/** The only one that is called so by now, or that still says most of what it said. */
export function findCalledSo(recorded: ElementSelector, root: Root): Element | undefined {
  const { own_name: name, tag_name: tag = '*', role = '', text = '' } = recorded;
  if (!name) return undefined;
  const phrases = name.split('; ').map(splitWords);
  const compareCodes = createCodeComparison(recorded, []);
  const readName = createReader();
  const ofRole = role ? membersOf(root).querySelectorAll(`${tag}[role="${CSS.escape(role)}"]`) : [];
  const all = Array.from(ofRole.length ? ofRole : membersOf(root).querySelectorAll(tag)).filter(element => {
    const label = labelOf(element);
    return mentions(label, phrases) && !compareCodes(element).changed && toText(readName(label)) === name;
  });
  const alike = all.filter(element => isDrawnLike(recorded, element));
  const called = removeParentElements(alike.length ? alike : all);
  if (called.length < 2) return called[0];
  const before = splitWords(text).join('');
  const countKept = once(
    (element: Element) =>
      phrasesOf(labelOf(element)).filter(phrase => before.includes(phrase.join(''))).length,
  );
  const [best, next] = called.toSorted((a, b) => countKept(b) - countKept(a));
  return countKept(best!) > countKept(next!) ? best : undefined;
}

/** A box to tick is called by what stands in its label. */
const labelOf = (element: Element): Element => getLabelForInput(element) ?? element;

/** Labels may be the rows of a list themselves. */
function createSearchForRow(): (part: Element) => Element | undefined {
  const findRow = createRowSearch(saysAnything);
  const isRow = (part: Element) => membersOf(part).localName === 'label' && rowsBeside(part).length > 0;
  return part => (isRow(part) ? part : findRow(part));
}

const toText = (name: readonly Phrase[]): string => name.map(phrase => phrase.join(' ')).join('; ');

/** It opens what stands below it, and may say how that is: "Orders new", "Orders waiting". */
const opening = `summary, [aria-expanded], [role=tab], :is(${headings}) *`;

/** Reads the name of a row that begins with the element, or is the element. */
function createReader(): (element: Element) => Phrase[] {
  const findRow = createSearchForRow();
  const reader = createRowReader();
  const listAt = once((parent: Element | null) =>
    once((path: string) => toList(elementsAt(parent, path), reader)),
  );
  const nameReaderOf = once(createNameReader);
  return element => {
    const row = findRow(element);
    const [first] = row ? phrasesOf(row, fields) : [];
    if (!row || first?.join() !== phrasesOf(element, fields)[0]?.join()) return [];
    const list = listAt(parentElementOf(row))(pathTo(element, row));
    const name = nameReaderOf(list)(element, () => false);
    const lasting = membersOf(element).matches(opening) ? name.map(withoutCondition) : name;
    return list.rowsSaying(lasting).length === 1 ? lasting : name;
  };
}

function withoutCondition(phrase: Phrase): Phrase {
  const end = phrase.findLastIndex(word => !isCondition(word)) + 1;
  return end ? phrase.slice(0, end) : phrase;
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
