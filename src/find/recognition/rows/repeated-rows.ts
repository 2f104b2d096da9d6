import { isDisplayed, membersOf, renderedText, textIn } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { countEach } from '../../selectors/numbers.ts';
import { buttons, cells, hasWords, tagsIn } from '../words/texts.ts';
import { splitWords } from '../words/words.ts';
import { childrenOfTag } from './lists.ts';

/** A row of a list, as people see it, whatever classes some rows have just now. */
export interface ListedRow {
  row: Element;
  others: Element[];
  /** What the list is known by, and what its rows have in common: "ul #guests main > li #text a". */
  rowOf: string;
}

/** Fewer are no list. */
const fewestRows = 4;
/** A cell says something, and may hold one more thing; cards hold more. */
const mostInCell = 2;
const mostLevels = 8;
/** Longer parts of a page are no rows. */
const longestRow = 1000;
/** How far around a list is looked for what it is known by. */
const levelsAround = 3;
/** The share of what is known of a list that has to be there still. */
const enoughWords = 0.5;

const rows = 'tr, li, [role=row], [role=listitem], [role=option], [role=treeitem]';
const boxes = 'a, div, article, section, details, figure';
/** They stand among rows, but nobody counts them. */
const notCounted = '[role=separator], [role=heading], [role=presentation], :has(> [role=columnheader])';
const titleClass = /(^|[\s_-])(head|header|heading|subheader|divider|separator)($|[\s_-])/i;
const writable = 'select, textarea, input:not([type=checkbox], [type=radio], [type=button], [type=submit])';
const looks = new Set('b i em strong small span mark sub sup br svg g path use'.split(' '));

/** The row that the element lies in, or is, with the others of its list. */
export function findListedRow(element: Element): ListedRow | undefined {
  let part: Element | null = element;
  for (let level = 0; part && level < mostLevels; level++, part = membersOf(part).parentElement) {
    const { localName }: Element = membersOf(part);
    if (localName === 'body' || textIn(part).length > longestRow) return undefined;
    const isRow = membersOf(part).matches(rows);
    const mayBeRow = isRow || membersOf(part).matches(boxes) || localName.includes('-');
    if (!mayBeRow || membersOf(part).matches(cells)) continue;
    const parent = membersOf(part).parentNode as ParentNode;
    const isInLine = !isRow && isLine(parent, localName);
    const list = isInLine ? (membersOf(parent as Element).parentNode as ParentNode) : parent;
    const path = isInLine ? `${(parent as Element).localName}/${localName}` : localName;
    const parts = childrenOf(list, path);
    if (parts.length < fewestRows) continue;
    const read = readRows(parts);
    const kind = kindOf(read);
    if (!kind.length || (isInLine && kind.length <= mostInCell)) continue;
    const all = rowsOfKind(read, kind);
    if (all.length < fewestRows || !all.includes(part) || isForm(all)) continue;
    const rowOf = [...wordsOfList(list), '>', path, ...kind].join(' ');
    return { row: part, others: all.filter(row => row !== part), rowOf };
  }
  return undefined;
}

/**
 * All rows of the list that a row was recorded in. Of several lists that are known by the same it is the one that still
 * has that row, else the one in the recorded place, or the only one with such rows.
 */
export function findRowsOf(
  { row_of: rowOf = '', text }: ElementSelector,
  root: ParentNode,
  inPlace: Node | undefined,
): Element[] {
  const [around = '', kind = ''] = rowOf.split(' > ');
  const words = around.split(' ');
  const [path = '', ...parts] = kind.split(' ');
  const lists = [...membersOf(root as Element).querySelectorAll(CSS.escape(words[0]!))];
  const places: ParentNode[] = words[0] === inShadowRoot ? [root] : lists;
  const shares = places.map(list => {
    const now = new Set(wordsOfList(list));
    return words.filter(word => now.has(word)).length / words.length;
  });
  const most = Math.max(enoughWords, ...shares);
  const best = places.filter((_, at) => shares[at] === most);
  const found = new Map(best.map(list => [list, rowsOfKind(readRows(childrenOf(list, path)), parts)]));
  const said = splitWords(text ?? '').join(' ');
  const isRecorded = (row: Element) => splitWords(renderedText(row) ?? '').join(' ') === said;
  const known = said && best.length > 1 ? best.filter(list => found.get(list)!.some(isRecorded)) : [];
  const place = path.includes('/') ? inPlace?.parentNode : inPlace;
  const recorded = known.length === 1 ? known[0] : best.find(list => list === place);
  if (recorded) return found.get(recorded)!;
  const [only = [], another] = [...found.values()].filter(all => all.length);
  return another ? [] : only;
}

