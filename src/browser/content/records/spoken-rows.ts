import { isNameOfRow, splitWords } from '../../../find/index.ts';
import { cells, maybeGetRootNode, membersOf, parentElementOf } from '../../../model/page/dom/index.ts';
import type { ElementSelector } from '../../../model/page/index.ts';
import { columnOf, hasWords, isForListeners, shortName, shownName, toldName } from './given-names.ts';
import { isAlike } from './spoken-series.ts';

const tableRows = 'tr, [role=row]';
const rows = 'tr, li, [role=row], [role=listitem]';
/** A cell may lie in some boxes. */
const mostBoxes = 3;
const longestCard = 2_000;

const ticks = '[type=checkbox], [role=checkbox]';
export const heads = 'th, thead td, [role=columnheader]';

/** Of a component, or of the one that it is a part of: the outermost stands in the page's own table. */
function hostIn(selectors: string, element: Element): Element | undefined {
  if (membersOf(element).closest(selectors)) return element;
  const root = maybeGetRootNode(element);
  return root instanceof ShadowRoot ? hostIn(selectors, root.host) : undefined;
}

/** The only one there chooses the row, whatever those are told who cannot see it. */
export function isTickOfRow(element: Element, { label, text }: ElementSelector): boolean {
  if (!membersOf(element).matches(ticks) || label || hasWords(text) || columnOf(element)) return false;
  const part = hostIn(rows, element);
  const alike = part === element ? ticks : part?.localName;
  const found = alike ? [...membersOf(part!).closest(rows)!.querySelectorAll(alike)] : [];
  return found.filter(each => !found.some(other => other !== each && each.contains(other))).length === 1;
}

/** As components draw it. */
export function isAloneInCell(element: Element): boolean {
  const cell = membersOf(element).closest(`${cells}, ${heads}`);
  return cell !== null && !hasWords(cell.textContent) && !columnOf(element) && !toldName(element);
}

/** The first that the one beside it does not say. */
function ownWordsOf(row: Element): string | undefined {
  const { nextElementSibling: next, previousElementSibling: previous } = membersOf(row);
  const others = membersOf(next ?? previous ?? row).textContent ?? '';
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { data } = texts.currentNode as Text;
    const isOwn = /\p{L}/u.test(data) && !others.includes(data.trim());
    if (isOwn && !isForListeners(texts.currentNode, row)) return shortName(data);
  }
  return undefined;
}

const written = 'input:not([type=hidden], [type=checkbox], [type=radio], [type=password]), textarea';
const wordsWrittenIn = (row: Element): string[] =>
  Array.from(row.querySelectorAll<HTMLInputElement>(written), ({ value }) => value.trim());

/** Forms have rows that say the same, but for what is written in their fields. */
function writtenIn(row: Element, element: Element): string | undefined {
  const others = [...membersOf(parentElementOf(row) ?? row).children].filter(each => each !== row);
  const taken = others.flatMap(wordsWrittenIn);
  const own = (element as HTMLInputElement).value;
  const name = wordsWrittenIn(row).find(
    value => /\p{L}/u.test(value) && value !== own && !taken.includes(value),
  );
  return shortName(name);
}

/** Of a field in a row without a name: "the third". */
export function placeAmongRows(field: Element, { namesakes = '' }: ElementSelector): string | undefined {
  const [place, count] = namesakes.split('/');
  return Number(count) > 1 && membersOf(field).closest(tableRows) ? place : undefined;
}

/** Grids may have cells that stand in no rows. */
function nameOnLine(element: Element, recorded: ElementSelector): string | undefined {
  const { stands_by: beside } = recorded;
  const isName = (text: string) => splitWords(text).join(' ') === beside || isNameOfRow(recorded, text);
  let cell: Element | null = element;
  for (let level = 0; cell && level < mostBoxes; level++, cell = parentElementOf(cell)) {
    const { localName } = membersOf(cell);
    const { top, bottom } = membersOf(cell).getBoundingClientRect();
    const middle = (top + bottom) / 2;
    const isOnLine = (other: Element) => {
      const box = membersOf(other).getBoundingClientRect();
      return other.localName === localName && box.top <= middle && middle <= box.bottom;
    };
    const mates = Array.from(parentElementOf(cell)?.children ?? []).filter(other => other !== cell);
    const named = mates.find(other => isName(other.textContent ?? '') && isOnLine(other));
    // Words of a text that an editor draws in pieces.
    const isPiece = named && getComputedStyle(named).display === 'inline';
    if (named) return shownName(isPiece ? (parentElementOf(named) ?? named) : named);
  }
  return undefined;
}

export function rowOf(element: Element, recorded: ElementSelector, isTick: boolean) {
  const { own_row: known = '', namesakes = '' } = recorded;
  // Tables may show the tick of a row only under the pointer.
  const isOneOfSeveral = isTick || Number(namesakes.split('/')[1]) > 1;
  const bodyRows = `:is(${rows}):not(thead > *, :has(th + th, [role=columnheader]))`;
  const part = hostIn(bodyRows, element);
  if (!(isOneOfSeveral || (part && part !== element))) return undefined;
  if (!part) return nameOnLine(element, recorded);
  const row = membersOf(part).closest(bodyRows)!;
  if (!known.includes(',')) {
    const isOfTable = membersOf(row).matches(tableRows);
    return isOfTable ? (ownWordsOf(row) ?? writtenIn(row, element)) : undefined;
  }
  return writtenNameOf(row, recorded);
}

/** Cards are rows to whoever looks for one of them. */
export function nameOfCard(element: Element, recorded: ElementSelector): string | undefined {
  const isOnCard = recorded.own_row?.includes(',') && element instanceof HTMLElement;
  let card = isOnCard ? parentElementOf(element) : null;
  let part = element;
  while (card && (membersOf(card).textContent?.length ?? 0) <= longestCard) {
    const name = writtenNameOf(card, recorded);
    const holders = [...membersOf(card).children].filter(each => writtenNameOf(each, recorded));
    // Entries of a menu are not each other's.
    if (name) return holders.length > 1 || holders.some(each => isAlike(part, each)) ? undefined : name;
    part = card;
    card = parentElementOf(card);
  }
  return undefined;
}

/** The row's own name is known in small letters and without its marks; people know it as the page writes it. */
function writtenNameOf(row: Element, recorded: ElementSelector): string | undefined {
  const texts = document.createTreeWalker(row, NodeFilter.SHOW_TEXT);
  const found: string[] = [];
  while (texts.nextNode()) {
    const { data } = texts.currentNode as Text;
    if (isNameOfRow(recorded, data) && !recorded.text?.includes(data.trim())) found.push(data);
  }
  return shortName([...new Set(found.map(each => each.trim()))].join(' '));
}