const inShadowRoot = '-';

function wordsOfList(list: ParentNode): string[] {
  if (!(list instanceof Element)) return [inShadowRoot];
  const words: string[] = [];
  let part: Element | null = list;
  for (let level = 0; part && level < levelsAround; level++, part = membersOf(part).parentElement) {
    const { localName, id, classList } = membersOf(part);
    words.push(localName, ...(id ? [`#${id}`] : []), ...Array.from(classList, name => `.${name}`));
  }
  return [...new Set(words)].filter(word => !/[\s>]/.test(word));
}

/** "div/div" for what stands in lines. */
const childrenOf = (list: ParentNode, path: string): Element[] =>
  path
    .split('/')
    .reduce<ParentNode[]>(
      (parts, tag) => parts.flatMap(part => childrenOfTag(part, tag)),
      [list],
    ) as Element[];

function isCounted(row: Element): boolean {
  const { className } = membersOf(row);
  return !membersOf(row).matches(notCounted) && !titleClass.test(String(className)) && isDisplayed(row);
}

/** With what each of them holds. */
type ReadRows = ReadonlyMap<Element, ReadonlySet<string>>;

const readRows = (parts: readonly Element[]): ReadRows =>
  new Map(parts.filter(isCounted).map(row => [row, partsOf(row)]));

const rowsOfKind = (read: ReadRows, kind: readonly string[]): Element[] =>
  [...read.keys()].filter(row => kind.filter(part => read.get(row)!.has(part)).length > kind.length / 2);

/** What most rows have: one may be open and show more. */
function kindOf(read: ReadRows): string[] {
  const all = [...read.values()].filter(parts => parts.size);
  const counts = countEach(all.flatMap(parts => [...parts]));
  return [...counts].filter(([, count]) => count >= all.length / 2).map(([part]) => part);
}

/** A row of a table is known by its cells, any other by what it holds besides its buttons. */
function partsOf(row: Element): Set<string> {
  const { localName, children } = membersOf(row);
  if (localName === 'tr') {
    const tags = Array.from(children, cell => cell.localName);
    return new Set(tags.map((tag, at) => `${tag}${tags.slice(0, at).filter(other => other === tag).length}`));
  }
  const tags = [...tagsIn(row)].filter(tag => !looks.has(tag));
  const says = hasWords(row) ? ['#text'] : membersOf(row).querySelector(buttons) ? ['#button'] : [];
  return new Set([...says, ...tags]);
}

/** Its fields stand below each other, but each has a label of its own. */
function isForm(all: readonly Element[]): boolean {
  const labels = all
    .filter(row => membersOf(row).querySelector(writable))
    .map(row => membersOf(row).querySelector('label'))
    .map(label => label && textIn(label).trim());
  return labels.length > all.length / 2 && new Set(labels).size > labels.length / 2;
}

/** Cards may stand in lines that are boxes of their own, and so do the cells of a table that is made of boxes. */
function isLine(list: ParentNode, tag: string): boolean {
  const around = list instanceof Element && membersOf(list).parentElement;
  if (!around || membersOf(around).querySelector(':scope > :is(h1, h2, h3, h4, h5, h6)')) return false;
  const own = childrenOf(list, tag);
  const others = childrenOf(around, list.localName)
    .filter(other => other !== list)
    .map(other => childrenOf(other, tag))
    .filter(parts => parts.length && areSideBySide(parts));
  return others.length > 0 && areSideBySide(own) && [own, ...others].some(parts => parts.length > 1);
}

function areSideBySide(parts: readonly Element[]): boolean {
  const [first, ...more] = parts.map(part => membersOf(part).getBoundingClientRect());
  return more.every(({ top, bottom }) => top < first!.bottom && bottom > first!.top);
}
